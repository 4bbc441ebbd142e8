#pragma once

#include "core/uaqualifiedname.h"
#include "documentation/keywords.h"

#include <QMap>
#include <QStack>
#include <QString>
#include <QStringList>

#include <memory>
#include <vector>

namespace NodeDocumentation {

class Details;
class List;
class NodeDocumentation;
class Paragraph;
class See;
class Table;
class Text;

/// Reads a documentation file line by line and builds paragraphs, lists and tables from it.
class AbstractImporter
{
public:
    AbstractImporter();
    virtual ~AbstractImporter();
    Q_DISABLE_COPY_MOVE(AbstractImporter)

    /// Reads one file. The mapping leads from the prefixes in the file to namespace indexes.
    virtual bool import(const QString &fileName, const QMap<QString, quint16> &prefixes) = 0;

protected:
    enum class State {
        OutsideComment,
        CommentStart,
        Mappings,
        TypeEntry,
        Details,
        Brief,
        MemberEntry,
        Paragraph,
        ToDo,
        List,
        TableStart,
        Table,
        GroupTitle
    };

    /// The texts of a paragraph: plain texts and links.
    virtual std::vector<std::unique_ptr<Text>> splitText(QString text) = 0;
    virtual void startNewClass(const QString &name) = 0;
    virtual void startNewMember(const QString &name) = 0;
    virtual void startNewParam(const QString &name) = 0;
    virtual bool isGroupNameValid(const QString &name) const = 0;
    virtual UaQualifiedName qualifiedNameFromName(const QString &name) const = 0;
    /// Null when the name leads to no node.
    virtual std::unique_ptr<See> parseSee(const QString &name) = 0;
    virtual void addMapping(const QString &prefix, const QString &namespaceUri) = 0;

    /// Handles a line in the current state; false stops the import.
    bool processLine(QString line, int lineNumber);
    void startEntry(State state, NodeDocumentation *documentation);
    /// Takes a name of letters, digits and colons off the start of the text.
    static QString refNodeText(QString &text);

    QStack<State> m_stack;
    QMap<QString, quint16> m_mapPrefixes;
    UaQualifiedName m_groupName;

private:
    bool processOutsideComment(const QString &line, int lineNumber);
    bool processCommentStart(const QString &line, int lineNumber);
    bool processMappings(const QString &line, int lineNumber);
    bool processEntry(const QString &line, int lineNumber);
    bool processDetails(const QString &line, int lineNumber);
    bool processBrief(const QString &line, int lineNumber);
    bool processParagraph(const QString &line, int lineNumber);
    void processToDo(const QString &line);
    bool processList(const QString &line, int lineNumber);
    bool processTable(const QString &line, int lineNumber);
    void processGroupTitle(const QString &line);

    /// What "\class", "\var", "\fn", "\param", "\ingroup" and "\defgroup" do in every state.
    /// Any other keyword is an error here.
    bool processCommonKeyword(Keywords::Keyword keyword, const QString &rest, int lineNumber);
    bool replaceStateAndProcess(State state, const QString &line, int lineNumber);
    bool pushStateAndProcess(State state, const QString &line, int lineNumber);

    /// The details of the current entry, created when it has none yet.
    NodeDocumentation::Details *details();
    void startParagraph(std::unique_ptr<Paragraph> paragraph, const QString &text);
    void startToDo(const QString &text);
    void completeParagraph();
    bool startNewList(const QString &line, int lineNumber);
    void addListBullet();
    void startNewTable(const QString &line);
    void addTableContent(const QString &line);
    bool startGroup(const QString &name);
    bool startDefGroup(const QString &line, int lineNumber);

    NodeDocumentation *m_pDocumentation = nullptr;
    Paragraph *m_pParagraph = nullptr;
    List *m_pList = nullptr;
    Table *m_pTable = nullptr;
    QString m_strText;
    QString m_strGroupTitle;
};

} // namespace NodeDocumentation

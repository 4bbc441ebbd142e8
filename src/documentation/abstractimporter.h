#pragma once

#include "core/uaqualifiedname.h"
#include "documentation/keywords.h"

#include <QList>
#include <QMap>
#include <QStack>
#include <QString>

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
    /// What a line may belong to. Inner states lie above outer ones on the stack.
    enum class State {
        OutsideComment,
        CommentStart,
        Mappings,
        TypeEntry,
        MemberEntry,
        Details,
        Brief,
        Paragraph,
        ToDo,
        List,
        Table,
        GroupTitle
    };

    /// The texts of a paragraph: plain texts and links.
    virtual std::vector<std::unique_ptr<Text>> splitText(QString text) = 0;
    virtual void startNewClass(const QString &name) = 0;
    virtual void startNewMember(const QString &name) = 0;
    virtual void startNewParam(const QString &name) = 0;
    [[nodiscard]] virtual bool isGroupNameValid(const QString &name) const = 0;
    [[nodiscard]] virtual UaQualifiedName qualifiedNameFromName(const QString &name) const = 0;
    /// Null when the name leads to no node.
    [[nodiscard]] virtual std::unique_ptr<See> parseSee(const QString &name) = 0;
    virtual void addMapping(const QString &prefix, const QString &namespaceUri) = 0;

    void start(const QMap<QString, quint16> &prefixes);
    /// Handles a line in the current state; false stops the import.
    bool processLine(QString line, int lineNumber);
    /// Completes the texts that are still open at the end of the file.
    void finish();
    /// The following lines belong to this documentation. Not owned.
    void setDocumentation(NodeDocumentation *documentation);
    /// The text that follows is read and dropped.
    void skipEntry();
    /// Creates the categories that the file defines, unless they exist.
    void createGroups() const;
    void setEntryState(State state) { m_stack.top() = state; }

    [[nodiscard]] const QMap<QString, quint16> &prefixes() const { return m_mapPrefixes; }
    void setPrefix(const QString &prefix, quint16 namespaceIndex);

    /// Takes a name of letters, digits and colons off the start of the text.
    [[nodiscard]] static QString refNodeText(QString &text);

private:
    bool processOutsideComment(const QString &line, int lineNumber);
    bool processMappings(const QString &line, int lineNumber);
    bool processCommentStart(const QString &line, int lineNumber);
    bool processEntry(const QString &line, int lineNumber);
    bool processDetails(const QString &line, int lineNumber);
    bool processBrief(const QString &line, int lineNumber);
    bool processParagraph(const QString &line, int lineNumber);
    bool processToDo(const QString &line);
    bool processList(const QString &line, int lineNumber);
    bool processTable(const QString &line, int lineNumber);
    bool processGroupTitle(const QString &line);

    /// Starts the next entry or a group; every other keyword is an error.
    bool processEntryKeyword(Keywords::Keyword keyword, const QString &rest, int lineNumber);
    bool processInState(State state, const QString &line, int lineNumber);

    /// The details of the current documentation, created when it has none yet.
    [[nodiscard]] Details *details();
    void addSee(const QString &name);
    /// Its text is what was collected when completeParagraph() is called.
    void startParagraph(Paragraph *paragraph, const QString &text);
    void startToDoInDetails(const QString &text);
    void completeParagraph();
    void startNewList(const QString &line);
    void addListBullet();
    void startNewTable(const QString &line);
    void addTableContent(const QString &line);
    void startGroup(const QString &name, int lineNumber);
    bool startDefGroup(const QString &line, int lineNumber);

    QMap<QString, quint16> m_mapPrefixes;
    QStack<State> m_stack;
    NodeDocumentation *m_pDocumentation = nullptr;
    std::unique_ptr<NodeDocumentation> m_pSkipped;
    Paragraph *m_pParagraph = nullptr;
    List *m_pList = nullptr;
    Table *m_pTable = nullptr;
    QString m_strText; ///< of the open paragraph, bullet or to-do
    UaQualifiedName m_groupName; ///< stays in force for the entries that follow
    QString m_strGroupTitle;
    QList<std::pair<UaQualifiedName, QString>> m_lstGroups; ///< with their titles
};

} // namespace NodeDocumentation

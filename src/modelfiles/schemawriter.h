#pragma once

#include <QDomDocument>
#include <QList>
#include <QString>

class UaDataType;
class ZuVideNode;

/// What the writers of both type dictionaries have in common.
class SchemaWriter
{
public:
    /// The structures, unions and option sets of a model, each before its subtypes.
    [[nodiscard]] static QList<const UaDataType *> allStructures(quint16 namespaceIndex);
    [[nodiscard]] static QList<const UaDataType *> allEnums(quint16 namespaceIndex);

protected:
    /// Names and values.
    using Attributes = QList<std::pair<QString, QString>>;

    SchemaWriter() = default;

    static QDomElement addRoot(QDomDocument &document, const QString &name,
                               const Attributes &attributes);
    static QDomElement addElement(QDomElement parent, const QString &name,
                                  const Attributes &attributes = {});
    /// The data type's description in an element of this name, unless it is empty.
    static void addDescription(const QDomElement &parent, const QString &name,
                               const UaDataType *dataType);
    /// The variable gets the text first, and alone without a file name. Only the file has the wide
    /// indentation. False, with a line in the log, when the file cannot be written.
    static bool save(const QDomDocument &document, ZuVideNode *dictionary, const QString &fileName);
};

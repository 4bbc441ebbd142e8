#pragma once

#include "core/uanodeid.h"

#include <QList>
#include <QStringList>

#include <memory>

class ZuVideNode;

/// Reads the models of one kind of file.
///
/// Readers share the repairs that bring a loaded model into the shape that the program expects.
/// Each repair tells the trace log what it changed.
class AbstractImporter
{
public:
    AbstractImporter() = default;
    virtual ~AbstractImporter() = default;
    Q_DISABLE_COPY_MOVE(AbstractImporter)

    /// The reader for a file, by the end of its name; null, with a trace line, when there is none.
    [[nodiscard]] static std::unique_ptr<AbstractImporter> createReader(const QString &fileName);

    /// Loads the file's nodes and whatever else it keeps for its model. False when not all of it
    /// could be read; then nothing of it stays loaded.
    virtual bool readFile(const QString &fileName) = 0;

    // Read only which namespaces a file is about: its own and those that it needs.
    virtual void readNamespaceUris(const QString &fileName, QString &namespaceUri,
                                   QStringList &otherUris)
        = 0;
    /// Appends to the first list.
    virtual void readNamespaceUris(const QString &fileName, QStringList &namespaceUris,
                                   QStringList &otherUris);
    /// Without these models the file can't be loaded whole. Some files list more than they need.
    [[nodiscard]] virtual QStringList requiredNamespaceUris(const QString &fileName);

    /// The model that was read last.
    [[nodiscard]] virtual QString namespaceUri() const = 0;
    [[nodiscard]] virtual QStringList namespaceUris() const = 0;
    // --- Repairs of one model or node ---

    /// Fields with different names get different symbolic names, which elements of values may bear.
    static void separateFieldNames(quint16 namespaceIndex);
    /// Decodes the structured values whose data types are known by now.
    void decodeExtensionObject(quint16 namespaceIndex) const;
    /// Links the children of types to those of a supertype that they override.
    static void findOverrides(quint16 namespaceIndex);
    /// Gives structure fields without a data type the most general one.
    static void validateDataTypesOfStructures(quint16 namespaceIndex);
    /// The type dictionaries name the model's own URI, and their descriptions what they hold.
    static void checkAndUpdateDictionaryUris(quint16 namespaceIndex);
    /// Whether a data type has a structure or a union follows from its supertype.
    static void checkStructureDefinition(ZuVideNode *dataType);
    /// Encoding objects have names of namespace 0.
    static void checkAndUpdateEncodingNodes(ZuVideNode *dataType);
    /// Objects and Variables have a type.
    static void checkTypeDefinition(ZuVideNode *node);
    /// Encoding objects have the symbolic names that generated code expects.
    static void setSymbolicNameForObjects(ZuVideNode *node);
    /// For a model that names no model parents: takes them from the references of its types. No
    /// reader does this by itself.
    static void guessModelParents(quint16 namespaceIndex);

    /// Tells the trace log which faults the model still has, unless nobody can mend them.
    static void traceFaults(quint16 namespaceIndex, bool isEditable = true);

protected:
    /// The loaded namespace index for each one of the file.
    QList<quint16> m_lstNamespaceMapping;
};

#pragma once

#include "documents/abstractnodedocument.h"
#include "documents/formfields.h"
#include "nodes/forwardreferences.h"
#include "support/basemodel.h"
#include "support/browsing.h"
#include "support/testproject.h"
#include "support/usertable.h"
#include "tables/modelnode.h"

#include <QSettings>
#include <QTemporaryDir>

/// Documents remember what was chosen last. Nobody's choices change a test, and a test changes
/// none.
class OwnSettings
{
public:
    OwnSettings()
    {
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, m_folder.path());
    }

private:
    const QTemporaryDir m_folder;
};
inline const OwnSettings s_ownSettings;

/// A document on the screen with all its pages open, and what users do there.
template <typename Document>
class Shown
{
public:
    explicit Shown(ZuVideNode *node)
        : document(node)
        , form(User::field<NodeForm>(&document))
    {
        QObject::connect(&document, &Document::ok, [this] { emitted << QStringLiteral("ok"); });
        QObject::connect(&document, &Document::cancel,
                         [this] { emitted << QStringLiteral("cancel"); });
        record(&Document::sigAddSubtype, "subtype");
        form->toolBox->setVisiblePages({ true, true, true, true, true });
        document.resize(1100, 1200);
        User::show(&document);
    }

    /// Notes the signal as its title and the names of its nodes.
    template <typename Sender, typename... Nodes>
    void record(void (Sender::*signal)(Nodes...), const char *title)
    {
        QObject::connect(&document, signal, [this, title](Nodes... nodes) {
            emitted << QStringList{ QString::fromLatin1(title), nodes->browseName().name()... }
                           .join(u' ');
        });
    }

    /// Clicks a button and returns the signals that followed.
    QString press(QAbstractButton *button)
    {
        User::click(button);
        return std::exchange(emitted, {}).join(QStringLiteral(", "));
    }
    QString ok() { return press(form->okButton); }

    void type(QWidget *field, const QString &text)
    {
        User::type(field->focusProxy() ? field->focusProxy() : field, text);
    }
    /// In the dialog of a type chooser or of the parent field.
    void browse(QWidget *chooser, ZuVideNode *node)
    {
        const User::NextDialog<> next(User::picking(node));
        if (auto *box = chooser->findChild<QComboBox *>())
            User::choose(box, box->itemText(box->count() - 1));
        else
            User::click(chooser, QStringLiteral("..."));
        QTRY_VERIFY(next.came());
        User::show(&document);
    }
    void chooseNamespace(quint16 index)
    {
        User::choose(form->nodeNamespace,
                     QString::number(index) + QStringLiteral(": ") + UaNodeId::namespaceUri(index));
    }

    /// The cell of the child with that name; without a name, that of the empty row.
    QModelIndex cell(const QString &name, ModelNode::Column column) const
    {
        for (const ModelNode *row : form->childrenTable->rows()) {
            if (row->attributes().browseName.name() == name)
                return form->childrenTable->tableModel()->indexOf(row, column);
        }
        qFatal("There is no child \"%s\".", qPrintable(name));
    }
    void enter(const QString &name, ModelNode::Column column, const QString &text)
    {
        User::enter(form->childrenTable, cell(name, column), text);
    }
    void addRow(const QString &nodeClass, const QString &name)
    {
        const int row = int(form->childrenTable->rows().size()) - 1;
        enter({}, ModelNode::NodeClassColumn, nodeClass);
        User::enter(form->childrenTable,
                    User::cell(form->childrenTable, row, ModelNode::NameColumn), name);
    }
    void removeRow(const QString &name)
    {
        User::click(form->childrenTable, cell(name, ModelNode::RemoveColumn));
    }

    QStringList emitted;
    Document document;
    NodeForm *form;
};

/// The nodes of the own models, for the tests of documents.
namespace Own {

inline ZuVideNode *base(const UaNodeId &id)
{
    return ZuVideNode::findNode(id);
}

inline ZuVideNode *addType(const QString &name,
                           const UaNodeId &supertype = BaseNodeId::BaseObjectType)
{
    return BaseModel::addSubtype(
        supertype, ZuVideNode::nextNodeId(base(supertype)->nodeClass(), TestProject::own()), name);
}

/// A Method without a type. Without a rule it does not belong to its parent.
inline ZuVideNode *addChild(ZuVideNode *parent, const QString &name, const UaNodeId &type,
                            const UaNodeId &rule = {})
{
    const ZuVideNode::NodeClass nodeClass = type.isNull()   ? ZuVideNode::Method
        : base(type)->nodeClass() == ZuVideNode::ObjectType ? ZuVideNode::Object
                                                            : ZuVideNode::Variable;
    ZuVideNode *child = BaseModel::addChild(
        parent, nodeClass, ZuVideNode::nextNodeId(nodeClass, TestProject::own()), name, type, rule);
    if (nodeClass == ZuVideNode::Variable)
        child->setDataTypeId(BaseNodeId::Double);
    if (rule.isNull())
        child->setModelParent(nullptr);
    return child;
}

inline QList<ZuVideNode *> nodes(quint16 namespaceIndex = TestProject::own())
{
    QList<ZuVideNode *> result;
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        if (node->nodeId().namespaceIndex() == namespaceIndex)
            result.append(node);
    }
    return result;
}

/// The first one with that BrowseName; null when there is none.
inline ZuVideNode *named(const QString &name, quint16 namespaceIndex = TestProject::own())
{
    for (ZuVideNode *node : nodes(namespaceIndex)) {
        if (node->browseName().name() == name)
            return node;
    }
    return nullptr;
}

inline QString childNames(const ZuVideNode *node)
{
    QStringList names;
    for (const ZuVideNode *child : forwardTargets(node, BaseNodeId::HierarchicalReferences))
        names.append(child->browseName().name());
    names.sort();
    return names.join(u' ');
}

} // namespace Own

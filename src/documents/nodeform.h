#pragma once

#include "nodes/zuvidenode.h"

#include <QHash>
#include <QWidget>

class ChildrenTable;
class DialogWidgetAccessLevel;
class DialogWidgetArrayDimensions;
class DialogWidgetEventNotifier;
class DialogWidgetLocalizedText;
class DialogWidgetModellingRule;
class DialogWidgetNamespace;
class DialogWidgetNodeClass;
class DialogWidgetNodeIdIdentifier;
class DialogWidgetParent;
class DialogWidgetQualifiedName;
class DialogWidgetTypeDoubleItalic;
class DialogWidgetUserAccessLevel;
class DialogWidgetValue2;
class DialogWidgetValueRank;
class DuzaToolBox;
class QCheckBox;
class QFormLayout;
class QLabel;
class QLineEdit;
class QPushButton;
class QScrollArea;
class QVBoxLayout;
class ReferencesTable;

/// What a node document looks like: five pages with a field for each attribute that a node of any
/// class can have, and the buttons. It changes no node.
///
/// The object name of each field is the name of its member.
class NodeForm final : public QWidget
{
    Q_OBJECT

public:
    /// The types of the tool box's pages.
    enum Page : int { ParentPage, TypePage, AttributesPage, ChildrenPage, ReferencesPage };

    explicit NodeForm(QWidget *parent = nullptr);

    /// Whether the user's settings allow to type NodeIds.
    [[nodiscard]] static bool isNodeIdEditable();

    /// Lets a chooser offer these types and their subtypes. It stays as it is when the first one is
    /// not loaded.
    static void setRoots(DialogWidgetTypeDoubleItalic *chooser, const UaNodeId &first,
                         const UaNodeId &second = {});

    /// Shows or hides a field with its label.
    void setRowVisible(QWidget *field, bool visible);
    void setRowsVisible(std::initializer_list<QWidget *> fields, bool visible);
    /// Shows the class, and of the rows those that it has.
    void setNodeClass(ZuVideNode::NodeClass shownClass);
    /// The attributes that no chooser stands for.
    void showAttributes(const ZuVideNode *node);

    /// All fields of the Type and Additional Attributes pages but "NodeClass" and "Is Union", and
    /// the Reference chooser.
    void setTypeEnabled(bool enabled);
    void setNameEnabled(bool enabled);
    void setParentEnabled(bool enabled);
    /// Above all pages. Without a text there is none.
    void showNotice(const QString &text);
    /// Offers what the ValueRank of a type or declaration allows.
    void restrictValueRank(int bound);
    /// The highest namespace that the fields offer. What one shows already stays.
    void setMaxNamespaceIndex(quint16 index);

    /// The first field, be it in a cell, in which the user left a text that is not valid; null when
    /// there is none.
    [[nodiscard]] QLineEdit *wrongField() const;
    /// Opens the first cell with a wrong text, be its page open or not; false when there is none.
    bool reopenWrongText() const;
    /// For a field that a check found fault with: opens its page, scrolls to it, and gives it the
    /// focus.
    void showAndFocus(QWidget *field);
    /// What is wrong with a field, after its title.
    [[nodiscard]] QString withTitle(const QWidget *field, const QString &fault) const;
    /// Opens the pages that the user last had open in any document, and scrolls to the first.
    void readToolBoxSettings();
    /// The first call notes which fields are enabled and shown; later ones return to that.
    void restoreStartState();
    /// Takes over what is being typed into a cell, and closes its editor; and the types that are
    /// being typed.
    void clearSelection();

    DuzaToolBox *toolBox = nullptr;

    DialogWidgetParent *parentNode = nullptr;
    DialogWidgetTypeDoubleItalic *referenceType = nullptr;

    DialogWidgetNodeClass *nodeClass = nullptr;
    DialogWidgetNamespace *nodeNamespace = nullptr;
    QLineEdit *name = nullptr;
    DialogWidgetTypeDoubleItalic *typeDefinition = nullptr;
    DialogWidgetModellingRule *modellingRule = nullptr;
    DialogWidgetTypeDoubleItalic *dataType = nullptr;
    QCheckBox *isAbstract = nullptr;
    QCheckBox *addVariableType = nullptr;
    QCheckBox *isUnion = nullptr;
    DialogWidgetLocalizedText *inverseName = nullptr;
    QCheckBox *symmetric = nullptr;
    QPushButton *optionalButton = nullptr;
    QPushButton *placeholderButton = nullptr;
    QPushButton *overrideButton = nullptr;

    DialogWidgetNodeIdIdentifier *nodeId = nullptr;
    DialogWidgetLocalizedText *displayName = nullptr;
    DialogWidgetQualifiedName *browseName = nullptr;
    DialogWidgetLocalizedText *description = nullptr;
    DialogWidgetEventNotifier *eventNotifier = nullptr;
    DialogWidgetValue2 *value = nullptr;
    DialogWidgetValueRank *valueRank = nullptr;
    DialogWidgetArrayDimensions *arrayDimensions = nullptr;
    DialogWidgetAccessLevel *accessLevel = nullptr;
    DialogWidgetUserAccessLevel *userAccessLevel = nullptr;
    QCheckBox *historizing = nullptr;
    QLineEdit *minimumSamplingInterval = nullptr;

    /// That of the Children page, which holds the table.
    QVBoxLayout *childrenLayout = nullptr;
    ChildrenTable *childrenTable = nullptr;
    ReferencesTable *referencesTable = nullptr;

    QPushButton *addSubtypeButton = nullptr;
    QPushButton *addOptionSetButton = nullptr; ///< shown for Byte and the unsigned integers
    QPushButton *okButton = nullptr;
    QPushButton *cancelButton = nullptr;

signals:
    /// A field changed, but for the namespace and the tables; some also tell of the program's
    /// changes.
    void edited();

private:
    struct State
    {
        bool isEnabled;
        bool isVisible;
    };

    [[nodiscard]] QWidget *createParentPage();
    [[nodiscard]] QWidget *createTypePage();
    void addTypeOptions(QFormLayout *page);
    void addTypeButtons(QFormLayout *page);
    [[nodiscard]] QWidget *createAttributesPage();
    void addVariableAttributes(QFormLayout *page);
    [[nodiscard]] QWidget *createChildrenPage();
    [[nodiscard]] QWidget *createReferencesPage();
    [[nodiscard]] QLayout *createButtonRow();
    void addPage(Page page, const QString &title, int priority, QWidget *content);
    void addRow(QFormLayout *page, const QString &label, QWidget *field, const char *objectName,
                const QString &help);
    [[nodiscard]] QPushButton *createButton(const QString &text, const char *objectName,
                                            const QString &help = {});
    void alignLabels();
    void connectFields();

    void scrollTo(QWidget *field);
    void writeToolBoxSettings() const;

    QLabel *m_pNotice;
    QScrollArea *m_pScrollArea; ///< of the tool box
    QList<QWidget *> m_lstFields; ///< buttons and tables, too
    QHash<QWidget *, QFormLayout *> m_mapPages; ///< of the fields that have a row
    QHash<QWidget *, State> m_mapStartStates;
};

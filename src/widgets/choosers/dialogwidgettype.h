#pragma once

#include "core/uanodeid.h"
#include "widgets/choosers/recenttypes.h"

#include <QPointer>
#include <QWidget>

#include <optional>

class DialogBrowseNode;
class QComboBox;
class TypeCompleterModel;
class ZuVideNode;

/// Lets the user choose a root type or one of its subtypes: among those used recently, by typing
/// its name, or in a tree. The recent types of the standard roots are kept in the settings.
///
/// A text that is no type's name stays, and is wrong as FieldStyle has it.
class DialogWidgetType : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetType(ZuVideNode *root, QWidget *parent = nullptr);
    ~DialogWidgetType() override;

    /// Stores the recent types of the old root and shows those of the new one, without a signal.
    void setRootNode(ZuVideNode *root);
    /// Types of higher namespaces are no longer offered. Signals when the chosen one had to go.
    void setMaxNamespaceIndex(quint16 namespaceIndex);

    /// That of the current entry, whatever text was typed; null when there is none.
    [[nodiscard]] UaNodeId nodeId() const;
    /// Signals a type that was not listed, and no other. For a node that is not below a root the
    /// first entry becomes current; a NodeId without a node changes nothing.
    void setNodeId(const UaNodeId &id);
    /// For a type that cannot be offered, like one that is not loaded: its NodeId is shown, and is
    /// nodeId() until another type is set or chosen. Signals nothing.
    void setMissingType(const UaNodeId &id);
    /// Whether the type was picked in the tree, which may have asked about it.
    [[nodiscard]] bool isPickedInTree() const { return m_bPickedInTree; }
    /// What leaving the field does. A shortcut leaves the focus there.
    void takeTypedText();

signals:
    /// Once for each choice of the user that changes nodeId().
    void sigNodeIdChanged(const UaNodeId &id);

protected:
    /// Empty until setRoots(), which a constructor calls whose class has the final preset().
    explicit DialogWidgetType(QWidget *parent);

    /// The second root may be null.
    void setRoots(ZuVideNode *first, ZuVideNode *second);
    [[nodiscard]] ZuVideNode *rootNode() const;
    [[nodiscard]] ZuVideNode *secondRootNode() const;
    [[nodiscard]] quint16 maxNamespaceIndex() const { return m_iMaxNamespaceIndex; }

    /// For the current roots.
    [[nodiscard]] virtual RecentTypes::Preset preset() const;
    /// A child of the chooser.
    [[nodiscard]] virtual DialogBrowseNode *createBrowseDialog();
    /// Whether abstract types can be typed.
    [[nodiscard]] virtual bool takesAbstractTypes() const { return true; }

    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    static constexpr quint16 highestNamespace = 0xFFFF;

    void initCompleter();
    /// Null when there is none. A root need not be registered.
    [[nodiscard]] ZuVideNode *findType(const UaNodeId &id) const;
    /// Whether it is a root or a subtype of one.
    [[nodiscard]] bool fits(const UaNodeId &id) const;
    [[nodiscard]] bool isOffered(const ZuVideNode *type) const;
    /// What the text in the field stands for. None for a wrong text.
    [[nodiscard]] std::optional<UaNodeId> typedType() const;
    /// For a name that was typed in vain.
    [[nodiscard]] QString whyNotOffered(const QString &name) const;
    void showFault();
    /// For a typed text that may have become right, or wrong.
    void judgeAnew(const QString &text);
    [[nodiscard]] QString entryText(const UaNodeId &id) const;
    void showEntries();
    void takeChoice(const UaNodeId &id);

    void sltEntryActivated(int index);
    void sltOpenBrowseWindow();
    void sltTextEdited();

    QPointer<ZuVideNode> m_pRootNode;
    QPointer<ZuVideNode> m_pSecondRootNode;
    quint16 m_iMaxNamespaceIndex = highestNamespace;
    RecentTypes m_recentTypes;
    UaNodeId m_missingType;
    QString m_strBrowseText;
    QComboBox *m_pComboBox;
    TypeCompleterModel *m_pCompleterModel;
    /// Until it is taken, or another type is shown.
    QString m_strTypedText;
    /// From the first typed character until the text is taken, or left wrong.
    bool m_bTyping = false;
    bool m_bFocusByClick = false;
    bool m_bPickedInTree = false;
    /// The row of the completer whose name stands in the field: names are not unique.
    std::optional<UaNodeId> m_highlighted;
};

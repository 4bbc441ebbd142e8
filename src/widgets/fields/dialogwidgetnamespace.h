#pragma once

#include <QComboBox>

/// Chooses the namespace of a node among those that may be edited, and follows their locks.
class DialogWidgetNamespace : public QComboBox
{
    Q_OBJECT

public:
    /// Starts with the highest namespace.
    explicit DialogWidgetNamespace(QWidget *parent = nullptr);

    /// For tool tips: a line for each namespace up to this one.
    [[nodiscard]] static QString listOfNamespaces(int last);

    /// 0 when the box is empty.
    [[nodiscard]] quint16 namespaceIndex() const;
    /// A namespace that is locked or out of bounds gets an entry, too.
    void setNamespaceIndex(quint16 index);

    [[nodiscard]] quint16 currentMinumumNamespace() const { return m_iMinimum; }
    void setMinimumNamespace(quint16 index);
    void setMaximumNamespace(quint16 index);

    /// For a NodeId that only refers to a node, which may lie in any model.
    void offerLockedNamespaces();
    /// Makes the box narrow: only its list shows the URIs.
    void showIndexOnly();
    void showPopup() override;

signals:
    /// Not for the changes that the functions above and the locks make.
    void sigNamespaceChanged(quint16 index);

protected:
    void initStyleOption(QStyleOptionComboBox *option) const override;

private:
    void sltNamespaceChanged();
    void sltModelLockingChanged(quint16 index);

    [[nodiscard]] bool isOffered(int index) const;
    /// Returns the row of the namespace's entry, new or not.
    int sortedInsert(quint16 index);
    void insertOffered(int first, int last);
    void removeOutside(int first, int last);

    quint16 m_iMinimum = 0;
    quint16 m_iMaximum = 0xFFFF;
    bool m_bUpdating = false;
    bool m_bOffersLocked = false;
    bool m_bIndexOnly = false;
};

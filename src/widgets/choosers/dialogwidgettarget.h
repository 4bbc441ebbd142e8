#pragma once

#include "core/uanodeid.h"

#include <QMap>
#include <QPointer>
#include <QVariantMap>
#include <QWidget>

class QComboBox;
class ZuVideNode;

/// Lets the user choose the target of a reference: among those chosen before for its reference
/// type, which the settings keep with their use counts, or in a tree.
class DialogWidgetTarget final : public QWidget
{
    Q_OBJECT

public:
    /// The namespace is that of the reference's source. Without a reference type nothing is kept.
    DialogWidgetTarget(quint16 namespaceIndex, const ZuVideNode *referenceType,
                       QWidget *parent = nullptr);
    ~DialogWidgetTarget() override;

    /// Null when none is chosen, or the node was deleted.
    [[nodiscard]] ZuVideNode *target() const;
    [[nodiscard]] UaNodeId targetId() const;
    /// Counts one use.
    void setTarget(ZuVideNode *node);

private:
    void readSettings();
    void writeSettings() const;
    void fillComboBox();
    void insertEntry(int row, const ZuVideNode *node);
    /// -1 when the node has no entry.
    [[nodiscard]] int rowOf(const UaNodeId &id) const;
    /// Makes the target's entry current, or none, without counting a use.
    void showTarget();

    void sltComboIndexChanges(int row);
    void browse();

    QComboBox *m_pBox;
    QPointer<ZuVideNode> m_pTarget;
    /// Empty without a reference type.
    QString m_strSettingsKey;
    QMap<UaNodeId, int> m_mapUseCounts;
    /// As they are stored, for targets in models that are not loaded.
    QVariantMap m_mapOtherCounts;
    quint16 m_iNamespaceIndex;
};

#pragma once

#include <QDialog>

class DialogWidgetNodeAccessInfo;
class NodeAccessInfo;

/// Edits the access rights of those nodes of a model that have none of their own.
class DialogDefaultNodeAccessInfo : public QDialog
{
    Q_OBJECT

public:
    explicit DialogDefaultNodeAccessInfo(quint16 namespaceIndex, QWidget *parent = nullptr);

    [[nodiscard]] NodeAccessInfo nodeAccessInfo() const;
    void setNodeAccessInfo(const NodeAccessInfo &info);

    void accept() override;

private:
    quint16 m_iNamespaceIndex;
    DialogWidgetNodeAccessInfo *m_pRights;
};

#pragma once

#include "nodes/zuvidenode.h"

#include <QWidget>

class QComboBox;

/// Chooses a node class.
class DialogWidgetNodeClass : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetNodeClass(QWidget *parent = nullptr);

    /// Offers all node classes.
    virtual void reset();
    /// Offers those whose bits are set.
    void setNodeClasses(int mask);
    void clear();
    void addItem(const QString &text, const QVariant &data);

    /// A class that is not offered leaves nothing chosen.
    virtual void setNodeClass(ZuVideNode::NodeClass nodeClass);
    /// NoClass when nothing is chosen.
    [[nodiscard]] virtual ZuVideNode::NodeClass nodeClass() const;

signals:
    // Both also for the changes of the functions above.
    void currentIndexChanged(int row);
    void nodeClassChanged(ZuVideNode::NodeClass nodeClass);

protected:
    [[nodiscard]] QComboBox *comboBox() const { return m_pBox; }

private:
    void sltIndexChanged(int row);

    QComboBox *m_pBox;
};

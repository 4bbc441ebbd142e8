#pragma once

#include "services/models/modelupdate.h"

#include <QDialog>

class QCheckBox;
class QSpinBox;

/// Asks how the numeric NodeIds of a model are to be renumbered, and remembers it for that model.
class DialogCompress : public QDialog
{
    Q_OBJECT

public:
    explicit DialogCompress(quint16 namespaceIndex, QWidget *parent = nullptr);

    [[nodiscard]] quint32 startingIdentifier() const;
    [[nodiscard]] ModelUpdate::GapsHandling gapsHandling() const;

    void accept() override;

private:
    QString m_strSettingsGroup;
    QSpinBox *m_pIdentifier;
    QCheckBox *m_pStartAtOne;
};

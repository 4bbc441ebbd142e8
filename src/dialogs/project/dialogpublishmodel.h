#pragma once

#include "services/models/modelpublishsettings.h"

#include <QDialog>
#include <QMap>

#include <optional>

class DialogWidgetDateTime;
class QCheckBox;
class QLineEdit;
class QPushButton;

/// Edits what is published about a namespace. Publishing it is up to the caller.
class DialogPublishModel : public QDialog
{
    Q_OBJECT

public:
    explicit DialogPublishModel(const ModelPublishSettings &settings, QWidget *parent = nullptr);

    void setSettings(const ModelPublishSettings &settings);
    [[nodiscard]] ModelPublishSettings settings() const;

private:
    void sltCheck();
    /// Nothing when one of them is none of numeric NodeIds.
    [[nodiscard]] std::optional<QList<UaNumericRange>> enteredRanges() const;
    [[nodiscard]] QWidget *createDateRow();
    [[nodiscard]] QWidget *createTypeBoxes();

    QLineEdit *m_pBrowseName;
    QLineEdit *m_pVersion;
    DialogWidgetDateTime *m_pDate;
    QCheckBox *m_pUseCurrent;
    QMap<UaNodeId::IdentifierType, QCheckBox *> m_mapTypes;
    QLineEdit *m_pRanges;
    QLineEdit *m_pPattern;
    QPushButton *m_pOk;
};

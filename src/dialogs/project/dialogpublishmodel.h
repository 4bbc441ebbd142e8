#pragma once

#include "services/modelpublishsettings.h"

#include <QDateTime>
#include <QDialog>
#include <QMap>

class QCheckBox;
class QDateTimeEdit;
class QLineEdit;

/// Edits what is published about a namespace. Publishing it is up to the caller.
class DialogPublishModel : public QDialog
{
    Q_OBJECT

public:
    explicit DialogPublishModel(const ModelPublishSettings &settings, QWidget *parent = nullptr);

    void setSettings(const ModelPublishSettings &settings);
    /// Without the ranges that cannot be read.
    [[nodiscard]] ModelPublishSettings settings() const;

private:
    [[nodiscard]] QDateTime enteredDate() const;
    [[nodiscard]] QWidget *createDateRow();
    [[nodiscard]] QWidget *createTypeBoxes();

    QLineEdit *m_pBrowseName;
    QLineEdit *m_pVersion;
    QDateTimeEdit *m_pDate;
    QDateTime m_loadedDate;
    QCheckBox *m_pUseCurrent;
    QMap<UaNodeId::IdentifierType, QCheckBox *> m_mapTypes;
    QLineEdit *m_pRanges;
    QLineEdit *m_pPattern;
};

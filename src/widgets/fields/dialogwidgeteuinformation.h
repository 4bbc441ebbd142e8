#pragma once

#include "core/uaeuinformation.h"

#include <QWidget>

class DialogWidgetLocalizedText;
class QLineEdit;

/// An engineering unit. In the standard namespace, a symbol or UnitId that the user enters fills in
/// the other fields.
class DialogWidgetEUInformation : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetEUInformation(QWidget *parent = nullptr);
    explicit DialogWidgetEUInformation(const UaEUInformation &information,
                                       QWidget *parent = nullptr);

    [[nodiscard]] UaEUInformation eUInformation() const;
    void setEUInformation(const UaEUInformation &information);
    /// Whether the fields name no unit.
    [[nodiscard]] bool isBlank() const;

signals:
    void edited();

private:
    void sltEdited();
    void sltDisplayNameChanged();
    void sltUnitIdChanged();

    void createForm();
    void updatePlaceholder();
    [[nodiscard]] bool looksUpUnits() const;

    QLineEdit *m_pNamespaceUri;
    QLineEdit *m_pUnitId;
    DialogWidgetLocalizedText *m_pDisplayName;
    DialogWidgetLocalizedText *m_pDescription;
};

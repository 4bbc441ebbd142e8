#pragma once

#include "core/uaeuinformation.h"
#include "widgets/fields/unitstable.h"

#include <QWidget>

class DialogWidgetLocalizedText;
class QLineEdit;

/// An engineering unit. In the standard namespace, a symbol or UnitId that the user enters fills in
/// the other fields. With one that is none of the list, these are again as the user left them.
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
    void sltNamespaceUriEdited();
    void sltDisplayNameChanged();
    void sltUnitIdChanged();
    void sltDescriptionEdited();

    /// What was loaded if the user took back all edits, else the unit, else what was entered.
    [[nodiscard]] UaEUInformation completed(const UnitsTable::Unit *unit) const;
    /// In the fields that name no unit.
    void showRest(const UaEUInformation &information);
    void createForm();
    void updatePlaceholder();
    [[nodiscard]] bool looksUpUnits() const;

    QLineEdit *m_pNamespaceUri;
    QLineEdit *m_pUnitId;
    DialogWidgetLocalizedText *m_pDisplayName;
    DialogWidgetLocalizedText *m_pDescription;
    UaEUInformation m_loaded;
    UaEUInformation m_entered; ///< or loaded, without what a unit of the list filled in
};

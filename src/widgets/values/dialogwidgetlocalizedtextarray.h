#pragma once

#include "core/ualocalizedtext.h"
#include "widgets/values/dialogwidgetarray.h"

class LocalizedTextArrayModel;

/// Edits an array of LocalizedTexts, such as the EnumStrings of an enumeration.
class DialogWidgetLocalizedTextArray final : public DialogWidgetArray
{
    Q_OBJECT

public:
    explicit DialogWidgetLocalizedTextArray(QWidget *parent = nullptr);

    void setLocalizedTexts(const QList<UaLocalizedText> &texts);
    [[nodiscard]] QList<UaLocalizedText> localizedTexts() const;

    /// A scalar is a list of one text; the Null value changes nothing.
    void setValue(const UaValue &value) override;
    [[nodiscard]] UaValue value() const override;

private:
    LocalizedTextArrayModel *m_pModel;
};

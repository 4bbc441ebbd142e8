/*
 * Joins the array table to a model for localized texts. The texts are held by the model alone, and
 * both the typed accessors and those for a UaValue go through it.
 */
#include "dialogwidgetlocalizedtextarray.h"

#include "widgets/values/localizedtextarraymodel.h"

DialogWidgetLocalizedTextArray::DialogWidgetLocalizedTextArray(QWidget *parent)
    : DialogWidgetArray(parent)
    , m_pModel(new LocalizedTextArrayModel(this))
{
    setModel(m_pModel);
}

void DialogWidgetLocalizedTextArray::setLocalizedTexts(const QList<UaLocalizedText> &texts)
{
    m_pModel->setLocalizedTexts(texts);
}

QList<UaLocalizedText> DialogWidgetLocalizedTextArray::localizedTexts() const
{
    return m_pModel->localizedTexts();
}

void DialogWidgetLocalizedTextArray::setValue(const UaValue &value)
{
    if (value.isNull())
        return;
    // The scalar form is not remembered: a single text that is set here comes back from value() as
    // an array of one.
    setLocalizedTexts(value.arrayType() == UaValue::Array ? value.listOfLocalizedTexts()
                                                          : QList{ value.localizedText() });
}

UaValue DialogWidgetLocalizedTextArray::value() const
{
    return UaValue(localizedTexts());
}

#include "moc_dialogwidgetlocalizedtextarray.cpp"

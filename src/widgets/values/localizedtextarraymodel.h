/*
 * Fits ArrayModel to localized texts: whole lists pass through the public functions, single rows
 * through the protected overrides.
 */
#pragma once

#include "core/ualocalizedtext.h"
#include "widgets/values/arraymodel.h"

/// An array of LocalizedTexts, of which the texts are shown.
class LocalizedTextArrayModel final : public ArrayModel
{
public:
    explicit LocalizedTextArrayModel(QObject *parent = nullptr);

    void setLocalizedTexts(const QList<UaLocalizedText> &texts);
    [[nodiscard]] QList<UaLocalizedText> localizedTexts() const;

protected:
    void addEmptyNode() override;
    [[nodiscard]] QVariant displayData(const QModelIndex &index) const override;
    [[nodiscard]] UaNodeId dataType() const override;
    [[nodiscard]] UaValue value(int row) const override;
    void setValue(int row, const UaValue &value) override;

private:
    // Refers to the text stored in the row, so that setValue() can assign through it.
    [[nodiscard]] UaLocalizedText &textAt(int row) const;
};

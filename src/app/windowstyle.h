#pragma once

#include <QProxyStyle>

/// The style of the desktop, but icons keep their colors in selected rows: most styles tint them
/// until they can't be seen. And disabled icons fade: on a dark theme their gray would stand out
/// most.
class WindowStyle final : public QProxyStyle
{
    Q_OBJECT

public:
    using QProxyStyle::QProxyStyle;

    [[nodiscard]] QPixmap generatedIconPixmap(QIcon::Mode mode, const QPixmap &pixmap,
                                              const QStyleOption *option) const override;
    /// The wheel scrolls a form, and changes none of the combo boxes that pass below the pointer.
    [[nodiscard]] int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                                QStyleHintReturn *returnData) const override;
};

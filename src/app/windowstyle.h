#pragma once

#include "widgets/entrysearch.h"
#include "widgets/linepaste.h"
#include "widgets/numberclick.h"

#include <QProxyStyle>

/// The style of the desktop, but icons keep their colors in selected rows: most styles tint them
/// until they can't be seen. And disabled icons fade: on a dark theme their gray would stand out
/// most. Disabled texts stay readable, as they are all that the form of a locked node has, and so
/// do those that stand in empty fields.
class WindowStyle final : public QProxyStyle
{
    Q_OBJECT

public:
    using QProxyStyle::QProxyStyle;

    using QProxyStyle::polish;
    void polish(QPalette &palette) override;
    /// Gives check boxes and radio buttons an outline that is seen on a dark theme.
    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget) const override;
    [[nodiscard]] QPixmap generatedIconPixmap(QIcon::Mode mode, const QPixmap &pixmap,
                                              const QStyleOption *option) const override;
    /// The wheel scrolls a form, and changes none of the boxes that pass below the pointer. What is
    /// typed into a box goes through the one EntrySearch, what is pasted into a field through the
    /// one LinePaste, and what is clicked there through the one NumberClick.
    void polish(QWidget *widget) override;

protected:
    bool eventFilter(QObject *box, QEvent *event) override;

private:
    EntrySearch m_entrySearch;
    LinePaste m_linePaste;
    NumberClick m_numberClick;
};

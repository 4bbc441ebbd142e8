#include "duzatoolbox.h"

#include "widgets/duzatoolboxpage.h"

#include <QVBoxLayout>

#include <algorithm>

DuzaToolBox::DuzaToolBox(QWidget *parent)
    : QWidget(parent)
    , m_pLayout(new QVBoxLayout(this))
{
    m_pLayout->setContentsMargins({});
}

void DuzaToolBox::addPage(const DuzaToolBoxPageSettings &settings)
{
    insertPage(count(), settings);
}

void DuzaToolBox::insertPage(int index, const DuzaToolBoxPageSettings &settings)
{
    DuzaToolBoxPageSettings titled = settings;
    if (titled.title().isEmpty())
        titled.setTitle(tr("Page %1").arg(count() + 1));
    auto *page = new DuzaToolBoxPage(titled, this);
    index = std::clamp(index, 0, count());
    m_pLayout->insertWidget(index, page);
    m_lstPages.insert(index, page);
    connect(page, &DuzaToolBoxPage::visibilityChanged, this, &DuzaToolBox::pageVisibilityChanged);
}

void DuzaToolBox::removePage(int type)
{
    for (DuzaToolBoxPage *page : pagesOfType(type)) {
        if (QWidget *content = page->settings().widget())
            content->setParent(nullptr);
        m_lstPages.removeOne(page);
        delete page;
    }
}

QWidget *DuzaToolBox::widget(int index) const
{
    const DuzaToolBoxPage *page = m_lstPages.value(index);
    return page ? page->settings().widget() : nullptr;
}

void DuzaToolBox::setMaximumPageHeight(int index, int height)
{
    if (widget(index))
        m_lstPages.at(index)->setMaximumHeight(height);
}

void DuzaToolBox::setItemText(int type, const QString &text)
{
    for (DuzaToolBoxPage *page : pagesOfType(type))
        page->setTitle(text);
}

void DuzaToolBox::setPageVisible(int type, bool visible)
{
    for (DuzaToolBoxPage *page : pagesOfType(type))
        page->setVisible(visible);
}

int DuzaToolBox::numberOfVisilePages() const
{
    return int(std::ranges::count_if(m_lstPages, &DuzaToolBoxPage::isOpen));
}

QList<QVariant> DuzaToolBox::visiblePages() const
{
    QList<QVariant> open;
    for (const DuzaToolBoxPage *page : m_lstPages)
        open.append(page->isOpen());
    return open;
}

void DuzaToolBox::setVisiblePages(const QList<QVariant> &open)
{
    for (int index = 0; index < count() && index < open.size(); ++index) {
        const QSignalBlocker quiet(m_lstPages.at(index));
        m_lstPages.at(index)->setOpen(open.at(index).toBool());
    }
    pageVisibilityChanged();
}

QList<int> DuzaToolBox::visiblePageTypes() const
{
    QList<int> types;
    for (const DuzaToolBoxPage *page : m_lstPages) {
        if (page->isOpen())
            types.append(page->settings().type());
    }
    return types;
}

void DuzaToolBox::setVisiblePageTypes(const QList<int> &types)
{
    for (DuzaToolBoxPage *page : std::as_const(m_lstPages))
        page->setOpen(types.contains(page->settings().type()));
}

void DuzaToolBox::setCurrentIndex(int index)
{
    if (std::exchange(m_iCurrentIndex, index) != index)
        emit currentIndexChanged(index);
}

QString DuzaToolBox::getCurrentItemText() const
{
    const QWidget *content = widget(m_iCurrentIndex);
    return content ? content->windowTitle() : QString();
}

void DuzaToolBox::setCurrentItemText(const QString &text)
{
    if (DuzaToolBoxPage *page = m_lstPages.value(m_iCurrentIndex))
        page->setTitle(text);
    emit currentItemTextChanged(text);
}

QString DuzaToolBox::getCurrentItemName() const
{
    const QWidget *content = widget(m_iCurrentIndex);
    return content ? content->objectName() : QString();
}

void DuzaToolBox::setCurrentItemName(const QString &name)
{
    if (QWidget *content = widget(m_iCurrentIndex))
        content->setObjectName(name);
    emit currentItemNameChanged(name);
}

QList<DuzaToolBoxPage *> DuzaToolBox::pagesOfType(int type) const
{
    QList<DuzaToolBoxPage *> pages = m_lstPages;
    pages.removeIf([type](const DuzaToolBoxPage *page) { return page->settings().type() != type; });
    return pages;
}

/// The spare height goes below the last page unless an open page asks for it.
void DuzaToolBox::pageVisibilityChanged()
{
    const bool needsStretch
        = std::ranges::none_of(std::as_const(m_lstPages), [](const DuzaToolBoxPage *page) {
              return page->isOpen() && page->settings().forbidsStretch();
          });
    const bool hasStretch = m_pLayout->count() > count();
    if (needsStretch && !hasStretch)
        m_pLayout->addStretch();
    if (!needsStretch && hasStretch)
        delete m_pLayout->takeAt(count());

    emit visiblePagesChanged();
}

#include "moc_duzatoolbox.cpp"

#pragma once

#include "widgets/duzatoolboxpagesettings.h"

#include <QList>
#include <QVariant>
#include <QWidget>

class DuzaToolBoxPage;
class QVBoxLayout;

/// Titled pages, one below the other, each of which the user can fold.
class DuzaToolBox : public QWidget
{
    Q_OBJECT
    Q_PROPERTY(
        int currentIndex READ getCurrentIndex WRITE setCurrentIndex NOTIFY currentIndexChanged)
    Q_PROPERTY(QString currentItemText READ getCurrentItemText WRITE setCurrentItemText NOTIFY
                   currentItemTextChanged)
    Q_PROPERTY(QString currentItemName READ getCurrentItemName WRITE setCurrentItemName NOTIFY
                   currentItemNameChanged)

public:
    explicit DuzaToolBox(QWidget *parent = nullptr);

    void addPage(const DuzaToolBoxPageSettings &settings);
    void insertPage(int index, const DuzaToolBoxPageSettings &settings);
    /// Removes every page of the type. Their contents are the caller's again.
    void removePage(int type);

    [[nodiscard]] int count() const { return int(m_lstPages.size()); }
    /// The content of a page; null when there is no such page.
    [[nodiscard]] QWidget *widget(int index) const;
    void setMaximumPageHeight(int index, int height);
    void setItemText(int type, const QString &text);
    /// Shows or hides pages with their headers, be they open or folded.
    void setPageVisible(int type, bool visible);

    // Which pages are open, not folded: a bool for each page, or the types of the open ones.
    [[nodiscard]] int numberOfVisilePages() const;
    [[nodiscard]] QList<QVariant> visiblePages() const;
    void setVisiblePages(const QList<QVariant> &open);
    [[nodiscard]] QList<int> visiblePageTypes() const;
    void setVisiblePageTypes(const QList<int> &types);

    /// The page that the functions below address; nothing on the screen shows it.
    [[nodiscard]] int getCurrentIndex() const { return m_iCurrentIndex; }
    void setCurrentIndex(int index);
    /// The window title of the content.
    [[nodiscard]] QString getCurrentItemText() const;
    void setCurrentItemText(const QString &text);
    /// The object name of the content.
    [[nodiscard]] QString getCurrentItemName() const;
    void setCurrentItemName(const QString &name);

signals:
    /// A page was opened or folded.
    void visiblePagesChanged();
    void currentIndexChanged(int index);
    void currentItemTextChanged(const QString &text);
    void currentItemNameChanged(const QString &name);

private:
    [[nodiscard]] QList<DuzaToolBoxPage *> pagesOfType(int type) const;
    void pageVisibilityChanged();

    QVBoxLayout *m_pLayout;
    QList<DuzaToolBoxPage *> m_lstPages;
    int m_iCurrentIndex = 0;
};

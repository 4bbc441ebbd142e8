#pragma once

#include <QString>

class QWidget;

/// Describes a page that is to be added to a DuzaToolBox.
class DuzaToolBoxPageSettings
{
public:
    /// The content; the tool box becomes its owner.
    [[nodiscard]] QWidget *widget() const { return m_pWidget; }
    void setWidget(QWidget *widget) { m_pWidget = widget; }
    /// Pages without one are numbered.
    [[nodiscard]] QString title() const { return m_strTitle; }
    void setTitle(const QString &title) { m_strTitle = title; }
    /// Has no effect on the order of the pages.
    [[nodiscard]] int priorirty() const { return m_iPriority; }
    void setPriorirty(int priority) { m_iPriority = priority; }
    /// Whether the page takes the spare height while it is open.
    [[nodiscard]] bool forbidsStretch() const { return m_bForbidsStretch; }
    void setForbidsStretch(bool forbids) { m_bForbidsStretch = forbids; }
    /// The caller's key for the page; several pages may share one.
    [[nodiscard]] int type() const { return m_iType; }
    void setType(int type) { m_iType = type; }

private:
    QWidget *m_pWidget = nullptr;
    QString m_strTitle;
    int m_iPriority = 0;
    bool m_bForbidsStretch = false;
    int m_iType = 0;
};

/*
 * Pages through a list of ExtensionObjects, with one form for each of three kinds, and edits its
 * own copy of the list. goTo() moves to a position and showElement() fills the form, then notes in
 * m_shown what the form gives back. Before Previous, Next or OK takes effect, checkDialog() reads
 * the form through pageValue() and stores the value if it is new or differs from m_shown. The
 * position runs from 0 to the size of the list; at the size itself, the form is for a new object,
 * which is appended.
 */
#include "dialogextensionobject.h"

#include "core/samevalue.h"
#include "core/uaeuinformation.h"
#include "core/uarange.h"
#include "widgets/fields/dialogwidgeteuinformation.h"
#include "widgets/fields/dialogwidgetrange.h"
#include "widgets/line.h"
#include "widgets/values/dialogwidgetargument.h"
#include "widgets/wrongtexts.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>

using namespace Qt::StringLiterals;

DialogExtensionObject::DialogExtensionObject(const QList<UaExtensionObject> &objects,
                                             quint16 maxNamespaceIndex, QWidget *parent,
                                             Qt::WindowFlags flags)
    : QDialog(parent, flags)
    , m_lstObjects(objects)
    , m_pPrevious(createButton(tr("Previous"), &DialogExtensionObject::sltLast))
    , m_pKind(new QComboBox(this))
    , m_pArgument(new DialogWidgetArgument(this))
    , m_pRange(new DialogWidgetRange(this))
    , m_pUnit(new DialogWidgetEUInformation(this))
    , m_pPosition(new QLabel(this))
{
    setWindowTitle(u"ExtensionObjects"_s);
    m_pPosition->setObjectName(u"position"_s);

    auto *paging = new QHBoxLayout;
    paging->addWidget(m_pPrevious);
    paging->addLayout(createPages(), 1);
    paging->addWidget(createButton(tr("Next"), &DialogExtensionObject::sltNext));
    auto *layout = new QVBoxLayout(this);
    layout->addLayout(paging);
    layout->addLayout(createButtonRow());

    connect(m_pKind, &QComboBox::currentIndexChanged, this,
            &DialogExtensionObject::sltIndexChanged);
    m_pArgument->setMaxNamespaceIndex(maxNamespaceIndex);
    // The first item became current while the box was filled, before the signal was connected, so
    // the pages are set by hand here.
    sltIndexChanged(0);
    // Starts at the last object: position 2 for three of them, and 0, the place of a new one, for
    // an empty list.
    goTo(qMax(m_lstObjects.size() - 1, 0));
    m_pPrevious->setEnabled(!m_lstObjects.isEmpty());
    m_pArgument->setFocus();
}

QLayout *DialogExtensionObject::createPages()
{
    m_pKind->addItem(tr("Argument"), int(UaExtensionObject::Argument));
    m_pKind->addItem(tr("Range"), int(UaExtensionObject::Range));
    m_pKind->addItem(tr("EUInformation"), int(UaExtensionObject::EUInformation));
    m_pKind->setEnabled(false);
    m_pKind->setMinimumContentsLength(50); // the pages below it get room for a description

    auto *column = new QVBoxLayout;
    column->addWidget(m_pKind);
    column->addWidget(m_pArgument);
    column->addWidget(m_pRange);
    column->addWidget(m_pUnit);
    column->addStretch();
    column->addWidget(new Line);
    column->addWidget(m_pPosition);
    return column;
}

QLayout *DialogExtensionObject::createButtonRow()
{
    auto *row = new QHBoxLayout;
    row->addStretch();
    row->addWidget(createButton(tr("Cancel"), &DialogExtensionObject::reject));
    QPushButton *ok = createButton(tr("OK"), &DialogExtensionObject::sltOk);
    ok->setDefault(true);
    row->addWidget(ok);
    return row;
}

QPushButton *DialogExtensionObject::createButton(const QString &text,
                                                 void (DialogExtensionObject::*slot)())
{
    // The constructor calls this from its initialiser list, so it must not use members that are
    // set later.
    auto *button = new QPushButton(text, this);
    connect(button, &QPushButton::clicked, this, slot);
    return button;
}

void DialogExtensionObject::goTo(qsizetype position)
{
    m_iPosition = position;
    if (position < m_lstObjects.size())
        showElement(m_lstObjects.at(position));
    m_pPrevious->setEnabled(position > 0);
    // With three objects, position 1 reads "Number 2/3" and position 3, a new one, "Number 4/4".
    m_pPosition->setText(
        u"Number %1/%2"_s.arg(position + 1).arg(qMax(position + 1, m_lstObjects.size())));
}

void DialogExtensionObject::showElement(const UaExtensionObject &object)
{
    // For a kind without a page findData() gives -1, which leaves the box without a choice and
    // hides all three pages.
    m_pKind->setCurrentIndex(m_pKind->findData(int(object.type())));
    if (object.type() == UaExtensionObject::Argument)
        m_pArgument->setArgument(object.argument());
    else if (object.type() == UaExtensionObject::Range)
        m_pRange->setRange(object.range());
    else if (object.type() == UaExtensionObject::EUInformation)
        m_pUnit->setEUInformation(object.EUInforamtion());
    // Read back from the form, not taken from the object, so that what the fields alter by showing
    // it doesn't count as an edit.
    m_shown = pageValue();
}

UaExtensionObject::ContentType DialogExtensionObject::shownKind() const
{
    return UaExtensionObject::ContentType(m_pKind->currentData().toInt());
}

/// Null when no page is shown, or one that is not valid.
UaValue DialogExtensionObject::pageValue() const
{
    UaValue value;
    if (shownKind() == UaExtensionObject::Argument && m_pArgument->isValid()) {
        UaArgument argument = m_pArgument->argument();
        if (m_iPosition == m_lstObjects.size()) // the page still has that of the one before
            argument.setDocumentation(nullptr);
        value.toExtensionObject(UaExtensionObject(argument));
    } else if (shownKind() == UaExtensionObject::Range && m_pRange->isValid()) {
        value.toRange(m_pRange->range());
    } else if (shownKind() == UaExtensionObject::EUInformation) {
        value.toEUInformation(m_pUnit->eUInformation());
    }
    return value;
}

bool DialogExtensionObject::checkDialog()
{
    const UaValue entered = pageValue();
    // An argument that isn't valid holds up Next; for the other kinds nothing is stored and the
    // way is free.
    if (entered.isNull())
        return shownKind() != UaExtensionObject::Argument;
    if (m_iPosition == m_lstObjects.size())
        m_lstObjects.append(entered.extensionObject());
    else if (!isSameValue(entered, m_shown))
        m_lstObjects[m_iPosition] = entered.extensionObject();
    return true;
}

void DialogExtensionObject::sltIndexChanged(int index)
{
    // The order must match that of the items in createPages(), as the index of the box picks the
    // page.
    const QList<QWidget *> pages{ m_pArgument, m_pRange, m_pUnit };
    for (int page = 0; page < pages.size(); ++page)
        pages.at(page)->setVisible(page == index);
}

void DialogExtensionObject::sltLast()
{
    if (m_iPosition == 0 || !WrongTexts::check(this))
        return;
    // The result is left aside: an argument that isn't valid is not stored, but doesn't keep the
    // user from going back.
    checkDialog();
    goTo(m_iPosition - 1);
}

void DialogExtensionObject::sltNext()
{
    // An append has already made the list longer here: with two objects, position 2 goes on to 3
    // after one, and stays at 2 without.
    if (WrongTexts::check(this) && checkDialog())
        goTo(qMin(m_iPosition + 1, m_lstObjects.size()));
}

void DialogExtensionObject::sltOk()
{
    if (!WrongTexts::check(this))
        return;
    checkDialog();
    accept();
}

#include "moc_dialogextensionobject.cpp"

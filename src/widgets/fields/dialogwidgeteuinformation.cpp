#include "dialogwidgeteuinformation.h"

#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/unitstable.h"
#include "widgets/fieldstyle.h"

#include <QCompleter>
#include <QFormLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;

static constexpr auto noUnitId = "-1"_L1;

DialogWidgetEUInformation::DialogWidgetEUInformation(QWidget *parent)
    : QWidget(parent)
    , m_pNamespaceUri(new QLineEdit(UnitsTable::namespaceUri))
    , m_pUnitId(new QLineEdit(noUnitId))
    , m_pDisplayName(new DialogWidgetLocalizedText)
    , m_pDescription(new DialogWidgetLocalizedText)
{
    createForm();
    updatePlaceholder();
    auto *completer = new QCompleter(UnitsTable::instance().symbols(), this);
    completer->setCaseSensitivity(Qt::CaseInsensitive);
    completer->setModelSorting(QCompleter::CaseInsensitivelySortedModel);
    m_pDisplayName->setCompleter(completer);

    using Self = DialogWidgetEUInformation;
    using Text = DialogWidgetLocalizedText;
    connect(m_pNamespaceUri, &QLineEdit::textEdited, this, &Self::sltEdited);
    connect(m_pUnitId, &QLineEdit::textEdited, this, &Self::sltUnitIdChanged);
    // A pick from the completer changes the text without counting as an edit.
    connect(m_pDisplayName, &Text::textChanged, this, &Self::sltDisplayNameChanged);
    connect(m_pDisplayName, &Text::localeEdited, this, &Self::sltEdited);
    connect(m_pDescription, &Text::textEdited, this, &Self::sltEdited);
}

DialogWidgetEUInformation::DialogWidgetEUInformation(const UaEUInformation &information,
                                                     QWidget *parent)
    : DialogWidgetEUInformation(parent)
{
    setEUInformation(information);
}

UaEUInformation DialogWidgetEUInformation::eUInformation() const
{
    return { m_pNamespaceUri->text(), m_pUnitId->text().toInt(), m_pDisplayName->localizedText(),
             m_pDescription->localizedText() };
}

void DialogWidgetEUInformation::setEUInformation(const UaEUInformation &information)
{
    const QSignalBlocker noLookup(m_pDisplayName);
    FieldStyle::showText(m_pNamespaceUri, information.namespaceUri());
    m_pUnitId->setText(QString::number(information.unitId()));
    m_pDisplayName->setLocalizedText(information.displayName());
    m_pDescription->setLocalizedText(information.description());
    updatePlaceholder();
}

void DialogWidgetEUInformation::sltEdited()
{
    updatePlaceholder();
    emit edited();
}

void DialogWidgetEUInformation::sltDisplayNameChanged()
{
    const UnitsTable::Unit *unit = UnitsTable::instance().withSymbol(m_pDisplayName->text());
    if (unit && looksUpUnits()) {
        m_pNamespaceUri->setText(UnitsTable::namespaceUri);
        m_pUnitId->setText(QString::number(unit->id));
        m_pDescription->setText(unit->name);
    } else if (m_pNamespaceUri->text() == UnitsTable::namespaceUri) {
        m_pUnitId->setText({});
        m_pDescription->setLocalizedText({});
    }
    sltEdited();
}

void DialogWidgetEUInformation::sltUnitIdChanged()
{
    QSignalBlocker noLookup(m_pDisplayName);
    const UnitsTable::Unit *unit = UnitsTable::instance().withId(m_pUnitId->text().toInt());
    if (unit && looksUpUnits()) {
        m_pNamespaceUri->setText(UnitsTable::namespaceUri);
        m_pDisplayName->setText(unit->symbol);
        m_pDescription->setText(unit->name);
    } else if (m_pNamespaceUri->text() == UnitsTable::namespaceUri) {
        m_pDisplayName->setLocalizedText({});
        m_pDescription->setLocalizedText({});
    }
    noLookup.unblock();
    sltEdited();
}

void DialogWidgetEUInformation::createForm()
{
    QFormLayout *form = FieldStyle::layOutForm(this);
    const auto addRow = [form](const QString &name, QWidget *field, const QString &toolTip) {
        field->setObjectName(name);
        field->setToolTip(toolTip);
        form->addRow(name, field);
    };
    addRow(u"NamespaceUri"_s, m_pNamespaceUri,
           tr("Identifies the organization (company, standards organization) that defines the "
              "EUInformation."));
    addRow(u"UnitId"_s, m_pUnitId,
           tr("Identifier for programmatic evaluation. -1 is used if a unitId is not available."));
    addRow(u"DisplayName"_s, m_pDisplayName,
           tr("The displayName of the engineering unit is typically the abbreviation of the "
              "engineering unit, for example \"h\" for hour or \"m/s\" for meter per second.\n"
              "If a defined DisplayName is entered and the NamespaceUri has not been modified "
              "manually, the other fields get completed automatically."));
    addRow(u"Description"_s, m_pDescription,
           tr("Contains the full name of the engineering unit such as \"hour\" or \"meter per "
              "second\"."));
    setFocusProxy(m_pDisplayName);

    const QString automatic = tr("Will be set automatically when DisplayName is entered");
    m_pNamespaceUri->setPlaceholderText(automatic);
    m_pUnitId->setPlaceholderText(automatic);
    m_pDescription->setPlaceholderText(automatic);
}

bool DialogWidgetEUInformation::isBlank() const
{
    return looksUpUnits() && (m_pUnitId->text().isEmpty() || m_pUnitId->text() == noUnitId)
        && m_pDisplayName->text().isEmpty() && m_pDescription->text().isEmpty();
}

void DialogWidgetEUInformation::updatePlaceholder()
{
    m_pDisplayName->setPlaceholderText(
        isBlank() ? tr("Enter short description (e.g. °C) to select OPC UA defined units")
                  : QString());
}

bool DialogWidgetEUInformation::looksUpUnits() const
{
    return m_pNamespaceUri->text().isEmpty() || m_pNamespaceUri->text() == UnitsTable::namespaceUri;
}

#include "moc_dialogwidgeteuinformation.cpp"

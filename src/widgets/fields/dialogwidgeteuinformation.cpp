/*
 * Edits an engineering unit in four fields and completes them from the table of units. m_loaded
 * keeps what was last set, m_entered what the user gave, and completed() decides from both what
 * the fields are to show. An edit first updates m_entered, then looks up the unit by its symbol or
 * number if the namespace allows it, and ends in sltEdited(), which renews the placeholders and
 * emits edited(). What a lookup writes into the fields does not go into m_entered, so it can be
 * taken back when the next edit matches no unit.
 */
#include "dialogwidgeteuinformation.h"

#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fieldstyle.h"

#include <QAbstractItemView>
#include <QCompleter>
#include <QFormLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;

static constexpr auto noUnitId = "-1"_L1;

/// Of a unit of the list only the name counts as entered: the rest goes with another one.
static UaEUInformation enteredPart(const UaEUInformation &information)
{
    // A namespace of its own means that there is nothing the table could have filled in, so all of
    // it counts as entered.
    if (information.namespaceUri() != UnitsTable::namespaceUri)
        return information;
    UaEUInformation entered;
    entered.setDisplayName(information.displayName());
    return entered;
}

/// Its name is entered by hand. Null for other numbers.
static const UnitsTable::Unit *unitWithoutSymbol(int unitId)
{
    const UnitsTable::Unit *unit = UnitsTable::instance().withId(unitId);
    return unit && unit->symbol.isEmpty() ? unit : nullptr;
}

DialogWidgetEUInformation::DialogWidgetEUInformation(QWidget *parent)
    : QWidget(parent)
    , m_pNamespaceUri(new QLineEdit(UnitsTable::namespaceUri))
    , m_pUnitId(new QLineEdit(noUnitId))
    , m_pDisplayName(new DialogWidgetLocalizedText)
    , m_pDescription(new DialogWidgetLocalizedText)
{
    createForm();
    updatePlaceholder();
    // The sorting that is declared below lets the completer search by halves. It needs symbols()
    // in an order that ignores case, or matches would be missed.
    auto *completer = new QCompleter(UnitsTable::instance().symbols(), this);
    completer->setCaseSensitivity(Qt::CaseInsensitive);
    completer->setModelSorting(QCompleter::CaseInsensitivelySortedModel);
    m_pDisplayName->setCompleter(completer);
    // The open list gets the keys: without this a dead "^" before a 2 would be lost.
    completer->popup()->setAttribute(Qt::WA_InputMethodEnabled);

    using Self = DialogWidgetEUInformation;
    using Text = DialogWidgetLocalizedText;
    connect(m_pNamespaceUri, &QLineEdit::textEdited, this, &Self::sltNamespaceUriEdited);
    connect(m_pUnitId, &QLineEdit::textEdited, this, &Self::sltUnitIdChanged);
    // A pick from the completer changes the text without counting as an edit.
    connect(m_pDisplayName, &Text::textChanged, this, &Self::sltDisplayNameChanged);
    // textChanged() does not tell of the locale. A new one needs no lookup, but the receivers of
    // edited() must still hear of it.
    connect(m_pDisplayName, &Text::localeEdited, this, &Self::sltEdited);
    connect(m_pDescription, &Text::textEdited, this, &Self::sltDescriptionEdited);
}

DialogWidgetEUInformation::DialogWidgetEUInformation(const UaEUInformation &information,
                                                     QWidget *parent)
    : DialogWidgetEUInformation(parent)
{
    setEUInformation(information);
}

UaEUInformation DialogWidgetEUInformation::eUInformation() const
{
    bool isNumber = false;
    // Fails for an empty text and for a number beyond the range of int, too. The UnitId is then
    // that of a new UaEUInformation.
    const int unitId = m_pUnitId->text().toInt(&isNumber);
    return { m_pNamespaceUri->text(), isNumber ? unitId : UaEUInformation().unitId(),
             m_pDisplayName->localizedText(), m_pDescription->localizedText() };
}

void DialogWidgetEUInformation::setEUInformation(const UaEUInformation &information)
{
    // Otherwise the new name would be looked up while m_loaded and m_entered still belong to the
    // previous unit, and the result could replace the number that was just shown.
    const QSignalBlocker noLookup(m_pDisplayName);
    FieldStyle::showText(m_pNamespaceUri, information.namespaceUri());
    m_pUnitId->setText(QString::number(information.unitId()));
    m_pDisplayName->setLocalizedText(information.displayName());
    m_pDescription->setLocalizedText(information.description());
    m_loaded = information;
    m_entered = enteredPart(information);
    // No slot runs for a load, so this is done here, once all four fields have their new texts.
    updatePlaceholder();
}

void DialogWidgetEUInformation::sltEdited()
{
    updatePlaceholder();
    emit edited();
}

void DialogWidgetEUInformation::sltNamespaceUriEdited()
{
    m_entered.setNamespaceUri(m_pNamespaceUri->text());
    sltEdited();
}

void DialogWidgetEUInformation::sltDisplayNameChanged()
{
    m_entered.setDisplayName(m_pDisplayName->localizedText());
    if (looksUpUnits()) {
        // A name that is no symbol may still belong to the number that the user entered, if that
        // unit has no symbol. Only the number and the rest are taken from the result, never its
        // display name, so that the text being typed stays.
        const UnitsTable::Unit *unit = UnitsTable::instance().withSymbol(m_pDisplayName->text());
        const UaEUInformation information
            = completed(unit ? unit : unitWithoutSymbol(m_entered.unitId()));
        // Does not start sltUnitIdChanged(), which listens to textEdited() and so to the user
        // alone.
        m_pUnitId->setText(QString::number(information.unitId()));
        showRest(information);
    }
    sltEdited();
}

void DialogWidgetEUInformation::sltUnitIdChanged()
{
    const int unitId = eUInformation().unitId();
    // Entering the loaded number again takes that edit back. For a unit of the list, enteredPart()
    // leaves the number out, so storing the number itself would keep m_entered different from it,
    // and completed() could not return m_loaded.
    m_entered.setUnitId(unitId == m_loaded.unitId() ? enteredPart(m_loaded).unitId() : unitId);
    if (looksUpUnits()) {
        const UaEUInformation information = completed(UnitsTable::instance().withId(unitId));
        // The new name would otherwise run sltDisplayNameChanged(), which would take it for an
        // entry of the user and write into the UnitId while that is being typed.
        const QSignalBlocker noLookup(m_pDisplayName);
        m_pDisplayName->setText(information.displayName().text());
        showRest(information);
    }
    sltEdited();
}

void DialogWidgetEUInformation::sltDescriptionEdited()
{
    m_entered.setDescription(m_pDescription->localizedText());
    sltEdited();
}

UaEUInformation DialogWidgetEUInformation::completed(const UnitsTable::Unit *unit) const
{
    // After a unit of the list is loaded, a letter added to its name and deleted again leads here:
    // m_entered is once more just that name, and all loaded fields return, even where they differ
    // from the table.
    if (m_entered == enteredPart(m_loaded))
        return m_loaded;
    if (!unit) {
        UaEUInformation entered = m_entered;
        // The entered name is not the one of this number, so the two must not stay together. A
        // number that the table lacks is kept.
        if (UnitsTable::instance().withId(entered.unitId())) // that has another name
            entered.setUnitId(UaEUInformation().unitId());
        return entered;
    }
    return { UnitsTable::namespaceUri, unit->id, { unit->symbol, {} }, { unit->name, {} } };
}

void DialogWidgetEUInformation::showRest(const UaEUInformation &information)
{
    m_pNamespaceUri->setText(information.namespaceUri());
    // Only the text is replaced. The locale of the description stays as its field has it.
    m_pDescription->setText(information.description().text());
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
}

bool DialogWidgetEUInformation::isBlank() const
{
    // A new form is blank although it shows the standard namespace and -1. With another namespace
    // it is not, even if all the other fields are empty.
    return looksUpUnits() && (m_pUnitId->text().isEmpty() || m_pUnitId->text() == noUnitId)
        && m_pDisplayName->text().isEmpty() && m_pDescription->text().isEmpty();
}

void DialogWidgetEUInformation::updatePlaceholder()
{
    m_pDisplayName->setPlaceholderText(
        isBlank() ? tr("Enter short description (e.g. °C) to select OPC UA defined units")
                  : QString());

    // A placeholder only shows in an empty field. On a new form that leaves the description, since
    // the namespace and -1 are already filled in.
    const QString automatic = looksUpUnits() && m_pDisplayName->text().isEmpty()
        ? tr("Will be set automatically when DisplayName is entered")
        : QString();
    m_pNamespaceUri->setPlaceholderText(automatic);
    m_pUnitId->setPlaceholderText(automatic);
    m_pDescription->setPlaceholderText(automatic);
}

bool DialogWidgetEUInformation::looksUpUnits() const
{
    // An empty namespace counts as the standard one, so clearing the field does not turn the
    // lookup off. With any other, an edit leaves the other fields alone.
    return m_pNamespaceUri->text().isEmpty() || m_pNamespaceUri->text() == UnitsTable::namespaceUri;
}

#include "moc_dialogwidgeteuinformation.cpp"

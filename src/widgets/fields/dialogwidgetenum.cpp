/*
 * Offers the values of an enumeration data type in a combo box, each entry with its name as text
 * and its number as item data. The constructor fills the box once from the node of the data type.
 * After that, value() and setValue() work with the item data and not with the row. If the data
 * type has no node, the box is empty.
 */
#include "dialogwidgetenum.h"

#include "core/daenumeration.h"
#include "core/uaenumvaluetype.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/zuvidenode.h"
#include "widgets/fieldstyle.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

/// The first property that names the values gives the entries. Files may have the definition alone.
static void addEntries(QComboBox *box, const ZuVideNode *dataType)
{
    for (const ZuVideNode *property : forwardTargets(dataType, BaseNodeId::HasProperty)) {
        const UaValue entries = property->value();
        if (property->browseName() == UaQualifiedName(u"EnumStrings"_s, 0)) {
            // These texts have no numbers, so the position is the value: count() is read before
            // the entry is added and gives 0, 1, 2 and so on.
            for (const UaLocalizedText &text : entries.listOfLocalizedTexts())
                box->addItem(text.text(), box->count());
            break;
        }
        if (property->browseName() == UaQualifiedName(u"EnumValues"_s, 0)) {
            for (const UaEnumValueType &entry : entries.listOfEnumValues())
                box->addItem(entry.displayName().text(), int(entry.value()));
            break;
        }
    }
    const auto *definition = dynamic_cast<const DaEnumeration *>(
        ComplexDataUtils::encodingFromDataTypeId(dataType->nodeId()));
    // Also reached when a property was found but held no entries.
    if (!definition || box->count() > 0)
        return;
    for (int i = 0; i < definition->numChildren(); ++i)
        box->addItem(definition->child(i)->name(), definition->child(i)->value());
}

DialogWidgetEnum::DialogWidgetEnum(const UaNodeId &dataTypeId, QWidget *parent)
    : QWidget(parent)
    , m_pBox(new QComboBox)
{
    if (const ZuVideNode *dataType = ZuVideNode::findNode(dataTypeId))
        addEntries(m_pBox, dataType);
    FieldStyle::layOutRow(this, { m_pBox });
    setFocusProxy(m_pBox);
    connect(m_pBox, &QComboBox::currentIndexChanged, this, &DialogWidgetEnum::enumChanged);
}

int DialogWidgetEnum::value() const
{
    // Without a row, currentData() would turn into 0, which can be a real value.
    return m_pBox->currentIndex() < 0 ? -1 : m_pBox->currentData().toInt();
}

void DialogWidgetEnum::setValue(int value)
{
    m_pBox->setCurrentIndex(m_pBox->findData(value));
}

void DialogWidgetEnum::clear()
{
    m_pBox->setCurrentIndex(-1);
}

#include "moc_dialogwidgetenum.cpp"

#include "dialogpublishmodel.h"

#include "widgets/buttonrow.h"
#include "widgets/fields/dialogwidgetdatetime.h"
#include "widgets/fieldstyle.h"
#include "widgets/filelocationfields.h"
#include "widgets/labelledfield.h"

#include <QCheckBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

#include <limits>

using namespace Qt::StringLiterals;

static void addField(QBoxLayout *layout, const QString &text, QWidget *field, const QString &tip)
{
    addLabelledField(layout, text, field)->setToolTip(tip);
    field->setToolTip(tip);
}

DialogPublishModel::DialogPublishModel(const ModelPublishSettings &settings, QWidget *parent)
    : QDialog(parent)
    , m_pBrowseName(new QLineEdit)
    , m_pVersion(new QLineEdit)
    , m_pDate(new DialogWidgetDateTime)
    , m_pUseCurrent(new QCheckBox(tr("Use Current Time")))
    , m_pRanges(new QLineEdit)
    , m_pPattern(new QLineEdit)
{
    setWindowTitle(tr("Publish Model"));
    m_pBrowseName->setMinimumWidth(FileLocationFields::usefulWidth);
    m_pBrowseName->setObjectName(u"browseName"_s);
    m_pVersion->setObjectName(u"version"_s);
    m_pRanges->setObjectName(u"ranges"_s);

    auto *layout = new QVBoxLayout(this);
    addField(layout, tr("Browse Name"), m_pBrowseName,
             tr("The name of the node in the addressspace."));
    addField(layout, tr("Version"), m_pVersion,
             tr("Provides version information for the namespace.\nThe value is set to the property "
                "NamespaceVersion in the addressspace.\nIt is intended for display purposes and "
                "shall not be used to programmatically identify the latest version."));
    addField(layout, tr("Publication Date"), createDateRow(),
             tr("Provides the publication date of the namespace version.\nThe value is set to the "
                "property NamespacePublicationDate in the addressspace.\nThis Property value can "
                "be used by Clients to determine the latest version if different versions are "
                "provided by different Servers."));
    addField(layout, tr("Static NodeId Types"), createTypeBoxes(),
             tr("Provides a list of IdTypes used for static Nodes.\nAll Nodes in the AddressSpace "
                "of the namespace using one of the IdTypes in the array shall be static Nodes."));
    addField(layout, tr("Static Numeric NodeId Range"), m_pRanges,
             tr("Provides a list of NumericRanges used for numeric NodeIds of static Nodes.\nIf "
                "the Numeric NodeIds check box is checked, then this entry is ignored.\nExamples: "
                "1:1000 or 1:1000;2001:3000"));
    addField(layout, tr("Static String NodeId Pattern"), m_pPattern,
             tr("Provides a regular expression as defined for the Like Operator defined to filter "
                "for string NodeIds of static Nodes.\nIf the String NodeIds check box is checked, "
                "then this entry is ignored."));
    layout->addStretch();
    m_pOk = addButtonRow(this, layout);
    setSettings(settings);
    sltCheck();
    for (const QLineEdit *field : { m_pBrowseName, m_pRanges })
        connect(field, &QLineEdit::textChanged, this, &DialogPublishModel::sltCheck);
}

QWidget *DialogPublishModel::createDateRow()
{
    m_pDate->setObjectName(u"date"_s);
    m_pDate->setDisplayFormat(u"yyyy-MM-dd HH:mm:ss 'UTC'"_s);
    connect(m_pUseCurrent, &QCheckBox::toggled, m_pDate, &QWidget::setDisabled);
    auto *row = new QWidget;
    auto *layout = new QHBoxLayout(row);
    layout->setContentsMargins({});
    layout->addWidget(m_pDate, 1);
    layout->addWidget(m_pUseCurrent);
    return row;
}

QWidget *DialogPublishModel::createTypeBoxes()
{
    auto *boxes = new QWidget;
    auto *layout = new QVBoxLayout(boxes);
    layout->setContentsMargins({});
    for (const QString &text : { tr("Numeric"), tr("String"), tr("Guid"), tr("Opaque") }) {
        auto *box = new QCheckBox(text);
        layout->addWidget(box);
        m_mapTypes.insert(UaNodeId::IdentifierType(m_mapTypes.size()), box);
    }
    return boxes;
}

void DialogPublishModel::setSettings(const ModelPublishSettings &settings)
{
    m_pBrowseName->setText(settings.browseName());
    m_pVersion->setText(settings.version());
    m_pDate->setDateTime(settings.date().isValid() ? settings.date().toUTC()
                                                   : QDateTime::currentDateTimeUtc());
    m_pUseCurrent->setChecked(true);
    for (const auto &[type, box] : m_mapTypes.asKeyValueRange())
        box->setChecked(settings.staticNodeIdTypes().contains(type));
    QStringList ranges;
    for (const UaNumericRange &range : settings.numericNodeIdRange())
        ranges.append(range.toString());
    m_pRanges->setText(ranges.join(u';'));
    m_pPattern->setText(settings.stringNodeIdPattern());
}

void DialogPublishModel::sltCheck()
{
    const bool areRangesValid = enteredRanges().has_value();
    FieldStyle::showValidity(m_pRanges, areRangesValid);
    m_pOk->setEnabled(areRangesValid && !m_pBrowseName->text().trimmed().isEmpty());
}

std::optional<QList<UaNumericRange>> DialogPublishModel::enteredRanges() const
{
    QList<UaNumericRange> ranges;
    for (const QString &text : m_pRanges->text().split(u';')) {
        if (text.trimmed().isEmpty())
            continue;
        const UaNumericRange range = UaNumericRange::fromString(text);
        if (range.isNull() || range.lowerBound() < 0
            || range.upperBound() > std::numeric_limits<quint32>::max())
            return std::nullopt;
        ranges.append(range);
    }
    return ranges;
}

ModelPublishSettings DialogPublishModel::settings() const
{
    QList<UaNodeId::IdentifierType> types = m_mapTypes.keys();
    types.removeIf([this](auto type) { return !m_mapTypes.value(type)->isChecked(); });

    const QDateTime date
        = m_pUseCurrent->isChecked() ? QDateTime::currentDateTimeUtc() : m_pDate->dateTime();
    ModelPublishSettings settings;
    settings.setBrowseName(FieldStyle::enteredName(m_pBrowseName));
    settings.setVersion(m_pVersion->text());
    settings.setDate(date.addMSecs(-date.time().msec())); // others read no fraction of a second
    settings.setStaticNodeIdTypes(types);
    settings.setNumericNodeIdRange(enteredRanges().value_or(QList<UaNumericRange>()));
    settings.setStringNodeIdPattern(m_pPattern->text());
    return settings;
}

#include "moc_dialogpublishmodel.cpp"

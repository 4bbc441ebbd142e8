/*
 * Builds one row of widgets for a model file and keeps them consistent. The name and URI fields
 * double as storage: displayName(), namespaceUri() and isBaseModel() read their text back.
 * readModel() fills them from a path, and each new URI or change of the check box runs
 * showRequired(), which tells the variable editors whether they must be filled. Clicks and edits
 * by the user go out as signals.
 */
#include "wizardwidgetmodel.h"

#include "core/namespaceglobals.h"
#include "core/usermessage.h"
#include "modelfiles/abstractimporter.h"
#include "widgets/fieldstyle.h"
#include "widgets/variableeditors.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;

namespace {

/// These large files need not be parsed to know their namespace.
bool isBaseNodeSet(const QString &name)
{
    return name == "Opc.Ua.NodeSet.xml"_L1 || name == "Opc.Ua.NodeSet2.xml"_L1
        || name == "Opc.Ua.NodeSet.AnsiC.xml"_L1;
}

/// Its text is what tells the models apart, so it is not greyed with the field.
QLineEdit *createDisplay(QWidget *row)
{
    auto *field = new QLineEdit(row);
    field->setReadOnly(true);
    field->setFocusPolicy(Qt::ClickFocus);
    field->setContextMenuPolicy(Qt::NoContextMenu);
    QPalette palette = field->palette();
    // The constructor and setStandard() disable such fields, and a disabled field paints with the
    // Disabled colour group, so that group gets the brush of the Active one.
    palette.setBrush(QPalette::Disabled, QPalette::Text,
                     palette.brush(QPalette::Active, QPalette::Text));
    field->setPalette(palette);
    return field;
}

} // namespace

WizardWidgetModel::WizardWidgetModel(const QList<TemplateSetVariable> &variables, QWidget *parent)
    : QWidget(parent)
    , m_pChosen(new QCheckBox(this))
    , m_pName(createDisplay(this))
    , m_pUri(createDisplay(this))
    , m_pVariables(new VariableEditors(variables, this))
{
    m_pChosen->setObjectName(u"chosen"_s);
    m_pName->setEnabled(false);
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    constexpr int spacing = 2;
    layout->setSpacing(spacing);
    for (QWidget *field : fields())
        layout->addWidget(field);
    showRequired();
    // toggled comes with each change of the state, also from setChosen(), but setChecked() does
    // not emit clicked. So the required state follows both ways, while sltChanged() runs for
    // clicks alone.
    connect(m_pChosen, &QCheckBox::toggled, this, &WizardWidgetModel::showRequired);
    connect(m_pChosen, &QCheckBox::clicked, this, &WizardWidgetModel::sltChanged);
    connect(m_pVariables, &VariableEditors::edited, this, &WizardWidgetModel::sigChanged);
}

WizardWidgetModel::Reading WizardWidgetModel::readModel(const QString &path)
{
    m_strFilename = path;
    m_pName->setText(path.section(u'/', -1));
    m_pChosen->setAccessibleName(displayName());
    // Cleared before any return, so no URIs of an earlier file remain; for the base node set the
    // list stays empty.
    m_lstNeededUris.clear();
    if (isBaseNodeSet(displayName())) {
        showNamespaceUri(NamespaceGlobals::OPC_UA);
        return Reading::Done;
    }
    const std::unique_ptr<AbstractImporter> reader = AbstractImporter::createReader(path);
    if (!reader)
        return Reading::NoReader;
    QStringList ownUris;
    reader->readNamespaceUris(path, ownUris, m_lstNeededUris);
    // No namespace at all is refused just like two or more, because the row shows a single URI.
    if (ownUris.size() != 1)
        return Reading::NotOneNamespace;
    showNamespaceUri(ownUris.constFirst());
    return Reading::Done;
}

bool WizardWidgetModel::setModel(const QString &path)
{
    const Reading reading = readModel(path);
    // A file that was read can still give false, without a message, when its one namespace URI is
    // empty.
    if (reading == Reading::Done)
        return !namespaceUri().isEmpty();
    const QString text = reading == Reading::NoReader
        ? tr("Could not read file %1")
        : tr("File %1 is defining more than one namespace.");
    UserMessage::showWarning(tr("Invalid File"), text.arg(path));
    return false;
}

QString WizardWidgetModel::displayName() const
{
    return m_pName->text();
}

QString WizardWidgetModel::namespaceUri() const
{
    return m_pUri->text();
}

bool WizardWidgetModel::isBaseModel() const
{
    return namespaceUri() == NamespaceGlobals::OPC_UA;
}

bool WizardWidgetModel::isChosen() const
{
    return m_pChosen->isChecked();
}

void WizardWidgetModel::setChosen(bool chosen)
{
    m_pChosen->setChecked(chosen);
}

void WizardWidgetModel::setStandard(const QMap<QString, QString> &variables)
{
    m_bStandard = true;
    m_pUri->setEnabled(false);
    m_pVariables->setStandardValues(variables);
}

QMap<QString, QString> WizardWidgetModel::variables() const
{
    return m_pVariables->values();
}

void WizardWidgetModel::setVariables(const QMap<QString, QString> &variables)
{
    m_pVariables->setValues(variables);
}

bool WizardWidgetModel::isComplete() const
{
    return m_pVariables->isComplete();
}

void WizardWidgetModel::focusMissingValue()
{
    for (const VariableEditors::Editor &editor : m_pVariables->editors()) {
        // Editors that are not a QLineEdit give null here and are passed over. The first empty
        // text from the left gets the focus; without one the focus stays where it is.
        auto *text = qobject_cast<QLineEdit *>(editor.widget);
        if (text && text->text().isEmpty()) {
            text->setFocus();
            return;
        }
    }
}

QList<QWidget *> WizardWidgetModel::fields() const
{
    QList<QWidget *> fields{ m_pChosen, m_pName, m_pUri };
    for (const VariableEditors::Editor &editor : m_pVariables->editors())
        fields.append(editor.widget);
    return fields;
}

void WizardWidgetModel::showNamespaceUri(const QString &uri)
{
    // The text has to be set first, because showRequired() learns from it whether this is the base
    // model. The tool tip takes m_lstNeededUris as it is now, so readModel() fills that list
    // before calling this.
    FieldStyle::showText(m_pUri, uri);
    showRequired();
    const QStringList lines
        = QStringList(tr("Namespace URIs needed for this model:")) + m_lstNeededUris;
    setToolTip(lines.join(u'\n'));
}

/// Nothing is asked for the base model.
void WizardWidgetModel::showRequired()
{
    m_pVariables->setRequired(isChosen() && !isBaseModel());
}

void WizardWidgetModel::sltChanged()
{
    // Ticking sends both signals, this one first; unticking sends only this one.
    emit sigChanged();
    if (isChosen())
        emit sigNowSelcted();
}

#include "moc_wizardwidgetmodel.cpp"

/*
 * Provides the form for the settings of a model: name, file, namespace URI, namespace index and
 * the template variables of the project. Model name and file name propose each other until the
 * user has entered both, which two flags keep track of. Changes to the file, the URI or a variable
 * run checkDialog(), whose result enables OK. Further methods hide fields, add a hint about other
 * models, or ask before a URI or file is used.
 */
#include "abstractdialogmodel.h"

#include "core/knownfiles.h"
#include "core/uanodeid.h"
#include "core/usermessage.h"
#include "project/modelimport.h"
#include "project/modellocking.h"
#include "project/modelnames.h"
#include "project/projectmodel.h"
#include "widgets/buttonrow.h"
#include "widgets/darklabel.h"
#include "widgets/fieldstyle.h"
#include "widgets/filelocationfields.h"
#include "widgets/labelledfield.h"
#include "widgets/line.h"
#include "widgets/variableeditors.h"

#include <QFileDialog>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>
#include <QSpinBox>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

static void addHeading(QBoxLayout *layout, const QString &text, const QString &help)
{
    auto *heading = new DarkLabel(text);
    heading->setWhatsThis(help);
    layout->addWidget(heading);
}

AbstractDialogModel::AbstractDialogModel(ProjectModel *project, QWidget *parent)
    : QDialog(parent)
    , m_pProject(project)
    , m_pModelName(new QLineEdit)
    , m_pFile(new FileLocationFields({ .nameLabel = tr("Filename"),
                                       .nameHelp = tr("Filename of the Model"),
                                       .locationHelp = tr("Location of the model file.") }))
    , m_pUri(new QLineEdit)
    , m_pVariables(nullptr)
    , m_pDescription(new QLabel)
    , m_pLine(new Line)
    , m_pIndex(new QSpinBox)
{
    auto *layout = new QVBoxLayout(this);
    // Both take their place at the top now and stay hidden until setDescription() supplies a text.
    for (QWidget *widget : std::initializer_list<QWidget *>{ m_pDescription, m_pLine }) {
        layout->addWidget(widget);
        widget->hide();
    }
    addModelSettings(layout);
    // Creates m_pVariables, so it has to run before the connections below.
    addTemplateSettings(layout);
    m_pIndex->setObjectName(u"namespaceIndex"_s);
    // Index 0 belongs to the OPC UA standard namespace and is not offered. With a
    // namespaceNumber() of 4 the range is 1 to 4 and 4 is proposed; with 0, qMax() keeps the range
    // valid as 1 to 1.
    m_pIndex->setRange(1, qMax(1, UaNodeId::namespaceNumber()));
    m_pIndex->setValue(m_pIndex->maximum());
    m_pIndexLabel = addLabelledField(layout, tr("NamespaceIndex"), m_pIndex);
    layout->addStretch();
    m_pOk = addButtonRow(this, layout);
    m_pOk->setEnabled(false);

    // textEdited is emitted for typing but not for setText(), so the two name slots can fill each
    // other's field without calling each other in turn.
    connect(m_pModelName, &QLineEdit::textEdited, this, &AbstractDialogModel::sltModelNameChanged);
    connect(m_pFile->nameEdit(), &QLineEdit::textEdited, this,
            &AbstractDialogModel::sltFilenameChanged);
    connect(m_pFile->browseButton(), &QPushButton::clicked, this,
            &AbstractDialogModel::sltDialogButtonClicked);
    connect(m_pFile, &FileLocationFields::changed, this, &AbstractDialogModel::sltModified);
    connect(m_pUri, &QLineEdit::textChanged, this, &AbstractDialogModel::sltModified);
    connect(m_pVariables, &VariableEditors::edited, this, &AbstractDialogModel::sltModified);
}

void AbstractDialogModel::addModelSettings(QBoxLayout *layout)
{
    addHeading(layout, tr("Model specific settings"),
               tr("These settings are used for the model file itself."));
    m_pModelName->setObjectName(u"modelName"_s);
    m_pModelNameLabel
        = addLabelledField(layout, tr("Model Name"), m_pModelName,
                           tr("Name of the Model. This information is used to specify the filename "
                              "and the NamespaceURI in one step."));
    layout->addWidget(m_pFile);
    m_pUri->setObjectName(u"namespaceUri"_s);
    m_pUriLabel = addLabelledField(
        layout, tr("Namespace URI: (e.g. %1)").arg("http://PLCopen.org/OpcUa/IEC61131-3/"_L1),
        m_pUri,
        tr("Uniform Resource Identifier. It identifies the naming authority responsible for "
           "assigning the identifier element of the NodeId. The Namespace URI is stored directly "
           "in the model file."));
}

void AbstractDialogModel::addTemplateSettings(QBoxLayout *layout)
{
    // Created even if the project has no variables, because the constructor connects to it and
    // focusEmptyField() reads its editors. Only the heading is left out then.
    m_pVariables = new VariableEditors(m_pProject->variables(), this);
    if (m_pVariables->editors().isEmpty())
        return;
    addHeading(layout, tr("Template specific settings"),
               tr("These settings are stored in the Quorvane project file."));
    for (const auto &[variable, widget] : m_pVariables->editors()) {
        const QString text = variable.example.isEmpty()
            ? variable.shortDescription()
            : tr("%1 (e.g. %2)").arg(variable.shortDescription(), variable.example);
        addLabelledField(layout, text, widget, variable.description);
    }
}

void AbstractDialogModel::setDescription(const QString &text)
{
    m_pDescription->setText(text);
    m_pDescription->show();
    m_pLine->show();
}

void AbstractDialogModel::accept()
{
    // apply() runs only after a successful check, and the dialog stays open when either of them
    // returns false.
    if (checkDialog() && apply())
        QDialog::accept();
}

void AbstractDialogModel::sltDialogButtonClicked()
{
    const QString start = m_pFile->location().isEmpty() ? QDir::homePath() : m_pFile->location();
    // OK asks before it replaces a file.
    const QString path
        = QFileDialog::getSaveFileName(this, tr("Model FileName"), start, tr("Quorvane File *.ua"),
                                       nullptr, QFileDialog::DontConfirmOverwrite);
    if (path.isEmpty())
        return;
    m_pFile->setPath(path);
    // setPath() is no typing and emits no textEdited, so the slot is called by hand to propose a
    // model name and to mark the file name as edited.
    sltFilenameChanged(m_pFile->name());
}

void AbstractDialogModel::sltModified()
{
    m_pOk->setEnabled(checkDialog());
}

void AbstractDialogModel::keyPressEvent(QKeyEvent *event)
{
    // Return and Enter are kept from QDialog, which would press the default button. They accept a
    // valid form and otherwise lead the user to the next field to fill in.
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        QDialog::keyPressEvent(event);
    else if (checkDialog())
        accept();
    else
        focusEmptyField();
}

void AbstractDialogModel::focusEmptyField()
{
    // The order is that of the form, so the focus goes to the topmost empty field.
    QList<QWidget *> fields{ m_pModelName, m_pFile->nameEdit(), m_pUri };
    for (const VariableEditors::Editor &editor : m_pVariables->editors())
        fields.append(editor.widget);
    for (QWidget *field : std::as_const(fields)) {
        const auto *edit = qobject_cast<QLineEdit *>(field);
        // Editors that are no line edits give null in the cast and are passed over, as are hidden
        // and disabled fields, which the user could not fill in.
        if (edit && edit->isVisible() && edit->isEnabled() && edit->text().isEmpty()) {
            field->setFocus();
            return;
        }
    }
}

void AbstractDialogModel::sltModelNameChanged(const QString &name)
{
    if (!m_bFileNameEdited)
        m_pFile->setName(name.isEmpty() ? QString() : ModelNames::proposedFileName(name));
    // Emptying the model name clears the flag, so the next edit of the file name may propose a
    // model name again.
    m_bModelNameEdited = !name.isEmpty();
}

void AbstractDialogModel::sltFilenameChanged(const QString &fileName)
{
    if (!m_bModelNameEdited)
        m_pModelName->setText(ModelNames::withoutSuffix(fileName));
    // Stays set from here on, even when the file name is emptied, so a later model name no longer
    // changes the file name.
    m_bFileNameEdited = true;
}

void AbstractDialogModel::hideModelName()
{
    m_pModelNameLabel->hide();
    m_pModelName->hide();
}

void AbstractDialogModel::hideNamespaceUri()
{
    m_pUriLabel->hide();
    m_pUri->hide();
}

void AbstractDialogModel::hideNamespaceIndex()
{
    m_pIndexLabel->hide();
    m_pIndex->hide();
}

void AbstractDialogModel::setMinimumNamespace(quint16 index)
{
    // QSpinBox raises the current value to the new minimum if needed, and the maximum as well if
    // that is lower.
    m_pIndex->setMinimum(index);
}

void AbstractDialogModel::showModelsBelow()
{
    auto *hint = new QLabel;
    hint->setObjectName(u"modelsBelow"_s);
    hint->setWordWrap(true);
    // The cast relies on the QVBoxLayout that the constructor installs.
    auto *column = static_cast<QBoxLayout *>(layout());
    // Places the hint directly below the index, whose value decides what it says.
    column->insertWidget(column->indexOf(m_pIndex) + 1, hint);
    const auto update = [this, hint] {
        QStringList names;
        for (const ProjectModelNodeModel *model : m_pProject->models()) {
            // Kept as int, since the comparisons below also have to sort out indexes that are not
            // positive.
            const int index = model->namespaceIndex();
            // With index 3 chosen, the models at 1 and 2 are named if they can be edited; 0 and
            // everything from 3 upwards are left out.
            if (index > 0 && index < m_pIndex->value()
                && ModelLocking::createInstace()->canEditModel(quint16(index)))
                names.append(model->displayName());
        }
        hint->setText(tr("There %1 cannot build on it.").arg(names.join(", "_L1)));
        hint->setHidden(names.isEmpty());
    };
    // With the hint as context, the connection ends when the label is destroyed.
    connect(m_pIndex, &QSpinBox::valueChanged, hint, update);
    // Fills the hint for the current index, as valueChanged is emitted only when the value
    // changes.
    update();
}

quint16 AbstractDialogModel::namespaceIndex() const
{
    return quint16(m_pIndex->value());
}

QString AbstractDialogModel::namespaceUri() const
{
    return FieldStyle::enteredName(m_pUri);
}

QString AbstractDialogModel::filename() const
{
    return m_pFile->path();
}

bool AbstractDialogModel::checkUriIsNew()
{
    // A negative index means that the URI is not registered yet.
    if (UaNodeId::namespaceIndex(namespaceUri()) < 0)
        return true;
    UserMessage{ .kind = UserMessage::Kind::Warning,
                 .title = tr("Warning"),
                 .text = tr("NamespaceUri already exists"),
                 .informativeText = tr("Please change the NamespaceUri") }
        .show();
    m_pUri->setFocus();
    return false;
}

bool AbstractDialogModel::checkFileIsNew(const QString &path) const
{
    if (!m_pProject->isModelFile(path))
        return true;
    ModelImport::tellAlreadyImported();
    return false;
}

bool AbstractDialogModel::mayReplace(const QString &path)
{
    using enum UserMessage::Answer;
    const QStringList taken = ModelNames::takenNames(path);
    const UserMessage question{ .kind = UserMessage::Kind::Question,
                                .title = tr("File already exists"),
                                .text = tr("Destination directory already contains file '%1'.\nDo "
                                           "you want to replace the selected file?")
                                            .arg(taken.join("', '"_L1)),
                                .answers = { Yes, No },
                                .harmlessAnswer = No };
    // The question is prepared in any case but shown only if names are taken; any answer other
    // than Yes keeps the files.
    if (!taken.isEmpty() && question.show() != Yes)
        return false;
    // Also reached without a question, when no name was taken.
    KnownFiles::remember(path); // nobody asks about it again
    return true;
}

#include "moc_abstractdialogmodel.cpp"

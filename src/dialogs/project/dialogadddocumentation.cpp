/*
 * Asks for a documentation file and for a table that maps prefixes to namespace indexes. Every
 * change of the file fields runs checkFilename(), which marks the name and allows OK only for an
 * existing file. The caller reads filename() and mappings() after the dialog was accepted. The
 * table holds plain texts: the delegate turns an index into text after editing, and mappings()
 * turns it back into a number.
 */
#include "dialogadddocumentation.h"

#include "core/quorvanesettings.h"
#include "widgets/buttonrow.h"
#include "widgets/fields/dialogwidgetnamespacebrowsename.h"
#include "widgets/fieldstyle.h"
#include "widgets/filelocationfields.h"
#include "widgets/growingtable.h"
#include "widgets/labelledfield.h"

#include <QFileDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QStyledItemDelegate>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

// The last entry is the number of columns, so new columns go before it.
enum MappingColumn { MappedPrefix, MappedIndex, MappingColumns };

constexpr auto documentationPathKey = "AddDocumentation/LastPath"_L1;

/// Edits the namespace indexes, which the cells hold as texts.
class DialogAddDocumentationDelegate final : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &,
                          const QModelIndex &) const override
    {
        return new DialogWidgetNamespaceBrowseName(parent);
    }

    // toUShort() gives 0 for a text that is no number, so an empty cell starts the editor at 0.
    void setEditorData(QWidget *editor, const QModelIndex &index) const override
    {
        box(editor)->setNamespaceIndex(index.data().toString().toUShort());
    }

    void setModelData(QWidget *editor, QAbstractItemModel *model,
                      const QModelIndex &index) const override
    {
        model->setData(index, QString::number(box(editor)->namespaceIndex()));
    }

private:
    // The cast holds because createEditor() of this delegate makes no other kind of editor.
    static DialogWidgetNamespaceBrowseName *box(QWidget *editor)
    {
        return static_cast<DialogWidgetNamespaceBrowseName *>(editor);
    }
};

} // namespace

DialogAddDocumentation::DialogAddDocumentation(QWidget *parent)
    : QDialog(parent)
    , m_pFile(new FileLocationFields({ .nameLabel = tr("File name"),
                                       .nameHelp = tr("Filename of the documentation"),
                                       .locationHelp = tr("Location of the documentation file.") }))
    , m_pMappings(new GrowingTable(MappingColumns))
{
    setWindowTitle(tr("Import Documentation"));
    setWindowFlag(Qt::WindowContextHelpButtonHint);
    m_pFile->setLocation(SettingsStore().value(documentationPathKey, QDir::homePath()).toString());
    m_pMappings->setHorizontalHeaderLabels({ tr("Prefix"), tr("NamespaceIndex") });
    // The table does not take ownership of a delegate, hence the dialog as its parent.
    m_pMappings->setItemDelegateForColumn(MappedIndex, new DialogAddDocumentationDelegate(this));

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pFile);
    addLabelledField(layout, tr("Namespace Mappings"), m_pMappings);
    m_pOk = addButtonRow(this, layout);

    connect(m_pFile, &FileLocationFields::changed, this, &DialogAddDocumentation::checkFilename);
    connect(m_pFile->browseButton(), &QPushButton::clicked, this,
            &DialogAddDocumentation::sltDialogButtonClicked);
    // Sets the first state of the OK button. It has to come after m_pOk is assigned, since
    // checkFilename() uses that pointer.
    checkFilename();
}

QString DialogAddDocumentation::filename() const
{
    return m_pFile->path();
}

// Rows without a prefix or without a number from 0 to 65535 are left out, so "70000" is skipped. A
// later insert() replaces an earlier one: rows "a", 2 and "a", 3 give a = 3.
QMap<QString, quint16> DialogAddDocumentation::mappings() const
{
    QMap<QString, quint16> mappings;
    for (int row = 0; row < m_pMappings->rowCount(); ++row) {
        const QString prefix = m_pMappings->text(row, MappedPrefix);
        bool isNumber = false;
        const quint16 index = m_pMappings->text(row, MappedIndex).toUShort(&isNumber);
        if (isNumber && !prefix.isEmpty())
            mappings.insert(prefix, index);
    }
    return mappings;
}

void DialogAddDocumentation::accept()
{
    // An index still being edited has to reach its cell first, as mappings() reads the cells only.
    m_pMappings->finishEditing();
    SettingsStore().setValue(documentationPathKey, m_pFile->location());
    QDialog::accept();
}

void DialogAddDocumentation::checkFilename()
{
    const bool isFile = QFileInfo(filename()).isFile();
    FieldStyle::showValidity(m_pFile->nameEdit(), isFile);
    m_pOk->setEnabled(isFile);
}

void DialogAddDocumentation::sltDialogButtonClicked()
{
    m_pFile->setPath(QFileDialog::getOpenFileName(
        this, tr("Documentation File"), m_pFile->location(), tr("Documentation File *.dox")));
}

#include "moc_dialogadddocumentation.cpp"

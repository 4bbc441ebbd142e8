/*
 * Collects the file name, folder, prefixes and Doxyfile for an HTML export and keeps them in the
 * settings under the namespace URI. The constructor builds the fields, with a prefix table if
 * other namespaces come before this one, and load() then fills them. accept() stores what the
 * public getters return, so the settings hold the completed file name and the absolute folder. The
 * window geometry is shared by all models, and so is a second copy of the Doxyfile, which stands
 * in for models that have none.
 */
#include "dialogexporthtml.h"

#include "core/namespaceglobals.h"
#include "core/quorvanesettings.h"
#include "core/uanodeid.h"
#include "widgets/buttonrow.h"
#include "widgets/dialogwidgetfilename.h"
#include "widgets/filelocationfields.h"
#include "widgets/labelledfield.h"

#include <QDir>
#include <QHeaderView>
#include <QLineEdit>
#include <QPushButton>
#include <QTableWidget>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

// ExportColumns comes last so that its value, 2, is the number of columns; a new column goes
// before it.
enum ExportColumn { ExportedUri, ExportedPrefix, ExportColumns };

constexpr auto fileKey = "Filename"_L1;
constexpr auto locationKey = "LastPath"_L1;
constexpr auto prefixKey = "Prefix"_L1;
constexpr auto doxyfileKey = "Doxyfile"_L1;
constexpr auto geometryKey = "Geometry"_L1;

/// Of what is stored for one namespace; without a URI, for all.
QString settingOf(QLatin1StringView key, const QString &uri = {})
{
    // For the URI urn:a and prefixKey this is the group followed by /urn:a/Prefix. Reading and
    // writing must both go through here, or one would not find what the other stored.
    return QuorvaneSettings::HtmlDocumentation_Group + u'/' + uri + u'/' + key;
}

} // namespace

DialogExportHtml::DialogExportHtml(const QString &namespaceUri, QWidget *parent)
    : QDialog(parent)
    , m_strNamespaceUri(namespaceUri)
    , m_pFile(new FileLocationFields({ .nameLabel = tr("Filename"),
                                       .nameHelp = tr("Filename of the documentation root file"),
                                       .locationHelp = tr("Location of the HTML documentation") }))
    , m_pPrefix(new QLineEdit)
    , m_pDoxyfile(new DialogWidgetFilename({}))
{
    setWindowTitle(tr("Export HTML documentation"));
    m_pFile->browseButton()->hide();
    m_pPrefix->setObjectName(u"prefix"_s);
    m_pDoxyfile->setObjectName(u"doxyfile"_s);

    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pFile);
    addLabelledField(layout, tr("Prefix"), m_pPrefix, tr("Prefix used for the subpages"));
    // For index 3 the table lists the namespaces 0, 1 and 2, not the model itself. With index 0
    // there is nothing to list, so m_pPrefixes stays null and its users have to test for that.
    if (const int index = UaNodeId::namespaceIndex(namespaceUri); index > 0) {
        createPrefixTable(index);
        addLabelledField(layout, tr("Other prefixes"), m_pPrefixes,
                         tr("Prefixes of referenced models used for linking"));
    }
    addLabelledField(layout, tr("Doxyfile"), m_pDoxyfile);
    addButtonRow(this, layout);
    load();
}

void DialogExportHtml::createPrefixTable(int namespaces)
{
    m_pPrefixes = new QTableWidget(namespaces, ExportColumns);
    m_pPrefixes->setHorizontalHeaderLabels({ tr("NamespaceUri"), tr("Prefix") });
    m_pPrefixes->horizontalHeader()->setStretchLastSection(true);
    m_pPrefixes->verticalHeader()->hide(); // its numbers would look like namespace indexes
    const SettingsStore settings;
    for (int row = 0; row < namespaces; ++row) {
        const QString uri = UaNodeId::namespaceUri(quint16(row));
        auto *uriItem = new QTableWidgetItem(uri);
        // Without ItemIsEditable the URI stays fixed; accept() uses it as part of the settings
        // key.
        uriItem->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable);
        m_pPrefixes->setItem(row, ExportedUri, uriItem);
        // Each row gets an item even if its prefix is empty, because additionalPrefixes() uses the
        // items without testing for null.
        m_pPrefixes->setItem(
            row, ExportedPrefix,
            new QTableWidgetItem(settings.value(settingOf(prefixKey, uri)).toString()));
    }
    m_pPrefixes->resizeColumnsToContents();
}

void DialogExportHtml::load()
{
    const SettingsStore settings;
    const auto own = [&](QLatin1StringView key, const QString &defaultValue) {
        return settings.value(settingOf(key, m_strNamespaceUri), defaultValue).toString();
    };
    m_pFile->setName(own(fileKey, u"doc4_uainformationmodels.dox"_s));
    m_pFile->setLocation(own(locationKey, QDir::homePath()));
    m_pPrefix->setText(
        own(prefixKey, m_strNamespaceUri == NamespaceGlobals::OPC_UA ? u"OpcUa"_s : QString()));
    // An empty path counts as none, so the Doxyfile last accepted for any model is offered
    // instead.
    const QString doxyfile = own(doxyfileKey, {});
    m_pDoxyfile->setFilename(doxyfile.isEmpty() ? settings.value(settingOf(doxyfileKey)).toString()
                                                : doxyfile);
    restoreGeometry(settings.value(settingOf(geometryKey)).toByteArray());
}

QString DialogExportHtml::filename() const
{
    const QString name = m_pFile->name();
    constexpr auto suffix = ".dox"_L1;
    // "doc" becomes "doc.dox", while "doc.dox" stays as it is.
    return name.endsWith(suffix) ? name : name + suffix;
}

QString DialogExportHtml::directory() const
{
    // A relative location is resolved against the current directory of the process.
    return QDir(m_pFile->location()).absolutePath();
}

QString DialogExportHtml::prefix() const
{
    return m_pPrefix->text().trimmed();
}

QMap<QString, QString> DialogExportHtml::additionalPrefixes() const
{
    QMap<QString, QString> prefixes;
    // The pointer is tested first, so without a table the map stays empty. Rows with an empty
    // prefix are included.
    for (int row = 0; m_pPrefixes && row < m_pPrefixes->rowCount(); ++row) {
        prefixes.insert(m_pPrefixes->item(row, ExportedUri)->text(),
                        m_pPrefixes->item(row, ExportedPrefix)->text());
    }
    return prefixes;
}

QString DialogExportHtml::doxyfile() const
{
    return m_pDoxyfile->filename();
}

void DialogExportHtml::accept()
{
    // Has to happen before additionalPrefixes() is called, which reads the items and not an open
    // editor.
    if (m_pPrefixes)
        m_pPrefixes->setCurrentItem(nullptr); // takes over what is being typed
    SettingsStore settings;
    settings.setValue(settingOf(fileKey, m_strNamespaceUri), filename());
    settings.setValue(settingOf(locationKey, m_strNamespaceUri), directory());
    settings.setValue(settingOf(prefixKey, m_strNamespaceUri), prefix());
    settings.setValue(settingOf(doxyfileKey, m_strNamespaceUri), doxyfile());
    // Clearing the field for one model does not take the shared Doxyfile away from the others.
    if (!doxyfile().isEmpty())
        settings.setValue(settingOf(doxyfileKey), doxyfile());
    const QMap<QString, QString> prefixes = additionalPrefixes();
    for (const auto &[uri, prefix] : prefixes.asKeyValueRange()) {
        // This is the same key that the other model's own dialog reads as its prefix, so a prefix
        // typed here appears there too. An empty cell leaves the stored one as it was.
        if (!prefix.isEmpty())
            settings.setValue(settingOf(prefixKey, uri), prefix);
    }
    settings.setValue(settingOf(geometryKey), saveGeometry());
    QDialog::accept();
}

#include "moc_dialogexporthtml.cpp"

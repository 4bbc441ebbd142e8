/*
 * Shows the version, the build date and the license notes beside a picture, with one button that
 * opens the license folder and one that closes the dialog. texts() puts the paragraphs together
 * for each new dialog, and the constructor gives every paragraph a grid row of its own, so a
 * paragraph can be added there without a change to the layout code. OK ends in reject(), as there
 * is nothing to apply.
 */
#include "dialogabout.h"

#include "core/versionnumber.h"
#include "widgets/desktop.h"

#include <QCoreApplication>
#include <QDir>
#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QUrl>

using namespace Qt::StringLiterals;

static constexpr int buildNumber = 386;
static constexpr int textColumns = 3;
static constexpr int leastTextWidth = 400;

// The five arguments of the first text fill %1 to %5 in one pass: name, major, minor, patch and
// build number. __DATE__ and __TIME__ tell when this source file was compiled, so a build that
// does not compile it again keeps the older date.
static QStringList texts()
{
    const VersionNumber version = VersionNumber::current();
    const QString name = DialogAbout::tr("Quorvane");
    return {
        DialogAbout::tr("<h3>%1</h3>Version %2.%3.%4 %5")
            .arg(name, QString::number(version.majorNumber()),
                 QString::number(version.minorNumber()), QString::number(version.patchNumber()),
                 QString::number(buildNumber)),
        DialogAbout::tr("Build date: %1").arg(QStringLiteral(__DATE__ " " __TIME__)),
        DialogAbout::tr("Designs information models for OPC UA and generates source code from "
                        "them: C++ headers, or with other template sets the code for server and "
                        "client kits in C++, ANSI C and .NET."),
        DialogAbout::tr("<h3>Quorvane License Acknowledgements</h3>"),
        DialogAbout::tr(
            "%1 is based on these open-source components:"
            "<ul><li>Qt, by the <a href=\"https://www.qt.io\">Qt project</a></li>"
            "<li>OpenSSL, by the <a href=\"https://www.openssl.org\">OpenSSL project</a>"
            "</li><li>libxml2, by the <a href=\"https://www.gnome.org\">GNOME project"
            "</a></li></ul>")
            .arg(name),
        DialogAbout::tr("Please look into the license folder of the %1 installation directory to "
                        "find out more about the individual software licenses. Click '%2' to open "
                        "the license folder.")
            .arg(name, DialogAbout::tr("Open License Folder")),
    };
}

DialogAbout::DialogAbout(QWidget *parent)
    : QDialog(parent)
{
    setWindowTitle(tr("About ") + tr("Quorvane"));
    auto *picture = new QLabel;
    picture->setPixmap(QPixmap(u":/icons/wizard_quorvane.bmp"_s));

    auto *grid = new QGridLayout;
    for (const QString &text : texts()) {
        auto *label = new QLabel(text);
        label->setWordWrap(true);
        // Without a least width, a label that wraps could shrink to a narrow and tall column.
        label->setMinimumWidth(leastTextWidth);
        label->setOpenExternalLinks(true);
        // An empty grid already counts one row, so the first text goes to row 1. The six texts
        // fill rows 1 to 6, after which rowCount() is 7: row 6 gets the spare height and the
        // buttons go to row 7.
        grid->addWidget(label, grid->rowCount(), 0, 1, textColumns);
    }
    const int lastRow = grid->rowCount();
    grid->setColumnStretch(0, 1);
    grid->setRowStretch(lastRow - 1, 1);
    auto *licenses = new QPushButton(tr("Open License Folder"));
    auto *ok = new QPushButton(tr("OK"));
    ok->setDefault(true);
    connect(licenses, &QPushButton::clicked, this, &DialogAbout::sltOpenLicenseFolder);
    connect(ok, &QPushButton::clicked, this, &DialogAbout::reject);
    grid->addWidget(licenses, lastRow, textColumns - 1);
    grid->addWidget(ok, lastRow, textColumns);

    auto *layout = new QHBoxLayout(this);
    layout->addWidget(picture, 0, Qt::AlignTop);
    layout->addLayout(grid);
}

void DialogAbout::sltOpenLicenseFolder()
{
    // cleanPath() resolves the step up: a program in /opt/app/bin opens /opt/app/lic, whatever the
    // working directory is.
    Desktop::open(QUrl::fromLocalFile(
        QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../lic"_L1)));
}

#include "moc_dialogabout.cpp"

// Signs and enciphers template files for the program beside it.

#include "generator/cryptounit.h"
#include "generator/templatepacker.h"
#include "project/templatesetprojectreader.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QFile>

#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

/// The program reads over them.
QStringList faultsOfSets(const QString &folder)
{
    QStringList faults;
    QDirIterator it(folder, { u"*.tt2set"_s }, QDir::Files, QDirIterator::Subdirectories);
    while (it.hasNext()) {
        QFile file(it.next());
        if (!file.open(QIODevice::ReadOnly))
            continue; // the packer says so
        for (const QString &fault :
             TemplateSetProjectReader::faults(QString::fromUtf8(file.readAll())))
            faults.append(u"%1:%2"_s.arg(file.fileName(), fault));
    }
    return faults;
}

QString run(const QStringList &arguments)
{
    if (arguments.size() == 2 && arguments.first() == "--new-key"_L1)
        return TemplatePacker::createKey(arguments.last());
    if (arguments.size() != 4 || arguments.first() != "--key"_L1)
        return u"usage: quorvane-pack --new-key NAME\n"
               "       quorvane-pack --key NAME.pem FROM TO"_s;

    const QByteArray cipherKey = CryptoUnit().cipherKey();
    if (cipherKey.isEmpty())
        return u"config/template_config.ini beside this program has no CipherKey of 32 digits."_s;
    TemplatePacker packer(cipherKey);
    if (!packer.readPrivateKey(arguments.at(1)))
        return u"%1 is not a private RSA key."_s.arg(arguments.at(1));
    if (const QStringList faults = faultsOfSets(arguments.at(2)); !faults.isEmpty())
        return faults.join(u'\n');
    return packer.packFolder(arguments.at(2), arguments.at(3));
}

} // namespace

int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    const QString error = run(QCoreApplication::arguments().sliced(1));
    if (!error.isEmpty())
        std::fprintf(stderr, "%s\n", qUtf8Printable(error));
    return error.isEmpty() ? 0 : 1;
}

#include "modelnames.h"

#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

static constexpr auto modelSuffix = ".ua"_L1;

QString ModelNames::proposedUri(const QString &modelName)
{
    static const QRegularExpression unfit(u"[^A-Za-z0-9._~/-]"_s);
    return u"http://example.org/%1/"_s.arg(modelName.trimmed().replace(unfit, u"_"_s));
}

QString ModelNames::proposedFileName(const QString &modelName)
{
    return withSuffix(modelName.trimmed()).toLower().replace(u' ', u'_').replace(u'/', u'_');
}

QString ModelNames::withSuffix(const QString &fileName)
{
    return withoutSuffix(fileName) + modelSuffix;
}

QString ModelNames::withoutSuffix(const QString &fileName)
{
    return fileName.endsWith(modelSuffix) ? fileName.chopped(modelSuffix.size()) : fileName;
}

QString ModelNames::freeModelFile(const QString &basePath)
{
    QString name = basePath + modelSuffix;
    for (int number = 2; !takenNames(name).isEmpty(); ++number)
        name = basePath + u'-' + QString::number(number) + modelSuffix;
    return name;
}

QStringList ModelNames::takenNames(const QString &fileName)
{
    QStringList names;
    for (const QLatin1StringView end : { modelSuffix, ".bsd"_L1, ".xsd"_L1 }) {
        if (const QFileInfo file(withoutSuffix(fileName) + end); file.exists())
            names.append(file.fileName());
    }
    return names;
}

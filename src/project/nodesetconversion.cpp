#include "nodesetconversion.h"

#include "core/usermessage.h"
#include "modelfiles/binaryexporter.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

static constexpr auto nodeSetSuffix = ".xml"_L1;

bool NodeSetConversion::isNodeSet(const QString &fileName)
{
    return fileName.endsWith(nodeSetSuffix, Qt::CaseInsensitive);
}

QString NodeSetConversion::modelFileBeside(const QString &nodeSet)
{
    return isNodeSet(nodeSet) ? nodeSet.chopped(nodeSetSuffix.size()) + ".ua"_L1 : nodeSet;
}

bool NodeSetConversion::convert(const QString &nodeSet, const QString &namespaceUri)
{
    using enum UserMessage::Answer;
    const QString modelFile = modelFileBeside(nodeSet);
    UserMessage message{
        .title = tr("Format conversion"),
        .text = tr("The file %1 is saved in xml format.\nThe model will be converted to the "
                   "optimized Quorvane internal format. The original xml file will not be "
                   "modified.\nCall \"Export XML\" to save the model in xml format.")
                    .arg(nodeSet)
    };
    if (QFileInfo::exists(modelFile)) {
        message.kind = UserMessage::Kind::Question;
        message.text = tr("The file %1 is saved in xml format, but there is also a model file %2.")
                           .arg(nodeSet, modelFile);
        message.informativeText
            = tr("Should the model file be replaced by the content of the xml file?");
        message.answers = { Yes, No };
        message.harmlessAnswer = No;
    }
    return message.show() != No && BinaryExporter().saveFile(modelFile, namespaceUri);
}

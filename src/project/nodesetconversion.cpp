/*
 * Derives the path of a model file from that of an xml file and writes a model there. Files in the
 * way decide whether the user is only told or has to agree, and saving comes last.
 */
#include "nodesetconversion.h"

#include "core/usermessage.h"
#include "modelfiles/binaryexporter.h"
#include "project/modelnames.h"

using namespace Qt::StringLiterals;

static constexpr auto nodeSetSuffix = ".xml"_L1;

bool NodeSetConversion::isNodeSet(const QString &fileName)
{
    return fileName.endsWith(nodeSetSuffix, Qt::CaseInsensitive);
}

QString NodeSetConversion::modelFileBeside(const QString &nodeSet)
{
    // Only the suffix goes, whatever its case: "Plant.XML" becomes "Plant.ua".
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
    // Names already in use turn the plain notice into a question, with No as the harmless answer.
    if (const QStringList taken = ModelNames::takenNames(modelFile); !taken.isEmpty()) {
        message.kind = UserMessage::Kind::Question;
        message.text = tr("The file %1 is saved in xml format. The converted model would replace "
                          "these files beside it: %2.")
                           .arg(nodeSet, taken.join(", "_L1));
        message.informativeText = tr("Should they be replaced by the content of the xml file?");
        message.answers = { Yes, No };
        message.harmlessAnswer = No;
    }
    // After No the right side is not evaluated, so nothing is written. False therefore means
    // either a refusal or a failed save.
    return message.show() != No && BinaryExporter().saveFile(modelFile, namespaceUri);
}

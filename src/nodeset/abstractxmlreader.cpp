#include "abstractxmlreader.h"

#include "core/trace.h"
#include "core/usermessage.h"
#include "nodeset/namespaceglobals.h"
#include "nodeset/xmlreadernewschema.h"

#include <QCoreApplication>
#include <QFile>

using namespace Qt::StringLiterals;

namespace {

void traceFault(const XmlDocument::Fault &fault)
{
    Trace::writeLine(u"line %1, column %2: %3"_s.arg(QString::number(fault.line),
                                                     QString::number(fault.column), fault.text),
                     Trace::Error);
}

void showFault(const QString &fileName, const XmlDocument::Fault &fault)
{
    UserMessage::showError(
        QCoreApplication::translate("AbstractXmlReader", "Error in XML file %1").arg(fileName),
        QCoreApplication::translate("AbstractXmlReader", "Error in line %1 column %2:%3")
            .arg(QString::number(fault.line), QString::number(fault.column), fault.text));
}

} // namespace

std::unique_ptr<AbstractXmlReader> AbstractXmlReader::createReader(const QString &fileName)
{
    XmlDocument document;
    if (!readDocument(fileName, document))
        return nullptr;
    return std::make_unique<XmlReaderNewSchema>(fileName, document);
}

bool AbstractXmlReader::readDocument(const QString &fileName, XmlDocument &document)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) {
        Trace::writeLine(u"Could not open input file %1"_s.arg(fileName), Trace::Error);
        return false;
    }
    document = XmlDocument::parse(file.readAll(), XmlDocument::Check::NodeSetSchema);
    if (document.state() == XmlDocument::State::Malformed) {
        Trace::writeLine(u"Input file %1 is invalid"_s.arg(fileName), Trace::Error);
        traceFault(document.fault());
        return false;
    }
    if (!document.root().isIn(NamespaceGlobals::Schema_OPC_NodeSet)) {
        Trace::writeLine(
            u"The specified model %1 is does not support the schema %2. If the model is saved in "
            "the old XML format of the OPC foundation, you can import the model with Quorvane "
            "1.3."_s.arg(fileName, NamespaceGlobals::Schema_OPC_NodeSet),
            Trace::Info);
        return false;
    }
    if (document.state() == XmlDocument::State::Invalid) {
        Trace::writeLine(u"Error in xml file %1."_s.arg(fileName), Trace::Error);
        traceFault(document.fault());
        showFault(fileName, document.fault());
        return false;
    }
    return true;
}

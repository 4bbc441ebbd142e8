#include "abstractprinter.h"

#include "core/quorvanesettings.h"
#include "documentation/details.h"
#include "documentation/nodedocumentation.h"
#include "documentation/paragraph.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

void AbstractPrinter::writeNodeDocumentation(const NodeDocumentation *documentation)
{
    documentation->print(this);
}

void AbstractPrinter::writeDetails(const Details *details)
{
    details->print(this);
}

void AbstractPrinter::writeBrief(const Paragraph *brief)
{
    writeParagraph(brief);
}

bool AbstractPrinter::printToDos()
{
    if (!m_bSuppressToDos)
        m_bSuppressToDos = checkBooleanSetting(QuorvaneSettings::Codegeneration_Group,
                                               "SuppressToDos"_L1, false);
    return !*m_bSuppressToDos;
}

void AbstractPrinter::writeElements(const Paragraph *paragraph)
{
    for (const std::unique_ptr<IParagraphElement> &element : paragraph->elements())
        element->print(this);
}

} // namespace NodeDocumentation

/*
 * Prints a documentation through TextEditPrinter to get the stored text, and parses such text back
 * into a brief, if it starts with a paragraph, and details for what follows.
 */
#include "utils.h"

#include "documentation/documentationparser.h"
#include "documentation/nodedocumentation.h"
#include "documentation/paragraph.h"
#include "documentation/texteditprinter.h"

namespace NodeDocumentation {

QString Utils::toString(const NodeDocumentation *documentation)
{
    TextEditPrinter printer(TextEditPrinter::Normal);
    documentation->print(&printer);
    const QString text = printer.content();
    // The empty entry that closes the last block leaves a line break at the end, which is not
    // stored.
    return text.endsWith(u'\n') ? text.chopped(1) : text;
}

std::unique_ptr<NodeDocumentation> Utils::fromString(const QString &text)
{
    if (text.isEmpty())
        return nullptr;

    DocumentationParser parser(text);
    parser.process();
    Details::Elements elements = parser.takeElements();

    auto documentation = std::make_unique<NodeDocumentation>();
    if (auto *brief = dynamic_cast<Paragraph *>(elements.front().get())) {
        documentation->setBrief(std::unique_ptr<Paragraph>(brief));
        static_cast<void>(elements.front().release()); // it belongs to the documentation now
        // The released slot is null now and must not get into the details.
        elements.erase(elements.begin());
    }
    if (!elements.empty()) {
        auto details = std::make_unique<Details>();
        details->setElements(std::move(elements));
        documentation->setDetails(std::move(details));
    }
    return documentation;
}

} // namespace NodeDocumentation

/*
 * Searches the models and nodes of a NodeSet file for attributes and elements that get lost, and
 * logs them. The helpers all insert texts into one set that `trace` owns, so a kind that occurs at
 * a thousand nodes still gives a single line. Nothing in the file is changed.
 */
#include "unsupportedcontent.h"

#include "core/trace.h"
#include "nodeset/xmlnodereader.h"

#include <set>

using namespace Qt::StringLiterals;

namespace {

void collectAttributes(const XmlElement &element, std::initializer_list<const char *> names,
                       const QString &text, std::set<QString> &found)
{
    // The text is a pattern: "%1 of fields" and "ArrayDimensions" give "ArrayDimensions of
    // fields".
    for (const char *name : names) {
        if (element.hasAttribute(name))
            found.insert(text.arg(QLatin1StringView(name)));
    }
}

void collectFields(const XmlElement &definition, std::set<QString> &found)
{
    for (const XmlElement field : definition) {
        collectAttributes(field, { "AllowSubTypes", "ArrayDimensions", "MaxStringLength" },
                          u"%1 of fields"_s, found);
        const XmlElement displayName = field.firstChild("DisplayName");
        // A display name that equals the name of the field says nothing new and is not reported.
        if (!displayName.isNull() && displayName.text() != field.attribute("Name"))
            found.insert(u"DisplayName of fields"_s);
    }
}

void collectChildren(const XmlElement &node, std::set<QString> &found)
{
    static constexpr const char *unsupported[]
        = { "Category", "RolePermissions", "Translation", "ArgumentDescription" };
    static constexpr const char *texts[] = { "DisplayName", "Description", "InverseName" };
    XmlElement previous;
    for (const XmlElement child : node) {
        for (const char *name : unsupported) {
            if (child.isNamed(name))
                found.insert(child.name());
        }
        // Several languages show as the same element twice in a row. `DisplayName` after
        // `DisplayName` is reported, `Description` after `DisplayName` is not.
        for (const char *name : texts) {
            if (child.isNamed(name) && previous.isNamed(name))
                found.insert(u"%1 in several languages"_s.arg(child.name()));
        }
        if (child.isNamed("Definition"))
            collectFields(child, found);
        // Must stay at the end of the loop, since the test above compares with the element before.
        previous = child;
    }
}

} // namespace

void UnsupportedContent::trace(const XmlElement &root)
{
    std::set<QString> found;
    for (const XmlElement model : root.firstChild("Models")) {
        collectAttributes(model, { "ModelVersion", "AccessRestrictions" }, u"%1"_s, found);
        collectChildren(model, found);
    }
    for (const XmlElement element : root) {
        if (!XmlNodeReader::isUaNode(element))
            continue;
        collectAttributes(element,
                          { "AccessRestrictions", "HasNoPermissions", "ReleaseStatus", "Purpose",
                            "DesignToolOnly" },
                          u"%1"_s, found);
        // On nodes of other classes `EventNotifier` is not reported.
        if (element.isNamed("UAView"))
            collectAttributes(element, { "EventNotifier" }, u"%1 of views"_s, found);
        collectChildren(element, found);
    }
    // The set is sorted, so the order of the lines doesn't depend on the order in the file.
    for (const QString &kind : found)
        Trace::writeLine(u"%1 not supported"_s.arg(kind), Trace::Info);
}

/*
 * Keeps a mask of attributes together with a snapshot of their values in a dynamic property of the
 * node, one for each kind, so that reading can drop what differs from the snapshot by now.
 */
#include "attributememory.h"

#include <QVariant>

namespace {

struct Remembered
{
    AttributeMask attributes;
    FollowedAttributes asTheyWere;
};

constexpr const char *propertyOf(AttributeMemory::Kind kind)
{
    return kind == AttributeMemory::Entered ? "enteredAttributes" : "outdatedAttributes";
}

} // namespace

AttributeMask AttributeMemory::of(const ZuVideNode *node, Kind kind, const FollowedAttributes &own)
{
    const QVariant property = node->QObject::property(propertyOf(kind));
    if (!property.isValid())
        return {};
    const auto remembered = property.value<std::shared_ptr<const Remembered>>();
    return remembered->attributes & ~own.differencesTo(remembered->asTheyWere);
}

bool AttributeMemory::isKnown(const ZuVideNode *node, Kind kind)
{
    return node->QObject::property(propertyOf(kind)).isValid();
}

void AttributeMemory::set(ZuVideNode *node, Kind kind, AttributeMask attributes)
{
    // Stays invalid for an empty mask, and setting an invalid QVariant removes the dynamic
    // property: isKnown() is false again afterwards.
    QVariant property;
    if (attributes) {
        property = QVariant::fromValue(std::make_shared<const Remembered>(
            Remembered{ attributes, FollowedAttributes::of(node) }));
    }
    node->QObject::setProperty(propertyOf(kind), property);
}

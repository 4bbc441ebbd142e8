#pragma once

class QDomElement;

/// Where the elements of the old layout differ from the OPC UA XML encoding of today. Both
/// functions change the element with all that is inside it.
namespace OldLayout {

void toCurrentEncoding(QDomElement element);
void fromCurrentEncoding(QDomElement element);

} // namespace OldLayout

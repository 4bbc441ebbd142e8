#pragma once

class UaReference;
class ZuVideNode;

/// Whether the reference makes its target a child of its source. Those of HasChild and its subtypes
/// do; those of Organizes and its subtypes only when none of the former ends at the target.
/// That is stricter than UaReference::createsAddressSpace(), which asks the type alone.
[[nodiscard]] bool makesChild(const UaReference *reference);

/// The reference that makes an Object, Variable or Method a child: that of its model parent, else
/// the first one. Null when there is none. What forms show, types included, is parentReference().
[[nodiscard]] UaReference *holdingReference(const ZuVideNode *node);

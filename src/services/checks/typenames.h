#pragma once

#include <QtGlobal>

class QString;
class UaQualifiedName;
class ZuVideNode;

/// Whether another type has the BrowseName or the symbolic name, which may be empty. The settings
/// tell whether those of the same model count, those of all models, or none.
[[nodiscard]] bool isTypeNameTaken(const UaQualifiedName &browseName, const QString &symbolicName,
                                   quint16 namespaceIndex, const ZuVideNode *type);

/// Whether a type of any kind and model has that BrowseName.
[[nodiscard]] bool isTypeName(const QString &name);

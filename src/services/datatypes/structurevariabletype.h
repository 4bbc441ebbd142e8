#pragma once

#include "services/datatypes/fieldentry.h"

#include <QList>

class NodeEdit;
class PartsThatGo;
class ZuVideNode;

/// The VariableType that stands for a structure, with a component for each field that can be read
/// or written. Nothing but its name, its data type and its place tell that it is that one.
namespace StructureVariableType {

/// PointDataType gives PointType, PointType PointVariableType, and Point PointType.
[[nodiscard]] QString variableTypeName(QString dataTypeName, bool isArray);

// These three give null when there is none.
/// Where those of the subtypes of a data type belong: below its own, or for Structure below
/// BaseDataVariableType.
[[nodiscard]] ZuVideNode *parentFor(const ZuVideNode *supertype);
[[nodiscard]] ZuVideNode *find(const ZuVideNode *structure);
[[nodiscard]] ZuVideNode *findBelow(const ZuVideNode *parent, const ZuVideNode *structure);

/// Tells the fields whether their components can be read and written.
void readAccess(const ZuVideNode *variableType, QList<FieldEntry> &fields);

/// Null when the supertype has none.
ZuVideNode *add(const ZuVideNode *structure, const QList<FieldEntry> &fields, NodeEdit &edit);
/// After the structure got another name.
void followName(ZuVideNode *variableType, const ZuVideNode *structure, NodeEdit &edit);
/// After the structure got another supertype: it goes below that of the nearest one that has any.
void followSupertype(ZuVideNode *variableType, const ZuVideNode *structure, NodeEdit &edit);
/// Before followFields(): the components that go, or get another data type or rank.
void addChangesTo(PartsThatGo &parts, const ZuVideNode *variableType,
                  const QList<FieldEntry> &before, const QList<FieldEntry> &now);
/// Touches only the components of fields that changed.
void followFields(ZuVideNode *variableType, const QList<FieldEntry> &before,
                  const QList<FieldEntry> &now, NodeEdit &edit);

} // namespace StructureVariableType

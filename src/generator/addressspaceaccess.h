/*
 * Answers queries about the loaded models behind DataModelInterface: texts and lists of texts by
 * name, and nodes reached from a start node by keyword or by reference type, direction and node
 * class.
 */
#pragma once

#include "generator/datamodelinterface.h"

/// Offers all loaded models to templates.
class AddressSpaceAccess : public DataModelInterface
{
public:
    [[nodiscard]] QString getVariable(const QString &name) override;
    [[nodiscard]] QStringList getList(const QString &name) override;
    [[nodiscard]] QList<BrowseResult> browse(const UaNodeId &node, QString &direction,
                                             const UaNodeId &referenceType, bool withSubtypes,
                                             int nodeClasses) override;
    [[nodiscard]] QList<BrowseResult> browse(const UaNodeId &node, const QString &keyword) override;
};

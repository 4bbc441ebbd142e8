#pragma once

#include <QCoreApplication>

class AbstractModelNode;
class ModelNode;
class PropertyNode;

/// What the Children table tells about its cells. Empty where there is nothing to tell.
class ChildrenHelp
{
    Q_DECLARE_TR_FUNCTIONS(ChildrenHelp)

public:
    [[nodiscard]] static QString toolTip(const AbstractModelNode *row, int column);
    [[nodiscard]] static QString whatsThis(const AbstractModelNode *row, int column);

private:
    [[nodiscard]] static QString aboutChild(const ModelNode *row, int column);
    [[nodiscard]] static QString aboutAttribute(const PropertyNode *row);
    [[nodiscard]] static QString aboutArgument(int column);
};

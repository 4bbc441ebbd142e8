/*
 * Keeps the binary and the XML description of a model's data types in step with the model. Saving
 * writes both when the data types are all known, and otherwise empties the dictionary variables. A
 * null value is thus the mark by which completeModels() later finds the models to fill.
 */
#include "typedictionaries.h"

#include "core/openproject.h"
#include "core/structurelevel.h"
#include "modelfiles/ctbsdwriter.h"
#include "modelfiles/xsdwriter.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Nodes that are no data types pass, so a model without data types counts as known.
bool knowsAllDataTypes(quint16 index)
{
    return std::ranges::all_of(nodesOfModel(index), [](const ZuVideNode *node) {
        const auto *type = dynamic_cast<const UaDataType *>(node);
        return !type || StructureLevel::isWhole(type);
    });
}

QList<ZuVideNode *> dictionaries(quint16 index)
{
    QList<ZuVideNode *> nodes{ ComplexDataUtils::getBinaryDictionary(index),
                               ComplexDataUtils::getXmlDictionary(index) };
    // A model may lack either dictionary; callers can use what is left without a null test.
    nodes.removeAll(nullptr);
    return nodes;
}

bool isToBeMade(const ZuVideNode *dictionary)
{
    return dictionary->value().isNull();
}

} // namespace

bool TypeDictionaries::save(const QString &modelPath, quint16 namespaceIndex)
{
    if (!UaDataType::hasDictionary(namespaceIndex))
        return true;
    if (!knowsAllDataTypes(namespaceIndex)) {
        for (ZuVideNode *dictionary : dictionaries(namespaceIndex))
            dictionary->setValue({});
        return true;
    }
    // Kept in a variable so that the XML file is written even when the binary one fails.
    const bool isBinaryWritten = CtBsdWriter().saveNamespace(modelPath + ".bsd"_L1, namespaceIndex);
    return XsdWriter().saveNamespace(modelPath + ".xsd"_L1, namespaceIndex) && isBinaryWritten;
}

void TypeDictionaries::completeModels()
{
    const OpenProject *project = OpenProject::current();
    // Namespace 0 is left out, and without an open project the loop does not start.
    for (int number = 1; project && number < UaNodeId::namespaceNumber(); ++number) {
        const auto index = quint16(number);
        if (!project->isWritableModel(UaNodeId::namespaceUri(index))
            || std::ranges::none_of(dictionaries(index), isToBeMade) || !knowsAllDataTypes(index))
            continue;
        CtBsdWriter().saveNamespace({}, index);
        XsdWriter().saveNamespace({}, index);
    }
}

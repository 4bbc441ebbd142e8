#pragma once

#include <QString>

/// Finds faults in one model.
class ConsistencyCheck
{
public:
    /// The numbers 4 and 5 are free.
    enum ConsistencyTestCases : int {
        InstancesAreCongruent = 0,
        NamesAreUnique = 1,
        TypesAreStronglyTyped = 2,
        NamesAreNotEmpty = 3,
        VariablesHaveValues = 6,
        InstancesAreOrganized = 7,
        TypesHaveBaseTypes = 8,
        ReferenceTypesExist = 9, ///< deletes references whose type does not exist
        DataTypesAreValid = 10,
        ValuesFitDataTypes = 11,
        StructuresHaveNoLoops = 12,
        ReferencesAreComplete = 13 ///< of all models
    };

    /// True when the test found nothing. Every finding is appended to the text.
    static bool start(quint16 namespaceIndex, ConsistencyTestCases testCase, QString &errorText);
};

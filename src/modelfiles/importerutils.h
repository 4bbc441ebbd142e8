#pragma once

#include <QtGlobal>

/// What is left to do after models were loaded.
class ImporterUtils
{
public:
    /// Deletes the references and links of a model's nodes whose other end did not arrive. True
    /// when there were none.
    static bool removeIncompleteReferences(quint16 namespaceIndex);
    /// The same for all models, once a project has loaded those that it lists. Tells both ends.
    static void removeIncompleteReferencesOfProject();
};

#pragma once

#include <QtGlobal>

/// What is left to do after a model was replaced below others.
class ImporterUtils
{
public:
    /// Takes the references and links of which an end, or the type, is missing from a model's
    /// nodes. They wait for it, and what they stand for is there in general form.
    static void removeIncompleteReferences(quint16 namespaceIndex);
};

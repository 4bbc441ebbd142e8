/*
 * The work is done when the scope ends: changed models that can be edited are marked, others
 * skipped.
 */
#include "changemarker.h"

#include "project/modellocking.h"
#include "services/models/modifiednamespaces.h"

ChangeMarker::~ChangeMarker()
{
    for (const quint16 model : m_changes.models()) {
        if (ModelLocking::createInstace()->canEditModel(model))
            ModifiedNamespaces::createInstance()->namespaceMofified(model);
    }
}

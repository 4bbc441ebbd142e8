/*
 * Rereads a template set only when the path, modification time or size differs from the last call.
 */
#include "templatesetcache.h"

#include "project/templatesetprojectreader.h"

#include <QFileInfo>

TemplateSetCache::TemplateSetCache() = default;
TemplateSetCache::~TemplateSetCache() = default;

const TemplateSetProject *TemplateSetCache::read(const QString &path)
{
    const QFileInfo file(path);
    if (m_strPath != path || m_time != file.lastModified() || m_iSize != file.size()) {
        m_strPath = path;
        m_time = file.lastModified();
        m_iSize = file.size();
        // A failed read is kept too: the null stays until one of the three changes.
        m_pSet = TemplateSetProjectReader().readTemplateSetProject(path);
    }
    return m_pSet.get();
}

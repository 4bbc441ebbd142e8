/*
 * Builds a tree of the folders between a root and the template sets found below it. populateNode()
 * starts at the node it is called on and uses child() to reuse a folder or add() to create it.
 * Parents own their children, and each child keeps a plain pointer back to its parent.
 */
#include "wizardfoldermodelnode.h"

#include "core/filepaths.h"
#include "project/templates.h"

#include <QDir>

#include <algorithm>

WizardFolderModelNode::WizardFolderModelNode(const QString &dirPath)
    : m_strDirPath(dirPath)
{}

WizardFolderModelNode *WizardFolderModelNode::at(int row) const
{
    return row >= 0 && row < childrenCount() ? m_lstChildren[row].get() : nullptr;
}

WizardFolderModelNode *WizardFolderModelNode::child(const QString &name) const
{
    const auto found = std::ranges::find(m_lstChildren, name, &WizardFolderModelNode::name);
    return found == m_lstChildren.end() ? nullptr : found->get();
}

void WizardFolderModelNode::populateNode()
{
    for (const QString &file : Templates::findTemplateSets(m_strDirPath)) {
        QStringList folders = FilePaths::pathBelow(m_strDirPath, file).split(u'/');
        folders.removeLast();
        WizardFolderModelNode *node = this;
        for (const QString &name : std::as_const(folders)) {
            // Ends the walk at the folder above the versions, so folders a, b and then a version
            // folder yield nodes for a and b only.
            if (Templates::isVersionFolder(name))
                break;
            WizardFolderModelNode *known = node->child(name);
            node = known ? known : node->add(name);
        }
    }
}

WizardFolderModelNode *WizardFolderModelNode::add(const QString &name)
{
    auto node = std::make_unique<WizardFolderModelNode>(QDir(m_strDirPath).filePath(name));
    node->m_pParent = this;
    // Read before the append, so the first child gets row 0 and at(row()) on the parent finds it
    // again.
    node->m_iRow = childrenCount();
    return m_lstChildren.emplace_back(std::move(node)).get();
}

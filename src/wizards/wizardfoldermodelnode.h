#pragma once

#include <QString>

#include <memory>
#include <vector>

/// A folder that leads to template sets.
class WizardFolderModelNode
{
public:
    explicit WizardFolderModelNode(const QString &dirPath);

    [[nodiscard]] QString dirPath() const { return m_strDirPath; }
    [[nodiscard]] QString name() const { return m_strDirPath.section(u'/', -1); }
    [[nodiscard]] const WizardFolderModelNode *parent() const { return m_pParent; }
    [[nodiscard]] int row() const { return m_iRow; }

    [[nodiscard]] int childrenCount() const { return int(m_lstChildren.size()); }
    // Null when there is no such child.
    [[nodiscard]] WizardFolderModelNode *at(int row) const;
    [[nodiscard]] WizardFolderModelNode *child(const QString &name) const;

    /// Adds the folders on the way to each template set, but not those of its versions.
    void populateNode();

private:
    WizardFolderModelNode *add(const QString &name);

    QString m_strDirPath;
    const WizardFolderModelNode *m_pParent = nullptr;
    std::vector<std::unique_ptr<WizardFolderModelNode>> m_lstChildren;
    int m_iRow = 0;
};

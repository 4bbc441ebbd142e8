#pragma once

#include "app/centralviews.h"

class ExtensionsDocument;
class TreeView;

/// The central view with the access rights, extensions and documentation of the selected node.
class ExtensionsView : public QObject
{
    Q_OBJECT

public:
    /// Whether the settings ask for any of the three.
    [[nodiscard]] static bool customExtensionsEnabled();

    ExtensionsView(const TreeView *tree, CentralViews *views, QObject *parent);

    [[nodiscard]] bool hasEdits() const;
    void setEnabled(bool enabled);
    /// Asks about the edits, and applies or drops them. False when the user cancels or they are
    /// refused.
    [[nodiscard]] bool checkDocument();
    /// The selected node, read afresh; nothing while another view is shown.
    void reload();

signals:
    void extensionsSaved();

private:
    void sltEntered(CentralViews::View view);
    void sltLeft();

    const TreeView *m_pTree;
    CentralViews *m_pViews;
    ExtensionsDocument *m_pDocument = nullptr;
};

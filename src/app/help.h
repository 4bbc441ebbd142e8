#pragma once

/// Commands of the Help menu.
class Help
{
public:
    static void sltHelpContents();
    static void sltHelpAbout();
    /// Enters the mode in which a click explains what is there, or leaves it.
    static void sltHelpWhatsThis();
};

/*
 * Gathers the feature switches as static functions, so callers need no object. The inline ones are
 * fixed when the program is built, while the others are answered from the settings at run time.
 * Some features have both: a constant for whether they exist, and a setting for whether they are
 * on.
 */
#pragma once

/// Decides which menu entries, pages and checks exist. Switches that the user can change are read
/// anew on every call.
class AvailableFeatures
{
public:
    // Being constexpr, these can also steer code at compile time; a change takes effect only after
    // everything that includes this header is rebuilt.
    [[nodiscard]] static constexpr bool havePublishModel() { return true; }
    [[nodiscard]] static constexpr bool haveNodeIdsExporter() { return true; }
    // The only one of these constants that is false.
    [[nodiscard]] static constexpr bool haveHtmlExporter() { return false; }
    // Stays true even when the user's setting turns isNodeAccessInfoEnabled() off.
    [[nodiscard]] static constexpr bool haveNodeAccessInfo() { return true; }
    [[nodiscard]] static constexpr bool haveSimpleExtensionView() { return true; }
    [[nodiscard]] static constexpr bool haveDocumentation() { return true; }
    [[nodiscard]] static constexpr bool haveViewDocumentation() { return true; }
    [[nodiscard]] static constexpr bool haveEditDocumentation() { return true; }
    [[nodiscard]] static constexpr bool haveSelectAdditionalReferences() { return true; }
    [[nodiscard]] static constexpr bool isSelectAdditionalReferencesEnabled() { return true; }

    [[nodiscard]] static bool haveUnion();
    [[nodiscard]] static bool haveOptionalFields();
    [[nodiscard]] static bool haveOptionSetTypes();
    [[nodiscard]] static bool isAutoDetectUnreferencedNodesEnabled();
    [[nodiscard]] static bool haveImportXmlFilesWithMultipleNamespaces();
    [[nodiscard]] static bool haveExportXmlFilesWithMultipleNamespaces();
    [[nodiscard]] static bool isNodeAccessInfoEnabled();
    [[nodiscard]] static bool isSimpleExtensionViewEnabled();
    [[nodiscard]] static bool isExtensionsViewEnabled();
    [[nodiscard]] static bool isDocumentationEnabled();
    [[nodiscard]] static bool isDocumentationMarkDownEnabled();
    [[nodiscard]] static bool isDocumentationCodegenerationDisabled();
};

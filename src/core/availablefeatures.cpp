/*
 * Answers which optional features are switched on by looking up a boolean setting by group and
 * key, with a default as the last argument. No answer is kept here, so two calls in a row can
 * differ when the settings change in between.
 */
#include "availablefeatures.h"

#include "core/quorvanesettings.h"

using namespace Qt::StringLiterals;
using namespace QuorvaneSettings;

// Shared by the switches whose keys are spelled out below; the others take group and key from
// QuorvaneSettings.
static const QString featureGroup = u"AvailableFeatures"_s;

bool AvailableFeatures::haveUnion()
{
    return checkBooleanSetting(featureGroup, u"Union"_s, false);
}

bool AvailableFeatures::haveOptionalFields()
{
    return checkBooleanSetting(featureGroup, u"OptionalFields"_s, false);
}

bool AvailableFeatures::haveOptionSetTypes()
{
    return checkBooleanSetting(featureGroup, u"OptionSetTypes"_s, false);
}

bool AvailableFeatures::isAutoDetectUnreferencedNodesEnabled()
{
    return checkBooleanSetting(featureGroup, u"AutoDetectUnreferencedNodes"_s, false);
}

bool AvailableFeatures::haveImportXmlFilesWithMultipleNamespaces()
{
    // Import and export have separate keys in one group, so either can be on without the other.
    return checkBooleanSetting(MultipleNamespaces_Group, MultipleNamespaces_ImportEnabled, false);
}

bool AvailableFeatures::haveExportXmlFilesWithMultipleNamespaces()
{
    return checkBooleanSetting(MultipleNamespaces_Group, MultipleNamespaces_ExportEnabled, false);
}

bool AvailableFeatures::isNodeAccessInfoEnabled()
{
    return checkBooleanSetting(NodeAccessInfo_Group, NodeAccessInfo_Enabled,
                               NodeAccessInfo_Enabled_Default);
}

bool AvailableFeatures::isSimpleExtensionViewEnabled()
{
    return checkBooleanSetting(SimpleExtensionsView_Group, SimpleExtensionsView_Enabled,
                               SimpleExtensionsView_Enabled_Default);
}

bool AvailableFeatures::isExtensionsViewEnabled()
{
    // Has no setting of its own: either of the two switches is enough, and the second is looked up
    // only when the first is off.
    return isNodeAccessInfoEnabled() || isSimpleExtensionViewEnabled();
}

bool AvailableFeatures::isDocumentationEnabled()
{
    return checkBooleanSetting(Documentation_Group, Documentation_Enabled,
                               Documentation_Enabled_Default);
}

bool AvailableFeatures::isDocumentationMarkDownEnabled()
{
    // Does not take isDocumentationEnabled() into account; a caller that depends on both must ask
    // both.
    return checkBooleanSetting(Documentation_Group, Documentation_MarkdownEnabled,
                               Documentation_MarkdownEnabled_Default);
}

bool AvailableFeatures::isDocumentationCodegenerationDisabled()
{
    // The sense is reversed: true means that something is left out.
    return checkBooleanSetting(Documentation_Group, Documentation_DisableCodegeneration,
                               Documentation_DisableCodegeneration_Default);
}

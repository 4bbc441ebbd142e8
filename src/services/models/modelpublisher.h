#pragma once

#include "services/models/modelpublishsettings.h"

/// Publishes a namespace: the Server's list of namespaces gets an object that describes it.
class ModelPublisher
{
public:
    [[nodiscard]] static bool isPublished(quint16 namespaceIndex);
    /// The model in which that object lies; the namespace itself when there is none.
    [[nodiscard]] static quint16 modelWithMetadata(quint16 namespaceIndex);
    /// What the namespace's object says; the defaults when it has none.
    [[nodiscard]] static ModelPublishSettings getSettings(quint16 namespaceIndex,
                                                          const ModelPublishSettings &defaults);
    /// Creates or updates the object. False when the base model lacks its place or its type.
    static bool publish(quint16 namespaceIndex, const ModelPublishSettings &settings);
    /// Before the namespace gets another URI: lets its object describe that one. Marks the
    /// object's model only when that is another one.
    static void changeNamespaceUri(quint16 namespaceIndex, const QString &uri);
};

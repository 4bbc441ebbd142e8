#include "modelpublisher.h"

#include "core/symbolicnamevalidator.h"
#include "core/trace.h"
#include "nodes/forwardreferences.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "services/instances/instantiator.h"
#include "services/models/modifiednamespaces.h"

using namespace Qt::StringLiterals;

static ZuVideNode *property(const ZuVideNode *object, const QString &name)
{
    return object->getProperty(UaQualifiedName(name, 0));
}

static bool describes(const ZuVideNode *object, quint16 namespaceIndex)
{
    if (object->nodeClass() != ZuVideNode::Object
        || !ZuVideNode::isTypeOrSubtype(object->typeDefinitionId(),
                                        BaseNodeId::NamespaceMetadataType)) {
        return false;
    }
    const ZuVideNode *uri = property(object, u"NamespaceUri"_s);
    return uri && uri->value() == UaValue(UaNodeId::namespaceUri(namespaceIndex));
}

static ZuVideNode *findNamespaceMetadataObject(quint16 namespaceIndex)
{
    const ZuVideNode *namespaces = ZuVideNode::findNode(BaseNodeId::Server_Namespaces);
    if (!namespaces)
        return nullptr;
    for (ZuVideNode *component : forwardTargets(namespaces, BaseNodeId::HasComponent)) {
        if (describes(component, namespaceIndex))
            return component;
    }
    return nullptr;
}

static ZuVideNode *createNamespaceMetadataObject(quint16 namespaceIndex)
{
    ZuVideNode *namespaces = ZuVideNode::findNode(BaseNodeId::Server_Namespaces);
    if (!namespaces)
        return nullptr;
    ZuVideNode *object
        = Instantiator::createInstance(namespaces, BaseNodeId::NamespaceMetadataType,
                                       namespaceIndex, false, BaseNodeId::HasComponent);
    if (!object)
        return nullptr;
    if (ZuVideNode *pattern = property(object, u"StaticStringNodeIdPattern"_s))
        pattern->setValueRank(-1);
    return object;
}

static UaValue identifierTypesValue(const QList<UaNodeId::IdentifierType> &types)
{
    UaValue value;
    if (!types.isEmpty())
        value.toListOfInt32(QList<qint32>(types.cbegin(), types.cend()));
    return value;
}

static UaValue rangesValue(const QList<UaNumericRange> &ranges)
{
    UaValue value;
    QStringList texts;
    for (const UaNumericRange &range : ranges)
        texts.append(range.toString());
    if (!texts.isEmpty())
        value.toListOfString(texts);
    return value;
}

bool ModelPublisher::isPublished(quint16 namespaceIndex)
{
    return findNamespaceMetadataObject(namespaceIndex) != nullptr;
}

quint16 ModelPublisher::modelWithMetadata(quint16 namespaceIndex)
{
    const ZuVideNode *object = findNamespaceMetadataObject(namespaceIndex);
    return object ? object->nodeId().namespaceIndex() : namespaceIndex;
}

ModelPublishSettings ModelPublisher::getSettings(quint16 namespaceIndex,
                                                 const ModelPublishSettings &defaults)
{
    ModelPublishSettings settings = defaults;
    const ZuVideNode *object = findNamespaceMetadataObject(namespaceIndex);
    if (!object)
        return settings;

    settings.setBrowseName(object->browseName().name());
    if (const ZuVideNode *date = property(object, u"NamespacePublicationDate"_s))
        settings.setDate(date->value().dateTime());
    if (const ZuVideNode *version = property(object, u"NamespaceVersion"_s))
        settings.setVersion(version->value().getString());
    if (const ZuVideNode *node = property(object, u"StaticNodeIdTypes"_s)) {
        QList<UaNodeId::IdentifierType> types;
        for (const qint32 type : node->value().listOfInt32())
            types.append(UaNodeId::IdentifierType(type));
        settings.setStaticNodeIdTypes(types);
    }
    if (const ZuVideNode *node = property(object, u"StaticNumericNodeIdRange"_s)) {
        QList<UaNumericRange> ranges;
        for (const QString &text : node->value().listOfString())
            ranges.append(UaNumericRange::fromString(text));
        settings.setNumericNodeIdRange(ranges);
    }
    if (const ZuVideNode *pattern = property(object, u"StaticStringNodeIdPattern"_s))
        settings.setStringNodeIdPattern(pattern->value().getString());
    return settings;
}

bool ModelPublisher::publish(quint16 namespaceIndex, const ModelPublishSettings &settings)
{
    const quint16 home = modelWithMetadata(namespaceIndex); // users can move them to another model
    if (!ModelLocking::createInstace()->canEditModel(home)) {
        Trace::writeLine(u"The metadata of %1 lie in the locked model %2"_s.arg(
                             UaNodeId::namespaceUri(namespaceIndex), UaNodeId::namespaceUri(home)),
                         Trace::Error);
        return false;
    }

    ZuVideNode *object = findNamespaceMetadataObject(namespaceIndex);
    if (!object)
        object = createNamespaceMetadataObject(namespaceIndex);
    if (!object) {
        Trace::writeLine(u"Namespaces cannot be published: the base model has no place for them"_s,
                         Trace::Error);
        return false;
    }

    object->setBrowseName(UaQualifiedName(settings.browseName(), home));
    object->setDisplayName(UaLocalizedText(settings.browseName(), UaLocalizedText::defaultLocale));
    const auto write = [object](const QString &name, const UaValue &value) {
        if (ZuVideNode *node = property(object, name))
            node->setValue(value);
    };
    const QString pattern = settings.stringNodeIdPattern();
    write(u"IsNamespaceSubset"_s, UaValue(false));
    write(u"NamespacePublicationDate"_s, UaValue(settings.date()));
    write(u"NamespaceUri"_s, UaValue(UaNodeId::namespaceUri(namespaceIndex)));
    write(u"NamespaceVersion"_s, UaValue(settings.version()));
    write(u"StaticNodeIdTypes"_s, identifierTypesValue(settings.staticNodeIdTypes()));
    write(u"StaticNumericNodeIdRange"_s, rangesValue(settings.numericNodeIdRange()));
    write(u"StaticStringNodeIdPattern"_s, pattern.isEmpty() ? UaValue() : UaValue(pattern));
    ModifiedNamespaces::createInstance()->namespaceMofified(home);
    return true;
}

void ModelPublisher::changeNamespaceUri(quint16 namespaceIndex, const QString &uri)
{
    ZuVideNode *object = findNamespaceMetadataObject(namespaceIndex);
    if (!object)
        return;
    if (const quint16 holder = object->nodeId().namespaceIndex(); holder != namespaceIndex)
        ModifiedNamespaces::createInstance()->namespaceMofified(holder);
    const QString oldUri = UaNodeId::namespaceUri(namespaceIndex);
    property(object, u"NamespaceUri"_s)->setValue(UaValue(uri));
    if (const UaLocalizedText name = object->displayName(); name.text() == oldUri)
        object->setDisplayName(UaLocalizedText(uri, name.locale()));
    if (const UaQualifiedName name = object->browseName(); name.name() == oldUri) {
        const QString symbolicName = object->symbolicName();
        object->setBrowseName(UaQualifiedName(uri, name.namespaceIndex()));
        if (symbolicName != SymbolicNameValidator().repalceInvalidChars(oldUri))
            object->setSymbolicName(symbolicName);
    }
}

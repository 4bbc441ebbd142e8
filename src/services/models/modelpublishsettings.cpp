#include "modelpublishsettings.h"

using namespace Qt::StringLiterals;

ModelPublishSettings ModelPublishSettings::defaultPublishSettings(quint16 namespaceIndex)
{
    ModelPublishSettings settings;
    settings.setBrowseName(UaNodeId::namespaceUri(namespaceIndex));
    settings.setVersion(u"1.0.0"_s);
    settings.setDate(QDateTime::currentDateTimeUtc());
    return settings;
}

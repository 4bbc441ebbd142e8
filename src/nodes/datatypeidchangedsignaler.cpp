/*
 * Passes a data type's change of NodeId on to the members that name it: follow() connects a
 * member, and changeDataTypeId() then rewrites each connected one that equals the old id.
 */
#include "datatypeidchangedsignaler.h"

DataTypeIdChangedSignaler *DataTypeIdChangedSignaler::s_pInstance = nullptr;

DataTypeIdChangedSignaler::DataTypeIdChangedSignaler(QObject *parent)
    : QObject(parent)
{}

DataTypeIdChangedSignaler *DataTypeIdChangedSignaler::createInstance()
{
    if (!s_pInstance)
        s_pInstance = new DataTypeIdChangedSignaler;
    return s_pInstance;
}

void DataTypeIdChangedSignaler::deleteInstance()
{
    delete s_pInstance;
    s_pInstance = nullptr;
}

void DataTypeIdChangedSignaler::follow(UaNodeId &dataTypeId, const QObject *owner)
{
    // The lambda holds a reference, so the id must live as long as the owner, whose destruction
    // ends the connection.
    connect(createInstance(), &DataTypeIdChangedSignaler::dataTypeIdChanged, owner,
            [&dataTypeId](const UaNodeId &oldId, const UaNodeId &newId) {
                if (dataTypeId == oldId)
                    dataTypeId = newId;
            });
}

void DataTypeIdChangedSignaler::changeDataTypeId(const UaNodeId &oldId, const UaNodeId &newId)
{
    emit dataTypeIdChanged(oldId, newId);
}

#include "moc_datatypeidchangedsignaler.cpp"

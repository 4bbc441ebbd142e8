#pragma once

#include "core/uanodeid.h"

#include <QObject>

/// Tells value editors that a data type got another NodeId.
class DataTypeIdChangedSignaler : public QObject
{
    Q_OBJECT

public:
    explicit DataTypeIdChangedSignaler(QObject *parent = nullptr);

    [[nodiscard]] static DataTypeIdChangedSignaler *createInstance();
    static void deleteInstance();
    /// Keeps a member of the owner up to date when the data type that it names gets another NodeId.
    static void follow(UaNodeId &dataTypeId, const QObject *owner);

    void changeDataTypeId(const UaNodeId &oldId, const UaNodeId &newId);

signals:
    void dataTypeIdChanged(const UaNodeId &oldDataTypeId, const UaNodeId &newDataTypeId);

private:
    static DataTypeIdChangedSignaler *s_pInstance;
};

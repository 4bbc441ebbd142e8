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

    void changeDataTypeId(const UaNodeId &oldId, const UaNodeId &newId);

signals:
    void dataTypeIdChanged(const UaNodeId &oldDataTypeId, const UaNodeId &newDataTypeId);

private:
    static DataTypeIdChangedSignaler *s_pInstance;
};

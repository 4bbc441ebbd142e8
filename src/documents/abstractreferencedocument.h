#pragma once

#include "documents/abstractnodedocument.h"

/// The document of a ReferenceType. One that is not abstract is symmetric or has an inverse name,
/// but not both: else OK is disabled.
class AbstractReferenceDocument : public AbstractNodeDocument
{
    Q_OBJECT

protected:
    explicit AbstractReferenceDocument(QWidget *parent);

    QString obstacle() const override;
    bool checkBeforeAccept() override;
};

#pragma once

#include "services/checks/consistencycheck.h"

#include <QDialog>
#include <QMap>

class QCheckBox;

/// Lets the user pick tests for one model. The log tells what they find.
class DialogConsistencyCheck : public QDialog
{
    Q_OBJECT

public:
    explicit DialogConsistencyCheck(quint16 namespaceIndex, QWidget *parent = nullptr,
                                    Qt::WindowFlags flags = {});

    /// Runs the tests in the order of their numbers.
    void accept() override;

private:
    void initLayout();

    quint16 m_iNamespaceIndex;
    QMap<ConsistencyCheck::ConsistencyTestCases, QCheckBox *> m_mapTests;
};

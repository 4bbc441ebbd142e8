#include "valueeditors.h"

#include "bench/measure.h"
#include "core/uaenumvaluetype.h"
#include "support/testproject.h"
#include "widgets/values/dialogwidgetvalue2.h"

#include <QCoreApplication>

static void benchEnumValues(int count)
{
    QList<UaEnumValueType> entries;
    for (int number = 0; number < count; ++number)
        entries.append({ number, UaLocalizedText(QString::number(number), {}), {} });
    const UaValue list(entries);

    QElapsedTimer timer;
    timer.start();
    DialogWidgetValue2 editor(BaseNodeId::EnumValueType, 1);
    editor.setValue(list);
    editor.show();
    QCoreApplication::processEvents();
    keep(editor.value());
    printLap(QByteArray("show and read back EnumValues: " + QByteArray::number(count)), timer);
}

void benchValueEditors()
{
    const TestProject project({ .installed = TestProject::companionModels() });
    QElapsedTimer timer;
    timer.start();
    for (const ZuVideNode *node : ZuVideNode::allNodes()) {
        if (node->nodeClass() != ZuVideNode::Variable)
            continue;
        DialogWidgetValue2 editor(node->dataTypeId(), node->valueRank());
        editor.setValue(node->value());
        keep(editor.value());
    }
    printLap("all official values through their editor", timer);

    for (const int count : { 2500, 10000 })
        benchEnumValues(count);
}

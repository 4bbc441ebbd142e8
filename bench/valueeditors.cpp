/*
 * Times the value editor by handing it values and reading them back. One pass takes the values of
 * all variables in the loaded models and does not show the editor; the other takes generated lists
 * of 2500 and 10000 entries and also shows and paints it.
 */
#include "bench/groups.h"
#include "bench/measure.h"
#include "core/uaenumvaluetype.h"
#include "support/testproject.h"
#include "widgets/values/dialogwidgetvalue2.h"

static void benchEnumValues(int count)
{
    QList<UaEnumValueType> entries;
    for (int number = 0; number < count; ++number)
        entries.append({ number, UaLocalizedText(QString::number(number), {}), {} });
    const UaValue list(entries);

    // The list is complete by now, so building it is not part of the time.
    const Stopwatch watch;
    DialogWidgetValue2 editor(BaseNodeId::EnumValueType, 1);
    editor.setValue(list);
    editor.show();
    paint();
    keep(editor.value());
    printTime(QByteArray("show and read back EnumValues: " + QByteArray::number(count)),
              watch.milliseconds());
}

void benchValueEditors()
{
    const TestProject project({ .installed = TestProject::companionModels() });
    std::puts("The editor of values");
    const Stopwatch watch;
    for (const ZuVideNode *node : ZuVideNode::allNodes()) {
        // Other node classes are passed over, variable types included.
        if (node->nodeClass() != ZuVideNode::Variable)
            continue;
        DialogWidgetValue2 editor(node->dataTypeId(), node->valueRank());
        editor.setValue(node->value());
        keep(editor.value());
    }
    printTime("all official values through their editor", watch.milliseconds());

    for (const int count : { 2500, 10000 })
        benchEnumValues(count);
}

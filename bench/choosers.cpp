#include "bench/choosers.h"

#include "app/browsetrees.h"
#include "bench/measure.h"
#include "dialogs/node/dialogaddadditionalreferences.h"
#include "dialogs/node/dialogaddoptional.h"
#include "dialogs/node/dialogaggregates.h"
#include "dialogs/node/dialogcheckchildren.h"
#include "dialogs/node/dialogoverride.h"
#include "services/instantiator.h"
#include "tests/support/testproject.h"
#include "widgets/choosers/dialogbrowsenodedoubleitalic.h"
#include "widgets/choosers/dialogbrowsenodeitalicabstract.h"
#include "widgets/choosers/dialogbrowseparent.h"
#include "widgets/choosers/dialogwidgettypedoubleitalic.h"
#include "widgets/choosers/typecompletermodel.h"

#include <QApplication>

using enum BaseNodeId;

static ZuVideNode *node(const UaNodeId &id)
{
    return ZuVideNode::findNode(id);
}

/// Until it is drawn, with a tree that is built anew.
template <typename Dialog, typename... Arguments>
static void measureOpening(const char *name, const Arguments &...arguments)
{
    measure(name, [&] {
        clearBrowseTrees();
        Dialog dialog(arguments...);
        dialog.show();
        QApplication::processEvents();
    });
}

static void benchWith(qsizetype nodes)
{
    const TestProject project({ .own = 1 });
    ZuVideNode *instance = nullptr;
    while (ZuVideNode::allNodes().size() < nodes) {
        instance = Instantiator::createInstance(
            node(ObjectsFolder), HistoricalDataConfigurationType, TestProject::own(), false, {});
    }
    std::printf("Choosing among %lld nodes\n", nodes);
    measure("  chooser on BaseObjectType", [] { DialogWidgetType{ node(BaseObjectType) }; });
    measure("  chooser on BaseVariableType", [] { DialogWidgetType{ node(BaseVariableType) }; });
    measure("  chooser on two roots", [] {
        DialogWidgetTypeDoubleItalic{ node(BaseDataVariableType), node(PropertyType) };
    });
    measure("  names to complete", [] {
        TypeCompleterModel().setRootNodes({ node(BaseObjectType), node(BaseVariableType) }, 1);
    });

    const quint16 limit = TestProject::own();
    ZuVideNode *alarmType = node({ 10368, 0 });
    measureOpening<DialogBrowseNode>("  browse dialog", node(BaseObjectType), limit);
    measureOpening<DialogBrowseNodeItalicAbstract>("  ... italic", node(BaseVariableType), limit);
    measureOpening<DialogBrowseNodeDoubleItalic>("  ... two roots", node(BaseDataVariableType),
                                                 node(PropertyType), limit);
    measureOpening<DialogBrowseParent>("  parent of a type", alarmType, nullptr, UaNodeId());
    measureOpening<DialogBrowseParent>("  parent of an instance", instance, nullptr, UaNodeId());
    measureOpening<DialogAddOptional>("  optional parts", alarmType, QList<UaBrowsePath>());
    measureOpening<DialogOverride>("  overrides", alarmType, QList<UaQualifiedName>());
    measureOpening<DialogCheckChildren>("  children", instance);
    measureOpening<DialogAggregates>("  aggregates", instance);
    measureOpening<DialogAddAdditionalReferences>("  additional references", instance);
    clearBrowseTrees();
}

void benchChoosers()
{
    benchWith(20'000);
    benchWith(60'000);
}

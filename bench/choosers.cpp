/*
 * Times the type choosers and the dialogs that browse nodes, all on the large project. Two
 * templates do the measuring: one makes and deletes a chooser, the other opens a dialog with empty
 * browse trees and waits until it is painted. The benchmarks only pick the nodes and pass them on
 * as constructor arguments. benchAll creates the project first, since the nodes are looked up in
 * it, and clears the browse trees before it goes.
 */
#include "app/browsetrees.h"
#include "bench/comparison.h"
#include "bench/groups.h"
#include "bench/largeproject.h"
#include "bench/measure.h"
#include "dialogs/node/dialogaddadditionalreferences.h"
#include "dialogs/node/dialogaddoptional.h"
#include "dialogs/node/dialogaggregates.h"
#include "dialogs/node/dialogcheckchildren.h"
#include "dialogs/node/dialogoverride.h"
#include "widgets/choosers/dialogbrowsenodedoubleitalic.h"
#include "widgets/choosers/dialogbrowsenodeitalicabstract.h"
#include "widgets/choosers/dialogbrowseparent.h"
#include "widgets/choosers/dialogwidgettypedoubleitalic.h"
#include "widgets/choosers/typecompletermodel.h"

using enum BaseNodeId;

namespace {

// The caller names only the chooser, and the types of the roots are deduced from the arguments.
// The chooser is a temporary, so its deletion is part of each measured round.
template <typename Chooser, typename... Roots>
double timeOfChooser(Roots... roots)
{
    return meanTimeOf([=] { keep(Chooser(roots...)); });
}

/// Until it is drawn, with a tree that is built anew.
template <typename Dialog, typename... Arguments>
double timeOfDialog(const Arguments &...arguments)
{
    // The trees are cleared inside the measured function, not before it. Otherwise only the first
    // repetition would start without them, and the mean would mix two different cases.
    return meanTimeOf([&] {
        clearBrowseTrees();
        Dialog dialog(arguments...);
        dialog.show();
        paint();
    });
}

void benchTypeChoosers(Comparison &figures)
{
    ZuVideNode *objectType = LargeProject::node(BaseObjectType);
    ZuVideNode *variableType = LargeProject::node(BaseVariableType);
    ZuVideNode *dataVariableType = LargeProject::node(BaseDataVariableType);
    ZuVideNode *propertyType = LargeProject::node(PropertyType);
    // The index of the own model is the upper bound for the browse dialogs as well as for the list
    // of names, so that both cover the same range of models.
    const quint16 limit = TestProject::own();

    figures.add("chooser on BaseObjectType", timeOfChooser<DialogWidgetType>(objectType));
    figures.add("chooser on BaseVariableType", timeOfChooser<DialogWidgetType>(variableType));
    figures.add("chooser on two roots",
                timeOfChooser<DialogWidgetTypeDoubleItalic>(dataVariableType, propertyType));
    // The bound is inclusive: types of the own model are offered along with those of the models
    // that have a lower index.
    const auto isBelowLimit
        = [limit](const ZuVideNode *type) { return type->nodeId().namespaceIndex() <= limit; };
    // The model is made anew for each repetition, so the figure holds the whole way from the two
    // roots to the finished list.
    const auto listNames = [&] {
        TypeCompleterModel().setRootNodes({ objectType, variableType }, isBelowLimit);
    };
    figures.add("names to complete", meanTimeOf(listNames));
    figures.add("browse object types", timeOfDialog<DialogBrowseNode>(objectType, limit));
    figures.add("browse variable types",
                timeOfDialog<DialogBrowseNodeItalicAbstract>(variableType, limit));
    figures.add("browse two roots",
                timeOfDialog<DialogBrowseNodeDoubleItalic>(dataVariableType, propertyType, limit));
}

void benchNodeDialogs(Comparison &figures)
{
    // Three kinds of nodes are compared below: a type from namespace 0, a single instance, and a
    // folder with very many children.
    ZuVideNode *alarmType = LargeProject::node(UaNodeId(10368, 0));
    ZuVideNode *pump = LargeProject::lastPump();
    ZuVideNode *folder = LargeProject::node(LargeProject::Signals);

    figures.add("parent of a type",
                timeOfDialog<DialogBrowseParent>(alarmType, nullptr, UaNodeId()));
    figures.add("parent of an instance",
                timeOfDialog<DialogBrowseParent>(pump, nullptr, UaNodeId()));
    figures.add("optional parts",
                timeOfDialog<DialogAddOptional>(alarmType, QList<UaBrowsePath>()));
    figures.add("overrides", timeOfDialog<DialogOverride>(alarmType, QList<UaQualifiedName>()));
    figures.add("children of an instance", timeOfDialog<DialogCheckChildren>(pump));
    figures.add("aggregates of an instance", timeOfDialog<DialogAggregates>(pump));
    figures.add("aggregates of a large folder", timeOfDialog<DialogAggregates>(folder));
    figures.add("additional references", timeOfDialog<DialogAddAdditionalReferences>(pump));
}

void benchAll(Comparison &figures)
{
    // The project lives until the function returns, longer than the node pointers that both groups
    // take from it.
    const LargeProject project(figures.nodes());
    benchTypeChoosers(figures);
    benchNodeDialogs(figures);
    // The trees are dropped while the project still exists, because its destructor runs only after
    // this line.
    clearBrowseTrees();
}

} // namespace

void benchChoosers()
{
    // benchAll runs once for each size and builds a project of that size each time.
    Comparison::print("Choosers and their dialogs", benchAll);
}

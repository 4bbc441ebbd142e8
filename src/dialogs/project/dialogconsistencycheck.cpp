/*
 * Offers a list of tests for one namespace and runs the chosen ones on OK. The table s_tests
 * drives it all: each row becomes a check box, and m_mapTests leads from the test case back to its
 * box. accept() walks that map, runs each test that is checked and writes the result to the log
 * before the dialog closes.
 */
#include "dialogconsistencycheck.h"

#include "core/trace.h"
#include "widgets/buttonrow.h"
#include "widgets/waitcursor.h"

#include <QCheckBox>
#include <QLabel>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

namespace {

// One row of the dialog: the text of the check box, what the log calls the test, the case to run
// and whether it is checked at the start.
struct Test
{
    const char *label;
    const char *name; ///< in the log
    ConsistencyCheck::ConsistencyTestCases testCase;
    bool isChosen;
};

// The rows stand in the order in which the dialog shows them. Labels are only marked for
// translation here, and tr() translates them when the boxes are made, so the context has to stay
// the name of the class. Each test case may appear once: as the key of m_mapTests, a second row
// with it would take the place of the first, whose box would then do nothing.
constexpr Test s_tests[] = {
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "Instances are congruent to types"), "Congruency",
      ConsistencyCheck::InstancesAreCongruent, true },
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "All types are inherited by the BaseTypes of UA"),
      "TypesAreInherited", ConsistencyCheck::TypesHaveBaseTypes, true },
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "All Type names are unique"), "UniqueTypeNames",
      ConsistencyCheck::NamesAreUnique, true },
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "ReferenceTypes are valid"), "References",
      ConsistencyCheck::ReferenceTypesExist, false },
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "DataTypes of Variables are valid"),
      "VariableDataTypes", ConsistencyCheck::DataTypesAreValid, false },
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "Values have suitable types"), "VariableValues",
      ConsistencyCheck::ValuesFitDataTypes, false },
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "All Types are strongly typed"), "StronglyTyping",
      ConsistencyCheck::TypesAreStronglyTyped, false },
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "Names are not empty"), "NoEmptyNames",
      ConsistencyCheck::NamesAreNotEmpty, false },
    { QT_TRANSLATE_NOOP("DialogConsistencyCheck", "All Variables have values"), "VariableValues",
      ConsistencyCheck::VariablesHaveValues, false },
};

constexpr const char *s_nameProperty = "Name";

} // namespace

DialogConsistencyCheck::DialogConsistencyCheck(quint16 namespaceIndex, QWidget *parent,
                                               Qt::WindowFlags flags)
    : QDialog(parent, flags)
    , m_iNamespaceIndex(namespaceIndex)
{
    initLayout();
}

void DialogConsistencyCheck::initLayout()
{
    setWindowTitle(tr("Check Consitency"));
    setWindowFlag(Qt::WindowContextHelpButtonHint, false);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(tr("Select tests")));
    for (const Test &test : s_tests) {
        auto *box = new QCheckBox(tr(test.label));
        // The log name travels with the box, because accept() sees only the map and not the table.
        box->setProperty(s_nameProperty, QString::fromLatin1(test.name));
        box->setChecked(test.isChosen);
        layout->addWidget(box);
        m_mapTests.insert(test.testCase, box);
    }
    addButtonRow(this, layout);
}

void DialogConsistencyCheck::accept()
{
    // The tests run one after the other within this call, so the cursor shows the wait until the
    // last one is done.
    const WaitCursor cursor;
    for (auto test = m_mapTests.cbegin(); test != m_mapTests.cend(); ++test) {
        const QCheckBox *box = test.value();
        if (!box->isEnabled() || !box->isChecked())
            continue;
        // A new string for each test keeps the findings of one out of the log entry of the next.
        QString findings;
        const bool isSound = ConsistencyCheck::start(m_iNamespaceIndex, test.key(), findings);
        const QString result = isSound ? u"Test %1 succedded."_s : u"Test %1 failed"_s;
        Trace::writeLine(result.arg(box->property(s_nameProperty).toString()), Trace::Info);
        if (!isSound)
            Trace::write(findings, Trace::Info);
    }
    QDialog::accept();
}

#include "moc_dialogconsistencycheck.cpp"

/*
 * Builds the form: five pages in a tool box inside a scroll area, with a notice above and the
 * buttons below. Each page method creates its fields and passes them to addRow(), which registers
 * them for showing, hiding and restoring; tables and buttons are registered without a row. Signals
 * are connected once all fields exist, because connectFields() touches fields of several pages.
 * Documents adjust the finished form later through the methods in the other half of the class.
 */
#include "core/symbolicnamevalidator.h"
#include "documents/formfields.h"
#include "widgets/fields/dialogwidgetnumericvalues.h"
#include "widgets/fieldstyle.h"

#include <QFormLayout>
#include <QLabel>
#include <QScrollArea>

// How the form is built.

namespace {

constexpr int smallestLabelWidth = 100;
constexpr int smallestFieldWidth = 300;
constexpr int largestFieldWidth = 640;

QFormLayout *newPage()
{
    // The layout sits on a new widget, and parentWidget() is how the page methods get that widget
    // back.
    auto *page = new QFormLayout(new QWidget);
    // Fields widen with the form, up to the maximum that addRow() sets.
    page->setFieldGrowthPolicy(QFormLayout::AllNonFixedFieldsGrow);
    page->setLabelAlignment(Qt::AlignLeft);
    return page;
}

DialogWidgetTypeDoubleItalic *newChooser(const UaNodeId &root, const UaNodeId &secondRoot = {})
{
    return new DialogWidgetTypeDoubleItalic(ZuVideNode::findNode(root),
                                            ZuVideNode::findNode(secondRoot));
}

} // namespace

NodeForm::NodeForm(QWidget *parent)
    : QWidget(parent)
    , toolBox(new DuzaToolBox)
    , m_pNotice(new QLabel)
    , m_pScrollArea(new QScrollArea)
{
    // The order matters: createAttributesPage() reads dataType, which createTypePage() has made.
    // The calls follow the Page enum, while the numbers are separate priorities for the tool box.
    addPage(ParentPage, tr("Parent"), 5, createParentPage());
    addPage(TypePage, tr("Type"), 1, createTypePage());
    addPage(AttributesPage, tr("Additional Attributes"), 4, createAttributesPage());
    addPage(ChildrenPage, tr("Children"), 2, createChildrenPage());
    addPage(ReferencesPage, tr("References"), 3, createReferencesPage());
    // Needs the labels of all pages, so it cannot run earlier.
    alignLabels();

    // All pages together are higher than small screens.
    m_pScrollArea->setFrameShape(QFrame::NoFrame);
    // Lets the tool box take the width of the area; otherwise it would keep its own size and the
    // fields would not grow.
    m_pScrollArea->setWidgetResizable(true);
    m_pScrollArea->setFocusPolicy(Qt::NoFocus);
    m_pScrollArea->setWidget(toolBox);
    m_pNotice->setObjectName("notice");
    m_pNotice->setWordWrap(true);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pNotice);
    layout->addWidget(m_pScrollArea);
    layout->addLayout(createButtonRow());

    // Comes after createButtonRow() and all pages, when every field it uses has been created.
    connectFields();
    // An empty text hides the label, so the form starts without a gap at the top.
    showNotice({});
    readToolBoxSettings();
    // Connected after the first reading, so from now on a page that is opened or closed is saved.
    connect(toolBox, &DuzaToolBox::visiblePagesChanged, this, &NodeForm::writeToolBoxSettings);
}

QWidget *NodeForm::createParentPage()
{
    QFormLayout *page = newPage();
    page->parentWidget()->setWhatsThis(
        tr("This tab contains information about the parent of new/current node"));
    addRow(page, tr("Name"), parentNode = new DialogWidgetParent, "parentNode",
           tr("Name of the parent node"));
    // Just a start: documents replace these roots with setRoots() to suit the node's class.
    referenceType = newChooser(BaseNodeId::Aggregates, BaseNodeId::Organizes);
    addRow(page, tr("Reference"), referenceType, "referenceType",
           tr("Reference type from the parent node to the new/current node"));
    return page->parentWidget();
}

QWidget *NodeForm::createTypePage()
{
    QFormLayout *page = newPage();
    addRow(page, tr("NodeClass"), nodeClass = new DialogWidgetNodeClass, "nodeClass",
           tr("NodeClass of the new/current node"));
    // setTypeEnabled() leaves this field out, so enabling the page does not open it. The class is
    // shown through setNodeClass().
    nodeClass->setEnabled(false);
    addRow(page, tr("Namespace"), nodeNamespace = new DialogWidgetNamespace, "nodeNamespace",
           tr("Namespace of the new node\nThe namespace specifies the model in which the node and "
              "its children are saved"));
    addRow(page, tr("Name"), name = new QLineEdit, "name",
           tr("Helper field to set the display name and browse name of the new/current node in one "
              "step.\nThe name will aslo be the symbolic name in the xml file and will be used for "
              "code generation.\nIf the text is shown in the color red, the name is not a valid "
              "symbolicname."));
    typeDefinition = newChooser(BaseNodeId::BaseObjectType);
    addRow(page, tr("Type Definition"), typeDefinition, "typeDefinition",
           tr("Type Definition of the new/current node.\nModifying the Type Definition has effect "
              "on the nodes' children."));
    addRow(page, tr("Modelling Rule"), modellingRule = new DialogWidgetModellingRule,
           "modellingRule", tr("Modelling Rule of the new/current node."));
    // The value field on the attributes page starts with this chooser's type.
    addRow(page, tr("Data Type"), dataType = newChooser(BaseNodeId::BaseDataType), "dataType",
           tr("Data Type of the new/current node."));
    addTypeOptions(page);
    addTypeButtons(page);
    return page->parentWidget();
}

void NodeForm::addTypeOptions(QFormLayout *page)
{
    // Shared by the help of both fields below, which insert it for %1.
    const QString symmetry
        = tr("If a ReferenceType is symmetric, the InverseName Attribute shall be omitted. If the "
             "ReferenceType is non-symmetric and not abstract, the InverseName Attribute shall be "
             "set.");
    addRow(page, tr("IsAbstract"), isAbstract = new QCheckBox, "isAbstract",
           tr("Check the box if the new type should be abstract"));
    addRow(page, tr("Add VariableType"), addVariableType = new QCheckBox, "addVariableType",
           tr("Check the box to add a VariableType and a DataType"));
    addRow(page, tr("Is Union"), isUnion = new QCheckBox, "isUnion",
           tr("Check the box to add a union"));
    addRow(page, tr("InverseName"), inverseName = new DialogWidgetLocalizedText, "inverseName",
           tr("InverseName of the ReferenceType.\n%1").arg(symmetry));
    addRow(page, tr("Symmetric"), symmetric = new QCheckBox, "symmetric",
           tr("Check the box if the ReferenceType is symmetric.\n%1").arg(symmetry));
    // setNodeClass() brings back InverseName and Symmetric for a ReferenceType. It does not touch
    // the other two, which a document has to show itself.
    setRowsVisible({ addVariableType, isUnion, inverseName, symmetric }, false);
}

void NodeForm::addTypeButtons(QFormLayout *page)
{
    const QString optional = tr("Select optional components");
    optionalButton = createButton(optional, "optionalButton", optional);
    optionalButton->setWhatsThis(tr("Select (and add) optional components\nClick this button to "
                                    "open a dialog to select optionalcomponents."));
    const QString placeholder = tr("Select Placeholder components");
    placeholderButton = createButton(placeholder, "placeholderButton", placeholder);
    placeholderButton->setWhatsThis(
        tr("Select (and add) Placeholder components\nClick this button to open a dialog to select "
           "components, that can occurr 0...n or 1...n times"));
    overrideButton
        = createButton(tr("Override"), "overrideButton",
                       tr("Opens a dialog to select components and properties of parent types"));

    // The three buttons share one row without a label. They are not in m_mapPages, so
    // setRowVisible() can hide one and leave its neighbours.
    auto *row = new QHBoxLayout;
    for (QPushButton *button : { optionalButton, placeholderButton, overrideButton })
        row->addWidget(button);
    // Keeps the buttons at the left edge, at their own width.
    row->addStretch();
    page->addRow(row);
    // Hidden from the start; the override button stays visible until setNodeClass() or a document
    // hides it.
    setRowsVisible({ optionalButton, placeholderButton }, false);
}

QWidget *NodeForm::createAttributesPage()
{
    QFormLayout *page = newPage();
    addRow(page, tr("NodeId"), nodeId = new DialogWidgetNodeIdIdentifier, "nodeId",
           tr("NodeId of the new/current node.\nIf this attribute is not set, the Quorvane will "
              "use a numeric node id.\nNote that for other identifier types than numeric the "
              "generated code may not compile or work well."));
    // The same setting is asked again in setTypeEnabled(), so the field is closed from the start
    // if the user may not type NodeIds.
    nodeId->setEnabled(isNodeIdEditable());
    addRow(page, tr("DisplayName"), displayName = new DialogWidgetLocalizedText, "displayName",
           tr("Display Name of the new/current node.\nClients should use this attribute to display "
              "the name of the node."));
    addRow(page, tr("BrowseName"), browseName = new DialogWidgetQualifiedName, "browseName",
           tr("Browse Name of the new/current node.\nA non-localized human-readable name of the "
              "node."));
    addRow(page, tr("Description"), description = new DialogWidgetLocalizedText, "description",
           tr("Optional attribute to explain the meaning of a node."));
    addRow(page, tr("EventNotifier"), eventNotifier = new DialogWidgetEventNotifier(0),
           "eventNotifier",
           tr("This value indicates if the node can be used to subscribe to events."));
    addVariableAttributes(page);
    return page->parentWidget();
}

void NodeForm::addVariableAttributes(QFormLayout *page)
{
    // The bits for reading (1) and writing (2) the current value, 1 + 2 = 3.
    constexpr quint32 readAndWrite = 3;
    // Reads dataType, so the type page has to exist by now. The rank of -1 stands for Scalar.
    addRow(page, tr("Value"), value = new DialogWidgetValue2(dataType->nodeId(), -1), "value",
           tr("The value of the new/current node. Type of the value is defined by the Data Type "
              "attribute"));
    addRow(page, tr("ValueRank"), valueRank = new DialogWidgetValueRank, "valueRank",
           tr("The ValueRank describes whether the value attribute is an array and how many "
              "dimensions the array has.\nTo keeps things simple you can only choose between "
              "Scalar and Array"));
    addRow(page, tr("ArrayDimensions"), arrayDimensions = new DialogWidgetArrayDimensions,
           "arrayDimensions",
           tr("ArrayDimensions describes the length of each dimension.\ne.g. 16;5;13 for a 3 "
              "dimensional array with length of 16, 5 and 13 elements."));
    addRow(page, tr("AccessLevel"), accessLevel = new DialogWidgetAccessLevel(readAndWrite),
           "accessLevel", tr("The AccessLevel indicates how a Variable can be accessed."));
    // Both masks begin as read and write, so at the start the user's level is no narrower than the
    // general one.
    userAccessLevel = new DialogWidgetUserAccessLevel(readAndWrite, readAndWrite);
    addRow(page, tr("UserAccessLevel"), userAccessLevel, "userAccessLevel",
           tr("The AccessLevel indicates how a Variable can be accessed taking user rights into "
              "account."));
    addRow(page, tr("Historizing"), historizing = new QCheckBox, "historizing",
           tr("The Historizing attribute indicates whether the Server is actively collecting data "
              "for the history of the Variable"));
    // Held as a QLineEdit, which lets connectFields() treat it like the name field.
    addRow(page, tr("MinimumSamplingInterval"),
           minimumSamplingInterval = new DialogWidgetNumericValues(UaValue::Double, -1),
           "minimumSamplingInterval",
           tr("The MinimumSamplingInterval Attribute indicates how \"current\" the Value ofthe "
              "Variable will be kept. It specifies (in milliseconds) how fast the servercan "
              "reasonably sample the value for changes.\nA MinimumSamplingInterval of 0 indicates "
              "that the server is to monitor the item continuously. A MinimumSamplingInterval of "
              "-1 means indeterminate."));
}

QWidget *NodeForm::createChildrenPage()
{
    childrenTable = new ChildrenTable;
    childrenTable->setObjectName("childrenTable");
    childrenTable->setWindowTitle(tr("Children"));
    childrenTable->setWhatsThis(tr("Add/Remove children for the node"));
    // Added by hand, as addRow() is not used here. restoreStartState() can thus enable the table
    // again after a document disabled it. Having no entry in m_mapPages, it gets no title from
    // withTitle().
    m_lstFields.append(childrenTable);

    auto *page = new QWidget;
    page->setWindowTitle(tr("Children"));
    childrenLayout = new QVBoxLayout(page);
    // The table reaches the edges of the page, without the usual margins of a layout.
    childrenLayout->setContentsMargins({});
    childrenLayout->addWidget(childrenTable);
    return page;
}

QWidget *NodeForm::createReferencesPage()
{
    referencesTable = new ReferencesTable;
    referencesTable->setObjectName("referencesTable");
    referencesTable->setWindowTitle(tr("References"));
    referencesTable->setWhatsThis(
        tr("Add/Remove affitional references to the new/current node.\nOnly references to already "
           "existing nodes can be added.\nHiearachical references, HasTypeDefinition and "
           "HasModellingRule references have not to added here."));
    // Registered like the children table, since documents disable both for locked models.
    m_lstFields.append(referencesTable);

    auto *page = new QWidget; // folding hides the page, and leaves the table's state alone
    auto *layout = new QVBoxLayout(page);
    layout->setContentsMargins({});
    layout->addWidget(referencesTable);
    return page;
}

QLayout *NodeForm::createButtonRow()
{
    addSubtypeButton = createButton(
        tr("Add Subtype"), "addSubtypeButton",
        tr("Saves the current node type and opens a document to a subtype of the current type"));
    addOptionSetButton = createButton(
        tr("Add OptionSet Type"), "addOptionSetButton",
        tr("Saves the current node type and opens a document for a new OptionSet type"));
    // Hidden directly, as the button has no row. Documents that offer it have to show it.
    addOptionSetButton->hide();

    auto *row = new QHBoxLayout;
    row->addWidget(addSubtypeButton);
    row->addWidget(addOptionSetButton);
    // Separates the buttons that add types, on the left, from OK and Cancel on the right.
    row->addStretch();
    row->addWidget(okButton = createButton(tr("OK"), "okButton"));
    row->addWidget(cancelButton = createButton(tr("Cancel"), "cancelButton"));
    // A click on them leaves a cell open, so that its text can be checked.
    for (QPushButton *button : { addSubtypeButton, okButton })
        button->setFocusPolicy(Qt::TabFocus);
    return row;
}

void NodeForm::addPage(Page page, const QString &title, int priority, QWidget *content)
{
    DuzaToolBoxPageSettings settings;
    settings.setType(page);
    settings.setTitle(title);
    settings.setPriorirty(priority);
    settings.setWidget(content);
    // Set for the two pages that hold a table; pages made of form rows leave it off.
    settings.setForbidsStretch(page == ChildrenPage || page == ReferencesPage);
    toolBox->addPage(settings);
}

void NodeForm::addRow(QFormLayout *page, const QString &label, QWidget *field,
                      const char *objectName, const QString &help)
{
    // The label is created by this call from the text, so labelForField() finds it from here on.
    // withTitle() relies on it being a QLabel.
    page->addRow(label, field);
    page->labelForField(field)->setWhatsThis(help);
    field->setWhatsThis(help);
    field->setObjectName(objectName);
    // A check box keeps its natural size. Other fields stay between 300 and 640 pixels: with 900
    // available, a field ends at 640.
    if (!qobject_cast<QCheckBox *>(field)) {
        field->setMinimumWidth(smallestFieldWidth);
        field->setMaximumWidth(largestFieldWidth);
    }
    // Both registrations are needed: the list serves restoreStartState(), and the map serves
    // setRowVisible(), withTitle() and alignLabels().
    m_lstFields.append(field);
    m_mapPages.insert(field, page);
}

QPushButton *NodeForm::createButton(const QString &text, const char *objectName,
                                    const QString &help)
{
    // The form is the parent from the start, so the button is owned even before a layout takes it.
    auto *button = new QPushButton(text, this);
    button->setObjectName(objectName);
    button->setToolTip(help);
    button->setWhatsThis(help);
    // Goes into the list but not into the map, so its state is restored while setRowVisible()
    // treats it as a plain widget.
    m_lstFields.append(button);
    return button;
}

/// The fields of all pages start at one edge, whichever rows are shown.
void NodeForm::alignLabels()
{
    // Each page has a layout of its own that would align its labels alone. The first loop finds
    // the widest label, the second gives that width to all. With hints of 80 and 130 the width
    // goes from 100 to 130, and both labels get 130.
    QList<QWidget *> labels;
    int width = smallestLabelWidth;
    for (auto row = m_mapPages.cbegin(); row != m_mapPages.cend(); ++row) {
        labels.append(row.value()->labelForField(row.key()));
        width = qMax(width, labels.last()->sizeHint().width());
    }
    for (QWidget *label : std::as_const(labels))
        label->setMinimumWidth(width);
}

void NodeForm::connectFields()
{
    // Takes any field with any of its signals and passes it on as edited(), which has no
    // arguments, so those of the signal are dropped.
    const auto edits
        = [this](auto *field, auto signal) { connect(field, signal, this, &NodeForm::edited); };
    // parentChanged has overloads; this picks the one without arguments.
    edits(parentNode, qOverload<>(&DialogWidgetParent::parentChanged));
    edits(nodeClass, &DialogWidgetNodeClass::nodeClassChanged);
    edits(nodeId, &AbstractWidgetNodeIdentifier::identifierChanged);
    edits(browseName, &DialogWidgetQualifiedName::textEdited);
    edits(browseName, &DialogWidgetQualifiedName::sigNamespaceIndexChanged);
    edits(value, &DialogWidgetValue2::valueChanged);
    edits(arrayDimensions, &DialogWidgetArrayDimensions::sigArrayDimensionsChanged);
    // Combo boxes also emit this when the program sets the index, so filling the form can raise
    // edited().
    edits(modellingRule, &QComboBox::currentIndexChanged);
    edits(valueRank, &QComboBox::currentIndexChanged);
    edits(eventNotifier, &DialogWidgetMask::sigMaskChanged);
    edits(accessLevel, &DialogWidgetMask::sigMaskChanged);
    edits(userAccessLevel, &DialogWidgetMask::sigMaskChanged);
    for (auto *field : { referenceType, typeDefinition, dataType })
        edits(field, &DialogWidgetType::sigNodeIdChanged);
    // textChanged comes for setText() too, unlike QLineEdit's textEdited, so showAttributes() sets
    // it off for both fields.
    for (auto *field : { name, minimumSamplingInterval })
        edits(field, &QLineEdit::textChanged);
    for (auto *field : { displayName, description, inverseName })
        edits(field, &DialogWidgetLocalizedText::textEdited);
    // clicked is not emitted by setChecked(), so filling the form from a node leaves these silent.
    for (auto *field : { isAbstract, addVariableType, isUnion, symmetric, historizing })
        edits(field, &QCheckBox::clicked);

    // Uses textChanged, so that a name loaded from a node is coloured as well as a typed one.
    // Being connected after the loop above, it runs once edited() has gone out for the same
    // change.
    connect(name, &QLineEdit::textChanged, this, [this](const QString &text) {
        const int result = SymbolicNameValidator().validate(text);
        // Any name is taken: the red one gets a symbolic name that is repaired.
        FieldStyle::setTextColor(name, result == SymbolicNameValidator::Valid ? QColor() : Qt::red);
    });
}

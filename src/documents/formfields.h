#pragma once

// The form with the classes of all its fields, for the documents that work with them.

#include "documents/childrentable.h"
#include "documents/nodeform.h"
#include "documents/referencestable.h"
#include "widgets/choosers/dialogwidgetparent.h"
#include "widgets/choosers/dialogwidgettypedoubleitalic.h"
#include "widgets/duzatoolbox.h"
#include "widgets/fields/dialogwidgetaccesslevel.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/fields/dialogwidgeteventnotifier.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetmodellingrule.h"
#include "widgets/fields/dialogwidgetnamespace.h"
#include "widgets/fields/dialogwidgetnodeclass.h"
#include "widgets/fields/dialogwidgetnodeididentifier.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/fields/dialogwidgetuseraccesslevel.h"
#include "widgets/fields/dialogwidgetvaluerank.h"
#include "widgets/values/dialogwidgetvalue2.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QPushButton>

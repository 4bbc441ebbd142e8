/*
 * Supplies the mask dialog with a title and the names of the bits of a WriteMask.
 */
#include "dialogwritemask.h"

using namespace Qt::StringLiterals;

// The labels stand in the bit order of the OPC UA WriteMask, from AccessLevel at bit 0 to
// ValueForVariableType at bit 21, so a new or moved label would shift the names after it.
static QStringList writeMaskLabels()
{
    return { u"AccessLevel"_s,
             u"ArrayDimesions"_s,
             u"BrowseName"_s,
             u"ContainsNoLoops"_s,
             u"DataType"_s,
             u"Description"_s,
             u"DisplayName"_s,
             u"EventNotifier"_s,
             u"Executable"_s,
             u"Historizing"_s,
             u"InverseName"_s,
             u"IsAbstract"_s,
             u"MinimumSamplingInterval"_s,
             u"NodeClass"_s,
             u"NodeId"_s,
             u"Symmetric"_s,
             u"UserAccessLevel"_s,
             u"UserExecutable"_s,
             u"UserWriteMask"_s,
             u"ValueRank"_s,
             u"WriteMask"_s,
             u"ValueForVariableType"_s };
}

DialogWriteMask::DialogWriteMask(quint32 mask, QWidget *parent)
    : DialogMask(u"WriteMask"_s, writeMaskLabels(), mask, parent)
{}

#include "moc_dialogwritemask.cpp"

#pragma once

#include "core/uanodeid.h"

#include <QList>

// What a NodeSet file leaves out, and its reader puts back.

inline const UaNodeId g_defaultDataTypeId = BaseNodeId::BaseDataType;
inline constexpr int g_iDefaultValueRank = -1;
inline constexpr quint8 g_uiDefaultAccessLevel = 1;
inline constexpr double g_dDefaultSamplingInterval = 0.0;
inline constexpr bool g_bDefaultHistorizing = false;
inline constexpr bool g_bDefaultExecutable = true;
inline constexpr bool g_bDefaultUserExecutable = true;
inline constexpr bool g_bDefaultSymmetric = false;
inline constexpr bool g_bDefaultContainsNoLoops = false;
inline constexpr bool g_bDefaultIsAbstract = false;
inline constexpr quint32 g_uiWriteMaskDefault = 0;
inline constexpr quint32 g_uiUserWriteMaskDefault = 0;

// References of these types are written at one of their ends only.
inline const QList<UaNodeId> g_lstExcludeForward = { BaseNodeId::HasSubtype };
inline const QList<UaNodeId> g_lstExcludeInverse
    = { BaseNodeId::HasTypeDefinition, BaseNodeId::HasModellingRule, BaseNodeId::HasModelParent };

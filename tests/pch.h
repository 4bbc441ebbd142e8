// Precompiled for speed only: every file still includes what it uses.
#include "../src/pch.h"

#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

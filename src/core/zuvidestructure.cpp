/*
 * Gives an empty structure the private data that sharedEmpty() returns.
 */
#include "zuvidestructure.h"

ZuVideStructure::ZuVideStructure()
    : m_pPrivate(sharedEmpty<ZuVideStructurePrivate>())
{}

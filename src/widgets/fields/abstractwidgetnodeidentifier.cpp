#include "abstractwidgetnodeidentifier.h"

#include "moc_abstractwidgetnodeidentifier.cpp"

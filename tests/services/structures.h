#pragma once

// For programs outside this repository that test its classes, and know the former place of this one.
#include "services/datatypes/structures.h"

#pragma once

/// Deleting a folder of thousands of nodes, and a data type with hundreds of subtypes.
void benchDeletion();

#pragma once

/// Long lists and all official values in the editor of a variable's value.
void benchValueEditors();

#pragma once

/// What commands for a whole model cost: compressing its NodeIds, renaming and deleting a role.
void benchModelCommands();

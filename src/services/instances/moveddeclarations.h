#pragma once

/// After the file of a lower model was changed elsewhere: a part whose declaration has another
/// place in its type by now goes there, with all that was entered in it, if the declaration still
/// has its class. What is missing on the way there is made. Where something was entered in both
/// places, both stay, and so does what would lose an entered value there.
void followMovedDeclarations();

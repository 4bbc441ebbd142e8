#pragma once

/// After any models were loaded, and connected with the others: says what they lack, and makes what
/// had to wait for them.
void completeLoadedModels();

/// Forgets all models with everything that is kept for them, as when a project is closed. The
/// project itself and whatever shows nodes go first.
void clearLoadedModels();

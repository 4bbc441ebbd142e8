#pragma once

/// Forgets all models with everything that is kept for them, as when a project is closed. The
/// project itself and whatever shows nodes go first.
void clearLoadedModels();

#pragma once

/// A type that gets a new part, which thousands of instances follow.
void benchInstances();

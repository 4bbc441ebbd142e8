/*
 * Declares the entry point for timing the code generation.
 */
#pragma once

void benchGeneration();

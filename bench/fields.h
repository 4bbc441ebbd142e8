/*
 * Declares the entry point for timing the attribute and value editors.
 */
#pragma once

void benchFields();

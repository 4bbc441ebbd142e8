/*
 * Declares the entry point for timing the data type documents.
 */
#pragma once

void benchDataTypes();

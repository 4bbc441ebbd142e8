/*
 * Declares the entry point for timing the address space alone.
 */
#pragma once

void benchAddressSpace();

/*
 * Declares the entry point for timing choosers and browsing dialogs.
 */
#pragma once

void benchChoosers();

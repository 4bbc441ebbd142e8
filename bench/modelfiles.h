/*
 * Gives the bench program its entry to the model file timings.
 */
#pragma once

void benchModelFiles();

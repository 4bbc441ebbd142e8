/*
 * Declares the entry point for timing the node documents.
 */
#pragma once

void benchDocumentFrame();

/*
 * Times opening node documents and renaming children in a large project.
 */
#pragma once

void benchNodeDocuments();

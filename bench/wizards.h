/*
 * Times a new project from the wizard to its reopening.
 */
#pragma once

void benchWizards();

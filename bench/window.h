/*
 * Times the main window with a large project.
 */
#pragma once

void benchWindow();

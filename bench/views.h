/*
 * Times the graphical view and the attributes of large nodes.
 */
#pragma once

void benchViews();

/*
 * Times comparing node ids and copying values.
 */
#pragma once

void benchValues();

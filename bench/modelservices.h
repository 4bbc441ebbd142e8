#pragma once

/// Models that come and go below thirty others.
void benchModelServices();

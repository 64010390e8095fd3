// Counts what endless runs bring, and how soon it comes again.
#pragma once
#include <vector>

// Builds ten minutes of road in each world with each seed, without playing them, and prints averages for each minute.
bool MeasureEndless(const std::vector<int>& seeds);

// Counts flashes of light, as fast ones can cause fits. A flash is a change of brightness by a tenth of white, and back. Coins that
// scroll past count as well, so it is meant for screens, not for a run.
#pragma once
#include "engine/draw/draw.h"
#include <array>
#include <deque>

class FlashMeter {
public:
    static constexpr int Safe = 3;                        // flashes in a second
    void Add(const Picture& picture, double seconds);
    int Most() const { return _most; }                    // how often at least a quarter of the picture flashed within one second
    double MostAt() const { return _mostAt; }
private:
    static constexpr int Columns = 32, Rows = 18;
    struct Part {
        float low = 1, high = 0;                          // since the last turn
        int direction = 0;                                // 1: it gets brighter. -1: darker
        std::deque<double> turns;                         // of the last second
        void Add(float brightness, double seconds);
    };
    std::array<Part, size_t(Columns * Rows)> _parts;
    int _most = 0;
    double _mostAt = 0;
};

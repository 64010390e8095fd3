// File format of a texture atlas that the build makes. Colours are premultiplied and rows go from top to bottom. The file consists of
// strips of rows, each with its packed size (an int of four bytes) and an LZ4 block, which can be read fast and with little memory.
#pragma once
#include <algorithm>
#include <cstddef>
#include <cstdint>

// Calls `work` with the first row of each strip and their number.
template <class Do> void ForEachStrip(int width, int height, Do work) {
    constexpr int Pixels = 1 << 16;                       // a strip has at most this many pixels, or a single row
    for (int top = 0, rows; top < height; top += rows) {
        rows = std::clamp(Pixels / width, 1, height - top);
        work(top, rows);
    }
}

// Premultiplied colours, as soft edges would get wrong colours when they are scaled.
inline void MultiplyByOpacity(uint8_t* to, const uint8_t* from, size_t pixels) {
    for (; pixels > 0; pixels--, to += 4, from += 4) {
        int a = from[3];
        for (int c = 0; c < 3; c++) to[c] = uint8_t((from[c] * a + 127) / 255);
        to[3] = uint8_t(a);
    }
}

// Reads packed music from memory, piece by piece: it takes a tenth of the memory that unpacked music would.
#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

struct stb_vorbis;

class Unpacker {
public:
    explicit Unpacker(std::string_view file);             // `file` has to stay in memory
    ~Unpacker();
    bool Good() const { return _file; }
    int Rate() const;                                     // frames a second
    int Frames() const;

    // Next and Restart allocate nothing, and may run on the device's thread.
    std::span<const int16_t> Next();                      // left, right, left, right ...; empty at the end. Valid until the next call
    void Restart();
private:
    stb_vorbis* _file = nullptr;
    std::array<int16_t, 1024> _piece;
};

// WAV files with 16-bit stereo samples.
#pragma once
#include <cstdint>
#include <fstream>
#include <span>
#include <string>
#include <string_view>

struct Recording {
    int rate = 0;                                         // frames a second; 0 when the file is incomplete or in another format
    std::span<const int16_t> samples;                     // left, right, left, right ...
};

namespace WaveFile {
struct Head {
    char riff[4] = {'R', 'I', 'F', 'F'};
    uint32_t restOfFile = 0;
    char kind[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    uint32_t restOfFormat = 16;
    uint16_t wholeNumbers = 1, channels = 2;
    uint32_t rate = 0, bytesASecond = 0;
    uint16_t bytesAFrame = 4, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    uint32_t bytes = 0;
};
static_assert(sizeof(Head) == 44);
}

inline Recording ReadWave(std::string_view file) {             // the samples stay in the file's memory
    using WaveFile::Head;
    if (file.size() < sizeof(Head)) return {};
    const Head& head = *reinterpret_cast<const Head*>(file.data());
    const bool good = file.starts_with("RIFF") && file.substr(36).starts_with("data") && head.channels == 2 && head.bits == 16
        && head.rate > 0 && head.bytes % 4 == 0 && head.bytes <= file.size() - sizeof(Head);
    return good ? Recording{int(head.rate), {reinterpret_cast<const int16_t*>(file.data() + sizeof(Head)), head.bytes / 2}} : Recording{};
}

inline bool WriteWave(const std::string& path, const Recording& wave) {
    WaveFile::Head head;
    head.rate = uint32_t(wave.rate);
    head.bytesASecond = head.rate * head.bytesAFrame;
    head.bytes = uint32_t(wave.samples.size_bytes());
    head.restOfFile = head.bytes + uint32_t(sizeof head) - 8;
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(&head), sizeof head);
    out.write(reinterpret_cast<const char*>(wave.samples.data()), long(head.bytes));
    return bool(out.flush());
}

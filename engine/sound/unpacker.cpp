#include "engine/sound/unpacker.h"
#define STB_VORBIS_NO_PUSHDATA_API
#define STB_VORBIS_NO_STDIO
#include <stb/stb_vorbis.h>

Unpacker::Unpacker(std::string_view file) {
    int fault = 0;
    _file = stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(file.data()), int(file.size()), &fault, nullptr);
}
Unpacker::~Unpacker() { stb_vorbis_close(_file); }
int Unpacker::Rate() const { return int(stb_vorbis_get_info(_file).sample_rate); }
int Unpacker::Frames() const { return int(stb_vorbis_stream_length_in_samples(_file)); }

std::span<const int16_t> Unpacker::Next() {
    int frames = stb_vorbis_get_samples_short_interleaved(_file, 2, _piece.data(), int(_piece.size()));
    return {_piece.data(), size_t(frames) * 2};
}
void Unpacker::Restart() { stb_vorbis_seek_start(_file); }

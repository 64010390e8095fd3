#include "tools/sound/pack.h"
#include <algorithm>
#include <fstream>
#include <vorbis/vorbisenc.h>

static constexpr float Quality = 0.4f;                    // -0.1 to 1: at 0.5, the web page would be a tenth larger
static constexpr double Highest = 16;                     // kHz: hardly anybody hears what lies above

bool WritePacked(const std::string& path, const Sound& sound) {
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    double highest = Highest;
    if (vorbis_encode_setup_vbr(&info, 2, SampleRate, Quality) != 0) return false;
    if (vorbis_encode_ctl(&info, OV_ECTL_LOWPASS_SET, &highest) != 0 || vorbis_encode_setup_init(&info) != 0) return false;
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1);

    std::ofstream out(path, std::ios::binary);
    ogg_page page;
    auto write = [&] {
        out.write(reinterpret_cast<const char*>(page.header), page.header_len);
        out.write(reinterpret_cast<const char*>(page.body), page.body_len);
    };
    ogg_packet heads[3];
    vorbis_analysis_headerout(&state, &comment, &heads[0], &heads[1], &heads[2]);
    for (auto& head : heads) ogg_stream_packetin(&stream, &head);
    while (ogg_stream_flush(&stream, &page)) write();

    constexpr size_t Piece = 4096;
    for (size_t at = 0, count = 1; count > 0; at += count) {   // an empty piece is the end
        count = std::min(Piece, sound.size() - at);
        float** channels = vorbis_analysis_buffer(&state, int(Piece));
        for (size_t i = 0; i < count; i++) {
            channels[0][i] = sound[at + i].left;
            channels[1][i] = sound[at + i].right;
        }
        vorbis_analysis_wrote(&state, int(count));
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&state, &packet);) {
                ogg_stream_packetin(&stream, &packet);
                while (ogg_stream_pageout(&stream, &page)) write();
            }
        }
    }
    while (ogg_stream_flush(&stream, &page)) write();

    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    return bool(out.flush());
}

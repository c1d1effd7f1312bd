/*
 * Turns tapes into Ogg Vorbis files and back. writeOgg() passes blocks of samples to the coder,
 * collects its packets in a stream and writes the stream's pages as they fill. It sets the end
 * position itself, so that the file holds exactly the tape's samples. readOgg() gets the length
 * and channels, and decodes the sound only on request.
 */
#include "art/sound/Ogg.h"
#include <fstream>
#include <stdexcept>
#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

void writeOgg(const std::filesystem::path& path, const Tape& tape, bool stereo, const Tape* next) {
    constexpr float QUALITY = 0.5f;
    constexpr size_t BLOCK_SAMPLES = 4096;
    std::ofstream file(path, std::ios::binary);
    vorbis_info info;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&info);
    if (vorbis_encode_init_vbr(&info, stereo ? 2 : 1, SAMPLES_PER_SECOND, QUALITY))
        throw std::runtime_error("no Vorbis encoder");
    vorbis_comment_init(&comment);
    vorbis_analysis_init(&state, &info);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 1); // every stream has this number, so that equal sounds give equal files

    ogg_page page;
    auto write = [&](auto nextPage) {
        while (nextPage(&stream, &page)) {
            file.write(reinterpret_cast<char*>(page.header), page.header_len);
            file.write(reinterpret_cast<char*>(page.body), page.body_len);
        }
    };
    bool ended = false;
    ogg_packet header[3], packet;
    vorbis_analysis_headerout(&state, &comment, &header[0], &header[1], &header[2]);
    for (ogg_packet& part : header) ogg_stream_packetin(&stream, &part);
    // Flushing closes the page, as the sound must begin on a page of its own behind the headers.
    write(ogg_stream_flush);

    // The coder's blocks overlap, so the last ones also need what follows the tape. These extra
    // samples shape the end but are cut off again below.
    const size_t size = tape.size(), written = size + (next ? std::min(BLOCK_SAMPLES, next->size()) : 0);
    auto sample = [&](const std::vector<float> Tape::* side, size_t i) {
        return i < size ? (tape.*side)[i] : (next->*side)[i - size];
    };
    // With <= a length that is a multiple of 4096 gets one more pass with count 0, which ends the
    // stream: 8192 samples take passes at 0, 4096 and 8192.
    for (size_t at = 0; at <= written; at += BLOCK_SAMPLES) {
        size_t count = std::min(BLOCK_SAMPLES, written - at);
        float** out = vorbis_analysis_buffer(&state, int(BLOCK_SAMPLES));
        for (size_t i = 0; i < count; ++i) {
            float left = sample(&Tape::left, at + i), right = sample(&Tape::right, at + i);
            out[0][i] = stereo ? left : (left + right) / 2;
            if (stereo) out[1][i] = right;
        }
        if (count) vorbis_analysis_wrote(&state, int(count));
        if (count < BLOCK_SAMPLES) vorbis_analysis_wrote(&state, 0); // 0 samples end the stream
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&state, &packet)) {
                // Packets behind the end are still fetched, to empty the coder, but dropped.
                if (ended) continue;
                // The file ends at the exact sample, whatever the coder adds behind it.
                packet.e_o_s = ended = packet.granulepos >= ogg_int64_t(size);
                // A decoder drops what lies beyond the last position, so a packet that reaches
                // 5120 in a tape of 5000 samples ends at 5000.
                packet.granulepos = std::min(packet.granulepos, ogg_int64_t(size));
                ogg_stream_packetin(&stream, &packet);
                write(ogg_stream_pageout);
            }
        }
    }
    write(ogg_stream_flush);
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&info);
    // A stream keeps its error state, so this one test also catches a failed opening or an earlier
    // failed write.
    if (!file.flush()) throw std::runtime_error("can't write " + path.string());
}

OggFile readOgg(const std::filesystem::path& path, bool whole) {
    OggVorbis_File in;
    if (ov_fopen(path.c_str(), &in)) throw std::runtime_error("can't read " + path.string());
    OggFile file;
    file.samples = size_t(ov_pcm_total(&in, -1));
    file.channels = ov_info(&in, -1)->channels;
    if (whole) {
        float** pcm;
        int part;
        for (long count; (count = ov_read_float(&in, &pcm, 4096, &part)) > 0;) {
            // The decoder reuses `pcm` at the next call, so the samples are copied now. With one
            // channel, both sides get channel 0.
            file.tape.left.insert(file.tape.left.end(), pcm[0], pcm[0] + count);
            file.tape.right.insert(file.tape.right.end(), pcm[file.channels - 1],
                                   pcm[file.channels - 1] + count);
        }
    }
    ov_clear(&in);
    return file;
}

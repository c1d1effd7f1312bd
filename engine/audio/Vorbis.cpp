/*
 * Lets the vorbisfile library read from bytes in memory as if they were a file, and gives the
 * decoded sound as stereo pairs. The callbacks work on an Inside, which holds the reading place
 * and only refers to the compressed bytes. If opening fails, `works` stays false and the methods
 * act like an empty sound with one channel.
 */
#include "engine/audio/Vorbis.h"
#include <algorithm>
#include <cstring>
#include <vorbis/vorbisfile.h>

struct Vorbis::Inside {
    const Bytes& packed;
    size_t at = 0;
    bool works = false;
    OggVorbis_File file{};

    size_t read(void* to, size_t bytes) {
        bytes = std::min(bytes, packed.size() - at);
        if (bytes) std::memcpy(to, packed.data() + at, bytes);
        at += bytes;
        return bytes;
    }
    int seek(ogg_int64_t offset, int whence) {
        size_t from = whence == SEEK_CUR ? at : whence == SEEK_END ? packed.size() : 0;
        size_t to = from + size_t(offset); // an offset before the start gives a huge number, refused below
        if (to > packed.size()) return -1;
        at = to;
        return 0;
    }
};

Vorbis::Vorbis(const Bytes& packed) : inside(std::make_unique<Inside>(packed)) {
    // Like fread, this must return the number of whole items, not bytes. The lower limit of 1
    // prevents a division by zero.
    ov_callbacks memory{[](void* to, size_t size, size_t count, void* self) {
                            return static_cast<Inside*>(self)->read(to, size * count) /
                                   std::max<size_t>(size, 1);
                        },
                        [](void* self, ogg_int64_t offset, int whence) {
                            return static_cast<Inside*>(self)->seek(offset, whence);
                        },
                        nullptr, [](void* self) { return long(static_cast<Inside*>(self)->at); }};
    // The library keeps the pointer to Inside for later calls; it lies on the heap, so its address
    // doesn't change.
    inside->works = ov_open_callbacks(inside.get(), &inside->file, nullptr, 0, memory) == 0;
}
Vorbis::~Vorbis() {
    if (inside->works) ov_clear(&inside->file);
}

size_t Vorbis::length() const {
    // The library reports an error as a negative total, which counts as no samples.
    return inside->works ? size_t(std::max<ogg_int64_t>(ov_pcm_total(&inside->file, -1), 0)) : 0;
}
int Vorbis::channels() const { return inside->works ? ov_info(&inside->file, -1)->channels : 1; }

size_t Vorbis::read(float* stereo, size_t most) {
    if (!inside->works) return 0;
    float** sides;
    int part;
    // This may give fewer samples than asked for, so callers repeat it until they get 0. An error
    // is negative and also ends as 0.
    long count = ov_read_float(&inside->file, &sides, int(std::min<size_t>(most, 4096)), &part);
    int right = channels() - 1;
    for (long i = 0; i < count; ++i) {
        stereo[2 * i] = sides[0][i];
        stereo[2 * i + 1] = sides[right][i];
    }
    return size_t(std::max(count, 0L));
}
void Vorbis::seek(size_t sample) {
    if (inside->works) ov_pcm_seek(&inside->file, ogg_int64_t(sample));
}

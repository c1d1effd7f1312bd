// Ogg Vorbis files with exactly as many samples as were written, so that loops follow themselves closely.
#pragma once
#include "art/sound/Tape.h"
#include <filesystem>

struct OggFile {
    size_t samples = 0;
    int channels = 0;
    Tape tape; // empty when only the header was wanted
};

// `next` is what will be heard after it, so that nothing is coded as if silence followed.
void writeOgg(const std::filesystem::path& path, const Tape& tape, bool stereo, const Tape* next = nullptr);
OggFile readOgg(const std::filesystem::path& path, bool whole);

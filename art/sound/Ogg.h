// Ogg Vorbis files with exactly as many samples as were written, so that loops follow themselves closely.
#pragma once
#include "art/sound/Tape.h"
#include <filesystem>

struct OggFile {
    size_t samples = 0;
    int channels = 0;
    Tape tape; // empty when only the header was wanted
};

void writeOgg(const std::filesystem::path& path, const Tape& tape, bool stereo);
OggFile readOgg(const std::filesystem::path& path, bool whole);

// Reads and writes Ogg Vorbis files with the exact number of samples, so that loops have no gaps.
#pragma once
#include "art/sound/Tape.h"
#include <filesystem>

struct OggFile {
    size_t samples = 0;
    int channels = 0;
    Tape tape; // empty if only the header was read
};

// `next`: the sound that will be played right after this one. The end then leads into that sound, otherwise
// into silence.
void writeOgg(const std::filesystem::path& path, const Tape& tape, bool stereo, const Tape* next = nullptr);
OggFile readOgg(const std::filesystem::path& path, bool whole);

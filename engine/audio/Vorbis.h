// Decodes a packed sound that lies in memory.
#pragma once
#include "engine/core/Value.h"
#include <memory>

class Vorbis {
public:
    explicit Vorbis(const Bytes& packed); // which must stay as long
    ~Vorbis();

    size_t length() const; // samples; 0 if it can't be read
    int channels() const;
    size_t read(float* stereo, size_t most); // how many came; 0 at the end
    void seek(size_t sample);

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

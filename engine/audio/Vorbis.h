// Decodes a compressed sound that lies in memory.
#pragma once
#include "engine/core/Value.h"
#include <memory>

class Vorbis {
public:
    explicit Vorbis(const Bytes& packed); // `packed` must live as long as this object
    ~Vorbis();

    size_t length() const; // number of samples; 0 if the sound can't be read
    int channels() const;
    size_t read(float* stereo, size_t most); // returns the number of samples read; 0 at the end
    void seek(size_t sample);

private:
    struct Inside;
    std::unique_ptr<Inside> inside;
};

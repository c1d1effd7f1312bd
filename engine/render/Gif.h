// Writes an animated .gif with at most 256 colours, frame by frame:
//   GifWriter film(size, colours, CLEAR);      // pixels of colour number CLEAR leave what is there
//   film.add(pixels, area, 0.05);              // row by row; shown for 0.05 seconds
//   folder.writeBytes("film.gif", film.finish());
#pragma once
#include "engine/core/Value.h"
#include "engine/math/Rect.h"

struct GifFileType;

class GifWriter {
public:
    GifWriter(Vec2i size, const std::vector<Colour>& colours, uint8_t clear);
    ~GifWriter();
    GifWriter(const GifWriter&) = delete;

    void add(std::vector<uint8_t> pixels, const Recti& area, double seconds);
    Bytes finish(); // the whole file; empty after an error

private:
    Bytes written;
    GifFileType* file;
    uint8_t clear;
    bool isWhole = true;
};

// Makes an animated picture of how a mine was dug: first the whole mine, then a frame for each burst of
// digging. It only holds copies of data, so a worker thread can make it while the game goes on.
#pragma once
#include "engine/render/Image.h"
#include "systems/recorder/Recorder.h"
#include <atomic>

// A picture whose pixels are indices of a colour table.
struct Cells {
    int width = 0;
    std::vector<uint8_t> colours;

    int height() const { return width ? int(colours.size()) / width : 0; }
    uint8_t& at(int x, int y) { return colours[size_t(y) * size_t(width) + size_t(x)]; }
    uint8_t at(int x, int y) const { return colours[size_t(y) * size_t(width) + size_t(x)]; }
    void addRows(int count, uint8_t colour) {
        colours.resize(colours.size() + size_t(count * width), colour);
    }
    // Draws a picture over this one. Transparent pixels and those outside are left out.
    void put(const Cells& picture, Vec2i place);
    Cells enlarged(int by) const;
};

class MiningFilm {
public:
    enum ColorIdx : uint8_t {
        Background,
        Mined,
        Stone,
        Border,
        Relic,
        Gadget,
        Iron,
        Kobalt,
        Water,
        Hole,
        Transparent
    };
    // In pixels: the size of an enlarged cell; the height of the land above the mine, before it is enlarged;
    // the width of the frame.
    static constexpr int UPSCALE_FACTOR = 8, HEADER_DRAW_OFFSET = 8, BORDER_SIZE = 32;
    // Frames are shown for FRAME_DELAY seconds, apart from the first and the last one.
    static constexpr double FRAME_DELAY = 0.05, RUN_SECONDS_PER_FRAME = FRAME_DELAY * 60,
                            FIRST_FRAME_SECONDS = 1, LAST_FRAME_SECONDS = 3;

    std::vector<Colour> colours; // the colour table; pictures may add more
    MapData mine;                // the mine before anything was dug
    std::vector<TileDestroyedEvent> events;
    Image surface, frame, caption;

    static ColorIdx numberOf(int resource);
    // A picture of the mine below the land, with one pixel for each cell.
    Cells mineBelowSurface(const MapData& mine);
    Vec2i placeOf(Vec2 cell) const; // position of a cell in the picture of the mine
    // Returns the film's file, or nothing if `aborted` has become true or nothing was dug.
    Bytes make(std::atomic<double>& progress, const std::atomic<bool>& aborted);

private:
    Cells numbered(const Image& image);
    uint8_t numberOf(const Colour& colour);
    Cells framed(const Cells& picture);
};

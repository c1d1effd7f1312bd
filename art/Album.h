// An album holds the pictures that a recipe paints. Each thing has its recipe beside it, in a file of its
// own:
//
//     // content/monster/walker/WalkerArt.cpp
//     static const Recipe RECIPE([](Album& album) {
//         album.sheet("walker", 52, 44)
//             .animation("walk", 8, 12).draw([](Drawing& d, double t) { ... })
//             .animation("die", 6, 15, Once).draw([](Drawing& d, double t) { ... });
//         album.picture("icon", 12, 12, [](Drawing& d) { ... });
//     });
//
// Names are relative to the recipe's folder: these become content/monster/walker/walker.png and icon.png.
#pragma once
#include "art/Drawing.h"
#include <deque>
#include <functional>
#include <source_location>
#include <string>
#include <vector>

enum Play { Loop, Once };

class Sheet {
public:
    // `t` runs from 0 to 1. In a loop the last frame stops short of 1, as the first one follows it; otherwise
    // it reaches 1.
    using Paint = std::function<void(Drawing& d, double t)>;

    Sheet(std::string path, int width, int height) : path(std::move(path)), width(width), height(height) {}

    Sheet& animation(std::string name, int count, double fps = 10, Play play = Loop);
    Sheet& draw(Paint paint); // paints the animation that was added last
    // A fixed grid instead of animations, for tiles that code picks by column and row.
    Sheet& grid(int columns, int rows, std::function<void(Drawing& d, int column, int row)> paint);
    Sheet& enlarged(int by); // for interface pictures that are shown unscaled, such as frames of panels

    struct Animation {
        std::string name;
        int first, count;
        double fps;
        Play play;
        Paint paint;
    };
    const std::string path;
    const int width, height;
    int columns = 0, rows = 0, scale = 1;
    std::vector<Animation> animations;
    std::function<void(Drawing& d, int column, int row)> paintTile;

    int frames() const;
    std::vector<Pixel> frame(int index) const;
    // Number of frames side by side in the file.
    int across() const;
};

class Album {
public:
    explicit Album(std::string folder) : folder(std::move(folder)) {}

    Sheet& sheet(const std::string& name, int width, int height);
    void picture(const std::string& name, int width, int height, std::function<void(Drawing& d)> paint);

    std::deque<Sheet> sheets;

private:
    std::string folder;
};

// Registers itself, so that the painter finds it.
class Recipe {
public:
    using Fill = void (*)(Album& album);
    explicit Recipe(Fill fill, std::source_location where = std::source_location::current());

    std::string source; // path from the project's root
    Fill fill;

    Album album() const;
    static std::vector<const Recipe*>& all();
};

/*
 * Collects what recipes describe as sheets of numbered frames, and paints a frame only when
 * frame() asks for it. A static Recipe puts its address into a shared list as it is constructed.
 * Later album() runs its fill function on a new Album, whose calls append sheets and animations.
 */
#include "art/Album.h"
#include <algorithm>
#include <cmath>
#include <filesystem>

Sheet& Sheet::animation(std::string name, int count, double fps, Play play) {
    // Frames are numbered through the whole sheet. frames() still counts only the earlier
    // animations here, so after one of 8 frames the next starts at 8.
    animations.push_back({std::move(name), frames(), count, fps, play, {}});
    return *this;
}

Sheet& Sheet::draw(Paint paint) {
    // Needs an animation() call before it, as back() has no meaning on an empty list.
    animations.back().paint = std::move(paint);
    return *this;
}

Sheet& Sheet::grid(int across, int down, std::function<void(Drawing&, int, int)> paint) {
    columns = across, rows = down, paintTile = std::move(paint);
    return *this;
}

Sheet& Sheet::enlarged(int by) {
    scale = by;
    return *this;
}

int Sheet::frames() const {
    return animations.empty() ? columns * rows : animations.back().first + animations.back().count;
}

// Long strips would outgrow a texture, so frames stand in a block about as wide as high.
int Sheet::across() const {
    // 14 frames of 52 x 44 give sqrt(14 * 44 / 52) = 3.4, so 4 stand side by side.
    return columns ? columns
                   : std::clamp(int(std::ceil(std::sqrt(frames() * double(height) / width))), 1, frames());
}

std::vector<Pixel> Sheet::frame(int index) const {
    Drawing drawing(width, height);
    if (paintTile) {
        paintTile(drawing, index % columns, index / columns);
        return drawing.develop();
    }
    for (const Animation& a : animations)
        if (index >= a.first && index < a.first + a.count) {
            // Six frames played once divide by 5 and end at 1, while eight in a loop end at 7/8.
            // The maximum avoids dividing by zero for a single frame.
            int steps = a.play == Loop ? a.count : std::max(1, a.count - 1);
            a.paint(drawing, double(index - a.first) / steps);
        }
    return drawing.develop();
}

Sheet& Album::sheet(const std::string& name, int width, int height) {
    return sheets.emplace_back(std::filesystem::path(folder + name).lexically_normal().generic_string(),
                               width, height);
}

void Album::picture(const std::string& name, int width, int height, std::function<void(Drawing&)> paint) {
    sheet(name, width, height).animation("default", 1).draw([paint = std::move(paint)](Drawing& d, double) {
        paint(d);
    });
}

std::vector<const Recipe*>& Recipe::all() {
    // A static inside the function exists before the first recipe registers, whatever order the
    // files are initialised in.
    static std::vector<const Recipe*> recipes;
    return recipes;
}

Recipe::Recipe(Fill fill, std::source_location where) : source(where.file_name()), fill(fill) {
    while (source.starts_with("."))
        source.erase(0, source.find('/') + 1); // the compiler starts the path with "../"
    all().push_back(this);
}

Album Recipe::album() const {
    Album album(source.substr(0, source.rfind('/') + 1));
    fill(album);
    return album;
}

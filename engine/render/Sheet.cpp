/*
 * Loads a picture together with an optional JSON table that divides it into frames and names its
 * animations. `load` runs once for each path, and files made under "art/" go before those of the
 * game. Frames count from 0, row by row.
 */
#include "engine/render/Sheet.h"
#include "engine/io/Json.h"
#include "engine/render/Shelf.h"

Shared<Sheet> Sheet::load(std::string_view path) {
    return Shelf<Sheet>::take(path, [path] {
        auto& files = Program::current->settings.files;
        Sheet sheet;
        sheet.texture = Texture::load(path);
        sheet.frameSize = sheet.texture->size();

        std::string name = std::string(path) + ".json";
        auto text = files.made.readText("art/" + name);
        if (!text) text = files.game.readText(name);
        if (!text) { // a picture without this file is a single frame
            sheet.animations = {{.name = "default"}};
            return sheet;
        }
        TextFault fault;
        Dict table = fromJson(*text, &fault).dict();
        if (fault.code)
            Program::current->log.error(name + ":" + std::to_string(fault.line) + ": " + fault.message);
        sheet.frameSize = table.get("frame").cell();
        sheet.columns = std::max(1, table.get("columns", 1));
        for (auto& [key, entry] : table.get("animations").dict()) {
            Dict told = entry.dict();
            sheet.animations.push_back({key.text(), told.get("first", 0), std::max(1, told.get("count", 1)),
                                        told.get("fps", 10.0), told.get("loop", true)});
        }
        return sheet;
    });
}

// Null if there is no animation of that name; with equal names the first one wins.
const Sheet::Animation* Sheet::animation(std::string_view name) const {
    for (auto& animation : animations)
        if (animation.name == name) return &animation;
    return nullptr;
}

int Sheet::frameCount() const {
    // A texture 96 high with frames 32 high and 4 columns has 4 * 3 = 12 frames. The test avoids
    // dividing by zero.
    return frameSize.x > 0 && frameSize.y > 0 ? columns * (texture->size().y / frameSize.y) : 0;
}

Rect Sheet::frameRect(int frame) const {
    // With 4 columns of 32 by 32, frame 6 is column 2 in row 1 and starts at (64, 32).
    return {Vec2(frame % columns * frameSize.x, frame / columns * frameSize.y), Vec2(frameSize)};
}

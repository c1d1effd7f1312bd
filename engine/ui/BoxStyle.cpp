/*
 * Builds box styles from data and paints them behind controls. A path is handed to the Shelf
 * together with a function that makes the style, while a dictionary is read straight into a new
 * one. Drawing takes one of two ways: without a picture it fills a rectangle and may frame it, and
 * with one it stretches nine pieces of the picture, tinted with the colour.
 */
#include "engine/ui/BoxStyle.h"
#include "engine/render/Canvas.h"
#include "engine/render/Shelf.h"
#include "engine/scene/DataFile.h"

namespace {
BoxStyle read(const Dict& fields) {
    BoxStyle made;
    // The picture comes before the other fields, so what it yields is only a default that they
    // replace, whatever their order. A picture of 48 x 24 gives corners and padding of 16 at the
    // sides and 8 at top and bottom.
    if (auto path = fields.find("picture")) {
        made.picture = Texture::load(path->text());
        made.size = Vec2(made.picture->size());
        Vec2 third = made.size / 3;
        made.corners = made.padding = {third.x, third.y, third.x, third.y};
    }
    for (auto& [key, value] : fields) {
        const std::string& name = key.text();
        if (name == "size")
            made.size = value.vec2();
        else if (name == "corners")
            made.corners = Sides::fromValue(value);
        else if (name == "padding")
            made.padding = Sides::fromValue(value);
        else if (name == "overhang")
            made.overhang = Sides::fromValue(value);
        else if (name == "colour")
            made.colour = value.colour();
        else if (name == "border")
            made.border = value.real();
        else if (name == "borderColour")
            made.borderColour = value.colour();
        else if (name != "picture")
            Program::current->log.error("a box style has no field " + name);
    }
    return made;
}
} // namespace

Shared<BoxStyle> BoxStyle::load(std::string_view path) {
    return Shelf<BoxStyle>::take(path, [path] {
        // Without a file of fields, the path itself becomes the picture's path.
        bool hasFile = Program::current->settings.files.game.exists(std::string(path) + ".yaml");
        return read(hasFile ? fieldsIn(path) : Dict{{"picture", path}});
    });
}
Shared<BoxStyle> BoxStyle::fromValue(const Value& value) {
    if (value.isDict()) return read(value.dict());
    // An empty text gives a null pointer, so callers have to expect no style.
    return value.text().empty() ? Shared<BoxStyle>() : load(value.text());
}

void BoxStyle::draw(Canvas& canvas, const Rect& control) const {
    Rect area = around(control, overhang);
    if (!picture) {
        canvas.rect(area, colour);
        if (border > 0) canvas.frame(area, border, borderColour);
        return;
    }
    Vec2 whole(picture->size());
    if (whole.x <= 0 || whole.y <= 0) return;
    // The picture is cut into nine pieces, whose corners keep their size. They only shrink if the control is
    // too small for them.
    Vec2 fit = (area.size / corners.sum().max({1, 1})).min({1, 1});
    double fromX[] = {0, corners.left, whole.x - corners.right, whole.x};
    double fromY[] = {0, corners.top, whole.y - corners.bottom, whole.y};
    Vec2 a = area.position, b = area.end();
    // With corners of 16 on both sides and an area 24 wide, fit.x is 24 / 32 = 0.75. Both corners
    // become 12 wide and the middle gets no width.
    double toX[] = {a.x, a.x + corners.left * fit.x, b.x - corners.right * fit.x, b.x};
    double toY[] = {a.y, a.y + corners.top * fit.y, b.y - corners.bottom * fit.y, b.y};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x) {
            Rect to(toX[x], toY[y], toX[x + 1] - toX[x], toY[y + 1] - toY[y]);
            Rect from(fromX[x], fromY[y], fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]);
            // Pieces without width or height are left out, such as the edges when the corners are
            // 0.
            if (!to.empty() && !from.empty()) canvas.picture(picture, to, from, colour);
        }
}

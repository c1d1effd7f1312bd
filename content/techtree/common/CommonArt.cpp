// Small icons of the upgrade tree, and the pictures of its lines.
#include "art/Album.h"

namespace {
// The left 8 of the 16 columns take the bright shade and the right 8 the dark one. Repeated along
// a line of the tree, as TechTrack does with these pictures, the halves become dashes. Rows 0 and
// 7 stay at shade 0 as an outline.
void line(Album& album, const char* name, Material material, int bright, int dark) {
    album.picture(name, 16, 8, [=](Drawing& d) {
        d.fill([=](int x, int y) {
            bool isEdge = y == 0 || y == 7;
            return isEdge ? pixel(PANEL, 0) : pixel(material, x < 8 ? bright : dark);
        });
    });
}
void sign(Album& album, const char* name, Material material, std::initializer_list<std::string_view> rows) {
    // The drawing keeps its own copy of the rows, because the array behind an initializer_list
    // ends with the call.
    std::vector<std::string> kept(rows.begin(), rows.end());
    // The first row sets the width, so the other rows must be as long.
    album.sheet(name, int(kept[0].size()), int(kept.size()))
        .enlarged(3)
        .animation("default", 1)
        .draw([=](Drawing& d, double) {
            // A digit is the shade itself: '7' - '0' gives 7. A '.' leaves its dot unset.
            for (int y = 0; y < int(kept.size()); ++y)
                for (int x = 0; x < int(kept[y].size()); ++x)
                    if (kept[y][x] != '.') d.dot(x, y, material, kept[y][x] - '0');
        });
}

const Recipe RECIPE([](Album& album) {
    line(album, "line-locked", PANEL, 1, 1);
    line(album, "line-unavailable", PANEL, 3, 2);
    line(album, "line-available", FRAME, 6, 2);
    line(album, "line-bought", LAMP, 6, 5);
    sign(album, "star", LAMP, {"...7...", "..767..", "7777777", ".76667.", ".77.77.", "77...77"});
    sign(album, "dot", FRAME, {".....", ".55..", ".55..", "....."});
    sign(album, "change-icon", LAMP, {"...6...", "....66.", "7777777", "....66.", "...6..."});
    sign(album, "lock", FRAME,
         {"...666666...", "..66....66..", "..6......6..", "..6......6..", ".7777777777.", ".7666666665.",
          ".7666116665.", ".7666116665.", ".7666616665.", ".7666666665.", ".5555555555."});
});
} // namespace

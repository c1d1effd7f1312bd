// Pictures of input devices for the pause menu.
#include "art/Album.h"

namespace {
constexpr int WIDTH = 40, HEIGHT = 28;

struct Pad {
    const char* name;
    Material body, middle;
    bool evenSticks; // true: both sticks are at the bottom; false: the left one is above the cross
};

void knob(Drawing& d, double x, double y) {
    d.ball({x, y, 9}, {3.4, 3.2, 2}, {PANEL, -0.1});
    d.ball({x, y - 0.6, 11}, {2.2, 2, 1.5}, {PANEL, 0.3, 0.4});
}

void paint(Drawing& d, const Pad& pad) {
    // Both halves mirror about x = 20, the middle of WIDTH: for -1 the grip runs from x 9 to 5,
    // for 1 from 31 to 35.
    for (double side : {-1.0, 1.0}) {
        d.capsule({20 + side * 11, 11, 0}, {20 + side * 15, 21, 0}, 7, 4.6, {pad.body, 0.05, 0.2});
        // Shoulder button.
        d.capsule({20 + side * 8, 4.6, -2}, {20 + side * 13, 5, -2}, 2.6, 2.2, {PANEL, 0.15});
    }
    d.capsule({13, 11, 1}, {27, 11, 1}, 7, 7, {pad.middle, 0.05, 0.2});

    // The cross is stamped 2 left of and 1 above this point, so its centre lies at (8, 9) with
    // even sticks and at (14, 15) otherwise, away from the left stick at (14.5, 16) or (9.5, 9.5).
    int crossY = pad.evenSticks ? 8 : 14;
    double crossX = pad.evenSticks ? 8 : 14;
    knob(d, pad.evenSticks ? 14.5 : 9.5, pad.evenSticks ? 16 : 9.5);
    knob(d, 25.5, 16);
    d.stamp(int(crossX) - 2, crossY - 1, PANEL, {"..1..", ".111.", "11111", ".111.", "..1.."});
    d.stamp(30, 6, SAND, {"65"});
    d.stamp(30, 12, LEAF, {"65"});
    d.stamp(27, 9, WATER, {"65"});
    d.stamp(33, 9, WARNING, {"65"});
    for (int x : {17, 22}) d.dot(x, 8, TEXT, 6);
    d.stamp(19, 9, ENERGY, {"66"});
}

void key(Drawing& d, int x, int y, int wide, std::string_view letter) {
    for (int row = 0; row < 11; ++row)
        for (int column = 0; column < wide; ++column) {
            bool edge = row == 0 || row == 10 || column == 0 || column == wide - 1;
            if ((row == 0 || row == 10) && (column == 0 || column == wide - 1)) continue;
            // The tests go from the outside in: dark outline, then rows 8 and 9 as the front side,
            // row 1 as the lit upper rim, and the rest as the face.
            d.dot(x + column, y + row, TEXT, edge ? 0 : row > 7 ? 2 : row == 1 ? 7 : 5);
        }
    if (!letter.empty()) d.write(x + 3, y + 2, letter, PANEL, 1);
}
void directions(Drawing& d, int x) {
    // Keys are 9 wide and 10 apart, so the block spans 29 columns, the width of the keyboard
    // picture.
    key(d, x + 10, 3, 9, "W");
    key(d, x, 14, 9, "A");
    key(d, x + 10, 14, 9, "S");
    key(d, x + 20, 14, 9, "D");
}

const Recipe RECIPE([](Album& album) {
    static constexpr Pad PADS[] = {{"gamepad_controller", STEEL, STEEL, false},
                                   {"gamepad_controller_ps4", PLATE, PLATE, true},
                                   {"gamepad_controller_ps5", BONE, STEEL, true}};
    // PADS is static, so the captured reference stays valid even when a picture is drawn after
    // this recipe has returned.
    for (const Pad& pad : PADS) album.picture(pad.name, WIDTH, HEIGHT, [&pad](Drawing& d) { paint(d, pad); });
    album.picture("keyboard", 29, HEIGHT, [](Drawing& d) { directions(d, 0); });
    album.picture("mouse", 46, HEIGHT, [](Drawing& d) {
        directions(d, 0);
        d.ball({38, 14.5, 0}, {7, 10, 5}, {TEXT, -0.02, 0.2});
        for (int y = 5; y < 13; ++y) d.dot(38, y, TEXT, 1);
        for (int x = 32; x < 45; ++x) d.dot(x, 13, TEXT, 1);
        // The start of each row steps in to follow the round outline: x is 35 for y 6, 34 for y 7
        // and 33 from y 8 on.
        for (int y = 6; y < 13; ++y)
            for (int x = 33 + std::max(0, 8 - y); x < 38; ++x) d.dot(x, y, WARNING, y < 8 ? 6 : 5);
    });
});
} // namespace

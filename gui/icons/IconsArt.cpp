// Icons of keys, mouse and pad buttons for hints, and small icons for lists and windows.
#include "art/Album.h"

namespace {
using Rows = std::initializer_list<std::string_view>;
constexpr int HEIGHT = 14;

// The cap of a key, seen slightly from above: a bright face, and its front side below.
void cap(Drawing& d, int left, int width) {
    for (int y = 0; y < HEIGHT; ++y)
        for (int x = 0; x < width; ++x) {
            bool edge = x == 0 || y == 0 || x == width - 1 || y == HEIGHT - 1;
            bool corner = (x == 0 || x == width - 1) && (y == 0 || y == HEIGHT - 1);
            if (corner) continue;
            // Rows 10 to 12 are the front side and row 13 is its outline. KEY_FRONT_PIXELS in
            // gui/buttons/Action.cpp counts these 3 rows to keep text off them.
            bool front = y > HEIGHT - 5;
            // The first match decides: outline before front, front before rims, so the bright left
            // column ends at row 9. The rest of row 9 and the last column inside the outline are
            // darker than the face.
            int tone = edge                                ? 0
                       : front                             ? 2
                       : y == 1 || x == 1                  ? 7
                       : x == width - 2 || y == HEIGHT - 5 ? 4
                                                           : 5;
            d.dot(left + x, y, TEXT, tone);
        }
}

void key(Album& album, const char* name, int width, int x, Rows sign) {
    // An initializer list does not own its elements, so the rows are copied for the drawing
    // function, which may run after this call.
    std::vector<std::string> rows(sign.begin(), sign.end());
    album.picture(name, width, HEIGHT, [=](Drawing& d) {
        cap(d, 0, width);
        // Centres the sign on the face, rows 1 to 9: 5 rows start at (14 - 4 - 5) / 2 + 1 = 3, and
        // 3 rows at 4. An empty sign draws nothing, as for blank_key.
        for (int i = 0; i < int(rows.size()); ++i)
            d.stamp(x, (HEIGHT - 4 - int(rows.size())) / 2 + 1 + i, PANEL, {rows[size_t(i)]});
    });
}

void wordKey(Album& album, const char* name, const char* word) {
    // Counts 4 pixels for each letter, without the gap after the last: "TAB" takes 11, and 3 on
    // either side make a key of 17.
    int wide = int(std::string_view(word).size()) * 4 - 1;
    album.picture(name, wide + 6, HEIGHT, [=](Drawing& d) {
        cap(d, 0, wide + 6);
        d.write(3, 3, word, PANEL, 1);
    });
}

// A pad's button: round and dark with a coloured sign.
void button(Drawing& d, Rows sign, Material colour) {
    d.ball({7, 7, 0}, {6, 6, 3}, {PANEL, 0.12, 0.5});
    // The first row sets the width, so a sign needs rows of equal length to be centred. The test
    // keeps begin() from being read for the empty sign of blank_button.
    int wide = sign.size() ? int(sign.begin()->size()) : 0;
    d.stamp((HEIGHT - wide) / 2, (HEIGHT - int(sign.size())) / 2, colour, sign);
}

void shoulder(Album& album, const std::string& name, const char* word, bool trigger) {
    album.picture(name, 17, HEIGHT, [=](Drawing& d) {
        // A trigger reaches up to 1 and a plain shoulder button to 3.5, with the same lower edge
        // at 12.5; the word moves up a row with it.
        double top = trigger ? 1 : 3.5;
        d.slab({{3, top}, {14, top}, {16, 12.5}, {1, 12.5}}, 0, 1.6, {PANEL, 0.12}, {0, -0.3, 1});
        int wide = int(std::string_view(word).size()) * 4 - 1;
        d.write((17 - wide) / 2, trigger ? 5 : 6, word, TEXT, 7);
    });
}

// y grows downward, so up is -1. The order must match DIRECTION_NAMES, as cross() uses one index
// for both.
constexpr std::pair<double, double> DIRECTIONS[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}};
constexpr const char* DIRECTION_NAMES[] = {"up", "down", "left", "right"};

void cross(Album& album, int way) {
    album.picture(std::string("gamepad_cross_") + DIRECTION_NAMES[way], HEIGHT, HEIGHT, [=](Drawing& d) {
        d.slab({{5, 1},
                {9, 1},
                {9, 5},
                {13, 5},
                {13, 9},
                {9, 9},
                {9, 13},
                {5, 13},
                {5, 9},
                {1, 9},
                {1, 5},
                {5, 5}},
               0, 1, {PANEL, 0.16});
        auto [x, y] = DIRECTIONS[way];
        // An arrowhead with its tip 5.8 from the centre and its base 2 from it. Swapping x and y
        // in the 2.5 offsets turns the base across the direction: for up the tip is (7, 1.2) and
        // the base runs from (9.5, 5) to (4.5, 5).
        d.slab({{7 + x * 5.8, 7 + y * 5.8},
                {7 + x * 2 - y * 2.5, 7 + y * 2 - x * 2.5},
                {7 + x * 2 + y * 2.5, 7 + y * 2 + x * 2.5}},
               2, 0, {TEXT, 0.3});
    });
}

// `pressed` is the index in the list of presses below: 0 left, 1 right, 2 middle, 3 and 4 the side
// buttons.
void mouse(Album& album, const char* name, int pressed) {
    album.picture(name, 13, 16, [=](Drawing& d) {
        d.ball({6.5, 8.5, 0}, {5, 6.8, 4}, {TEXT, -0.02, 0.2});
        for (int y = 1; y < 8; ++y) d.dot(6, y, TEXT, 1);
        for (int x = 2; x < 11; ++x) d.dot(x, 8, TEXT, 1);
        // The left button is filled row by row, with its two upper rows starting one further in
        // for the round outline. The right one is its mirror image about the seam at x = 6: column
        // 2 becomes 10 and 5 becomes 7.
        if (pressed < 2)
            for (int y = 2; y < 8; ++y)
                for (int x = y < 4 ? 3 : 2; x < 6; ++x)
                    d.dot(pressed ? 12 - x : x, y, WARNING, y < 4 ? 6 : 5);
        if (pressed == 2) d.stamp(5, 3, WARNING, {"666", "666", "555", "555"});
        if (pressed > 2) d.stamp(0, pressed == 3 ? 9 : 5, WARNING, {"66", "65", "55"});
    });
}

// A stick that leans to one side, with an arrow.
void stick(Album& album, const char* name, int x, int y) {
    album.picture(name, 18, HEIGHT, [=](Drawing& d) {
        // y = -1 puts the middle at 9 and y = 1 at 6, away from the arrow above or below.
        double middle = 7.5 + 1.5 * -y, high = y ? 0.8 : 1; // leaves room for the arrow
        // The base moves two away from the arrow and the stick only one, so the stick leans toward
        // the arrow: for left they are at 11 and 10, which leaves columns 0 to 3 for the arrow.
        d.ball({9.0 - 2 * x, middle, 0}, {6, 5.8 * high, 1}, {PANEL, -0.1});
        d.ball({9.0 - x, middle - 0.7 + y, 3}, {4.2, 4 * high, 2}, {PANEL, 0.3, 0.5});
        if (x < 0) d.stamp(0, 4, TEXT, {"..77", ".777", "7777", ".777", "..77"});
        if (x > 0) d.stamp(14, 4, TEXT, {"77..", "777.", "7777", "777.", "77.."});
        if (y < 0) d.stamp(6, 0, TEXT, {"..7..", ".777.", "77777"});
        if (y > 0) d.stamp(6, HEIGHT - 3, TEXT, {"77777", ".777.", "..7.."});
    });
}

// gui/buttons/Action.cpp loads the key, mouse and stick pictures by these names, so both have to
// be changed together.
const Recipe RECIPE([](Album& album) {
    key(album, "key_links", 13, 3, {"..0....", ".00....", "0000000", ".00....", "..0...."});
    key(album, "key_rechts", 13, 3, {"....0..", "....00.", "0000000", "....00.", "....0.."});
    key(album, "key_oben", 13, 4, {"..0..", ".000.", "00000", "..0..", "..0..", "..0.."});
    key(album, "key_unten", 13, 4, {"..0..", "..0..", "..0..", "00000", ".000.", "..0.."});
    key(album, "key_leer", 26, 7, {"0..........0", "0..........0", "000000000000"});
    key(album, "key_back", 19, 5, {"..0......", ".00......", "000000000", ".00......", "..0......"});
    key(album, "key_enter", 19, 5,
        {"........0", "..0.....0", ".00.....0", "000000000", ".00......", "..0......"});
    key(album, "key_shift", 19, 5,
        {"....0....", "...000...", "..00000..", ".0000000.", "...000...", "...000..."});
    key(album, "key_capslock", 19, 6, {"...0...", "..000..", ".00000.", "..000..", ".......", "..000.."});
    wordKey(album, "key_tab", "TAB");
    wordKey(album, "key_esc", "ESC");
    wordKey(album, "key_control", "CTRL");
    // For a longer name, draw() in gui/buttons/Action.cpp stretches columns 4 to 8 of this
    // picture, so each row has to keep one tone across them.
    key(album, "blank_key", 13, 0, {});
    album.picture("blank_button", HEIGHT, HEIGHT, [](Drawing& d) { button(d, {}, TEXT); });

    const char* presses[] = {"mouse_lmb", "mouse_rmb", "mouse_mmb", "mouse_x1", "mouse_x2"};
    for (int i = 0; i < 5; ++i) mouse(album, presses[i], i);
    album.picture("gamepad_stick", HEIGHT, HEIGHT, [](Drawing& d) { // for all directions
        d.ball({7, 7, 0}, {6, 6, 1}, {PANEL, -0.1});
        d.ball({7, 7, 3}, {3.4, 3.4, 2}, {PANEL, 0.3, 0.5});
        constexpr int MIDDLE = (HEIGHT - 4) / 2, END = HEIGHT - 2;
        d.stamp(MIDDLE, 0, TEXT, {".77.", "7777"});
        d.stamp(MIDDLE, END, TEXT, {"7777", ".77."});
        d.stamp(0, MIDDLE, TEXT, {".7", "77", "77", ".7"});
        d.stamp(END, MIDDLE, TEXT, {"7.", "77", "77", "7."});
    });
    stick(album, "gamepad_stick_left", -1, 0);
    stick(album, "gamepad_stick_right", 1, 0);
    stick(album, "gamepad_stick_up", 0, -1);
    stick(album, "gamepad_stick_down", 0, 1);
    for (int way = 0; way < 4; ++way) cross(album, way);
    album.picture("gamepad_select", HEIGHT, HEIGHT,
                  [](Drawing& d) { button(d, {"777.", "7.7.", "7777", ".7.7", ".777"}, TEXT); });
    album.picture("gamepad_menu", HEIGHT, HEIGHT,
                  [](Drawing& d) { button(d, {"7777", "....", "7777", "....", "7777"}, TEXT); });

    // These letters and signs nearly fill their buttons, as lists show them small.
    static constexpr Rows A{"..77..", ".7777.", "77..77", "77..77", "777777", "77..77", "77..77"},
        B{"77777.", "77..77", "77..77", "77777.", "77..77", "77..77", "77777."},
        X{"77..77", "77..77", ".7777.", "..77..", ".7777.", "77..77", "77..77"},
        Y{"77..77", "77..77", ".7777.", "..77..", "..77..", "..77..", "..77.."},
        CROSS{"77....77", ".77..77.", "..7777..", "...77...", "..7777..", ".77..77.", "77....77"},
        CIRCLE{"..7777..", ".77..77.", "77....77", "77....77", "77....77", ".77..77.", "..7777.."},
        BOX{"77777777", "77....77", "77....77", "77....77", "77....77", "77....77", "77777777"},
        TRIANGLE{"...77...", "...77...", "..7..7..", "..7..7..", ".7....7.", ".7....7.", "77777777"};
    struct Family {
        const char* name;
        Rows signs[4]; // on the four round buttons: bottom, right, left, top
        const char* shoulders[4];
    };
    const Family families[] = {{"xbox", {A, B, X, Y}, {"LB", "RB", "LT", "RT"}},
                               {"playstation", {CROSS, CIRCLE, BOX, TRIANGLE}, {"L1", "R1", "L2", "R2"}},
                               {"nintendo", {B, A, Y, X}, {"L", "R", "ZL", "ZR"}}};
    const char* places[] = {"down", "right", "left", "up"};
    const char* sides[] = {"lb", "rb", "lt", "rt"};
    // Colours belong to the places and not to the letters: the bottom button is LEAF in each
    // family, whatever sign it shows.
    const Material colours[] = {LEAF, WARNING, WATER, SAND};
    for (const Family& family : families)
        for (int i = 0; i < 4; ++i) {
            std::string folder = std::string(family.name) + "/gamepad_";
            // The lambda copies the list but not its rows; they stay valid because the lists from
            // A to TRIANGLE are static.
            album.picture(
                folder + "button_" + places[i], HEIGHT, HEIGHT,
                [sign = family.signs[i], colour = colours[i]](Drawing& d) { button(d, sign, colour); });
            shoulder(album, folder + sides[i], family.shoulders[i], i > 1);
        }

    auto sign = [&](const char* name, Material material, Rows rows) {
        std::vector<std::string> lines(rows.begin(), rows.end());
        album.picture(name, 11, 11, [=](Drawing& d) {
            // Centres the rows in the height of 11: 4 rows begin at 3, 8 rows at 1.
            for (int i = 0; i < int(lines.size()); ++i)
                d.stamp(2, (11 - int(lines.size())) / 2 + i, material, {lines[size_t(i)]});
        });
    };
    sign("up", TEXT, {"...7...", "..777..", ".77777.", "7777777"});
    sign("down", TEXT, {"7777777", ".66666.", "..666..", "...6..."});
    sign("up2", TEXT,
         {"...7...", "..777..", ".77777.", "7777777", "...7...", "..777..", ".77777.", "7777777"});
    sign("down2", TEXT,
         {"7777777", ".66666.", "..666..", "...6...", "7777777", ".66666.", "..666..", "...6..."});
    sign("icon_close", WARNING,
         {"66...66", "666.666", ".66666.", "..666..", ".66666.", "666.666", "66...66"});
    sign("tap", TEXT, {"...6...", "...6...", ".66666.", "..666..", "...6...", "7777777"});
    sign("hold", TEXT, {".66666.", "..666..", "...6...", "7777777", "7.....7", "7777777"});
});
} // namespace

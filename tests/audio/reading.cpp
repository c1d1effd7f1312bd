// Music is decoded while it plays. It must give the same samples as a sound in memory, also where it loops.
#include "engine/audio/Recording.h"
#include "tests/Game.h"

TEST_CASE("a packed recording reads like one in memory, from any place and over its seam") {
    Game game;
    Library library(game.settings.files.made, game.log, false);
    Recording& plain = *library.find("gui_select");
    library.want(plain);
    Recording& packed = library.add("packed");
    // Both recordings come from the same file, one held as samples and one as the file's bytes, so
    // their output can be compared sample by sample.
    packed.packed = *game.settings.files.made.readBytes("sound/" + plain.file);
    for (bool loops : {false, true}) {
        plain.loops = packed.loops = loops;
        // The last start lies a millisecond before the end, so the seam comes within the first
        // samples.
        for (double from : {0.0, 0.1, plain.length - 0.001}) {
            Reader a(plain, from), b(packed, from);
            // The buffers hold two samples for each frame, while read() counts frames, hence the
            // halved sizes.
            std::vector<float> one(2 * 30000), other(one.size());
            a.read(one.data(), one.size() / 2);
            b.read(other.data(), other.size() / 2);
            float most = 0;
            for (size_t i = 0; i < one.size(); ++i) most = std::max(most, std::abs(one[i] - other[i]));
            CAPTURE(loops);
            CAPTURE(from);
            CHECK(most < 0.0001f);
            CHECK(a.isOver() == !loops);
            CHECK(b.isOver() == !loops);
        }
    }
}

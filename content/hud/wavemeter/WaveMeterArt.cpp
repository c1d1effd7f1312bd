// The head of what comes at night: asleep, and with burning eyes.
#include "art/Album.h"

namespace {
const Recipe RECIPE([](Album& album) {
    album.sheet("sign", 12, 12).grid(2, 1, [](Drawing& d, int column, int) {
        bool awake = column == 1;
        d.stamp(0, 0, awake ? WARNING : PANEL,
                {".5........5.", ".55......55.", ".455.55.554.", ".4555555554.", "..45555554..",
                 ".4555555554.", ".4555555554.", ".4455555544.", "..44555544..", "...4.44.4...",
                 "...4.44.4...", "............"});
        for (int side : {0, 1})
            for (int i = 0; i < 4; ++i)
                d.dot((side ? 7 : 3) + i % 2, 5 + i / 2, awake ? pixel(TEXT, 7) : pixel(PANEL, 1));
    });
    album.picture("path", 12, 6, [](Drawing& d) {
        d.stamp(0, 0, FRAME, {"", ".0000000....", ".0666670....", ".0666670....", ".0000000...."});
    });
});
} // namespace

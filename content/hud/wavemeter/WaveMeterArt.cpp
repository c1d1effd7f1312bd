// The head of a monster for the wave meter: asleep, awake, and lit up with burning eyes.
#include "art/Album.h"

namespace {
// Draws three 12 by 12 heads in one strip, where the column alone picks the look, and a small
// framed picture beside it in the same album.
const Recipe RECIPE([](Album& album) {
    album.sheet("sign", 12, 12).grid(3, 1, [](Drawing& d, int column, int) {
        bool awake = column > 0, lit = column == 2;
        d.stamp(0, 0, awake ? WARNING : PANEL,
                {".5........5.", ".55......55.", ".455.55.554.", ".4555555554.", "..45555554..",
                 ".4555555554.", ".4555555554.", ".4455555544.", "..44555544..", "...4.44.4...",
                 "...4.44.4...", "............"});
        // The same head with each digit two higher, 5 to 7 and 4 to 6, so both stamps must change
        // together.
        if (lit)
            d.stamp(0, 0, WARNING,
                    {".7........7.", ".77......77.", ".677.77.776.", ".6777777776.", "..67777776..",
                     ".6777777776.", ".6777777776.", ".6677777766.", "..66777766..", "...6.66.6...",
                     "...6.66.6..."});
        // Two eyes of 2 by 2 pixels, at columns 3-4 and 7-8 of rows 5-6. They come last, or the
        // stamps would cover them.
        for (int side : {0, 1})
            for (int i = 0; i < 4; ++i)
                d.dot((side ? 7 : 3) + i % 2, 5 + i / 2,
                      lit     ? pixel(TEXT, 7)
                      : awake ? pixel(TEXT, 4)
                              : pixel(PANEL, 1));
    });
    album.picture("path", 12, 6, [](Drawing& d) {
        d.stamp(0, 0, FRAME, {"", ".0000000....", ".0666670....", ".0666670....", ".0000000...."});
    });
});
} // namespace

/*
 * Replays the flash again and again, after random pauses of 5 to 10 seconds.
 */
#include "content/drop/DropFlash.h"

REGISTER(DropFlash, c) {}

void DropFlash::onReady() { flash(); }

Task DropFlash::flash() {
    for (;;) {
        co_await seconds(Program::current->random.real(5, 10));
        restart("flash");
    }
}

/*
 * Draws twenty numbers from 1 to 21 and logs them, then the sum of their signed distances from 11:
 * 14 and 8 cancel out.
 */
#include "sandbox/WhileBug.h"
#include "systems/data/Data.h"

REGISTER(WhileBug, c) {}

void WhileBug::onReady() {
    constexpr int LOWEST = 1, HIGHEST = 21, MIDDLE = 11, DRAWS = 20, THRESHOLD = 2;
    Log& log = Program::current->log;
    int off = 0;
    for (int i = 0; i < DRAWS; ++i) {
        int drawn = Data->stabilizedRandomInt(LOWEST, HIGHEST, "aaa", THRESHOLD);
        log.info(std::to_string(drawn));
        off += drawn - MIDDLE;
    }
    log.info("off " + std::to_string(off));
}

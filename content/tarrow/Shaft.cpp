/*
 * Replaces the sideways part of a downward input with a pull toward the Kolv's middle, which
 * weakens as the Tarrow gets closer.
 */
#include "content/tarrow/Shaft.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "game/Level.h"

Vec2 leadToShaft(const Tarrow& tarrow, Vec2 way) {
    constexpr double MOST_SIDEWAYS_INPUT = 0.1;   // more doesn't count as straight down
    constexpr double FULL_STEERING_DISTANCE = 12; // from the shaft's middle
    Kolv* kolv = tarrow.isInsideKolv ? Level->getKolv(tarrow.teamId) : nullptr;
    if (!kolv || way.y <= 0 || std::abs(way.x) > MOST_SIDEWAYS_INPUT) return way;
    double aside = kolv->globalPosition().x - tarrow.globalPosition().x;
    // At 6 pixels aside the pull is 0.5, from 12 on it is 1. The limit on the length keeps
    // diagonal flight from being faster.
    return Vec2(clamp(aside / FULL_STEERING_DISTANCE, -1, 1), way.y).limitLength();
}

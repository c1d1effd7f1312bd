#include "content/tarrow/Shaft.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "game/Level.h"

Vec2 leadToShaft(const Tarrow& tarrow, Vec2 way) {
    // STRAIGHT: sideways input that still counts as straight down; NEAR: pixels from the shaft's middle
    constexpr double STRAIGHT = 0.1, NEAR = 12;
    Kolv* kolv = tarrow.isInsideKolv ? Level->getKolv(tarrow.teamId) : nullptr;
    if (!kolv || way.y <= 0 || std::abs(way.x) > STRAIGHT) return way;
    double aside = kolv->globalPosition().x - tarrow.globalPosition().x;
    return Vec2(clamp(aside / NEAR, -1, 1), way.y).limitLength();
}

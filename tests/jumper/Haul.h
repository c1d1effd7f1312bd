// The third Tarrow, the jumper, with ore in tow. It aims by a pad's stick.
//   Haul haul({".....", ".T...", "11111"});
//   haul.load(4);
//   KunaiCarrier* carrier = haul.send({-1, -0.3});
#pragma once
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow3/KunaiCarrier.h"
#include "engine/scene/Scene.h"
#include "tests/jumper/Course.h"

inline Carryable* put(Vec2 at, const char* type = "iron") {
    Carryable* drop = Level->drops->networkSpawn({.type = type, .position = at});
    REQUIRE(drop);
    return drop;
}
// Skips carriers that are dying but still listed among the drops.
inline std::vector<KunaiCarrier*> carriers() {
    std::vector<KunaiCarrier*> all;
    for (auto& [uid, drop] : Level->drops->drops)
        if (auto carrier = as<KunaiCarrier>(drop.get()); carrier && !carrier->isDying())
            all.push_back(carrier);
    return all;
}

// Loads a saved carrier, as a continued run does.
inline KunaiCarrier* restore(const Dict& record, Vec2 place) {
    auto carrier = as<KunaiCarrier>(makeScene("content/tarrow/tarrow3/KunaiCarrier"));
    carrier->setTeam("team1");
    Level->drops->loadDrop(carrier);
    carrier->setGlobalPosition(place);
    // The record is read last, once the carrier has its team, its level and its place.
    carrier->deserialize(record);
    return carrier;
}
// Takes the record and the place before the carrier is freed. The pointer passed in is dead
// afterwards; go on with the one returned.
inline KunaiCarrier* comeBack(KunaiCarrier* carrier) {
    Dict record = carrier->serialize();
    Vec2 place = carrier->globalPosition();
    carrier->freeNow();
    return restore(record, place);
}

struct Haul : Course {
    explicit Haul(const Rows& rows) : Course(rows, 1) { aimByPad(); }
    // Lays each ore on the jumper itself and runs 4 steps before the next. The list holds all ores
    // laid, whether towed or not.
    std::vector<Carryable*> load(int count) {
        std::vector<Carryable*> all;
        for (int i = 0; i < count; ++i) {
            all.push_back(put(place()));
            steps(4);
        }
        return all;
    }
    size_t towed() const { return jumper->carriedCarryables.size(); }
    // Sets the aim directly, without the stick. Returns null if there is no carrier after two
    // steps, otherwise the last in the order of the drops, which is an older one if none was sent.
    KunaiCarrier* send(Vec2 way) {
        jumper->aimDirectionInput = way;
        jumper->deploySingleCarrier();
        steps(2);
        return carriers().empty() ? nullptr : carriers().back();
    }
};

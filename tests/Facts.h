// What a program knows about the things in the level, as lines of text. After some seconds of rest, all
// machines of a party must know the same.
#pragma once
#include "content/drop/Drop.h"
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/Monster.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/tarrow2/Bundle.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/core/TextForm.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include <set>

// Describes the level as the current program sees it, so enter the machine in question before the
// call. The sets of two machines can then be compared directly, and a line found in only one of
// them shows what differs.
inline std::set<std::string> facts() {
    std::set<std::string> all;
    auto note = [&](const std::string& what, std::vector<std::string> parts) {
        // Machines may list the same things in different order. Sorting makes the carriers {"p2",
        // "p1"} of iron drop 7 read "iron 7 hangs on p1 p2" everywhere.
        std::ranges::sort(parts);
        std::string line = what;
        for (auto& part : parts) line += " " + part;
        all.insert(line);
    };
    for (auto& [uid, drop] : Level->drops->getAllDrops()) {
        auto delivered = as<Drop>(drop.get());
        // Drops that are about to vanish are left out, as one machine may have removed them a
        // little earlier than another.
        if (!drop || drop->isDying() || (delivered && delivered->absorbed)) continue;
        std::vector<std::string> carriers;
        for (auto& each : drop->carriedBy) {
            auto tarrow = as<Tarrow>(each);
            auto carrier = as<Carryable>(each);
            // Empty entries are skipped. A Tarrow counts by its player's id, another Carryable by
            // its UID, and anything else only by the name of its class.
            if (each)
                carriers.push_back(tarrow    ? tarrow->playerId
                                   : carrier ? "carrier" + std::to_string(carrier->UID)
                                             : std::string(as<Node>(each)->classInfo().name));
        }
        // A drop without carriers still gets its line, so a drop that is missing on one machine
        // shows up too.
        note(drop->type + " " + std::to_string(uid) + " hangs on", carriers);
    }
    for (auto& [uid, bundle] : Level->drops->bundles)
        if (auto known = as<Bundle>(bundle); known && !known->isDying()) {
            std::vector<std::string> members;
            for (Carryable* each : known->members()) members.push_back(std::to_string(each->UID));
            // A bundle without members leaves no line: a machine that still keeps the empty bundle
            // agrees with one that has deleted it.
            if (!members.empty()) note("bundle " + std::to_string(uid) + " holds", members);
        }
    tree().each<GoblinBurrow>("goblin_holes", [&](GoblinBurrow& hole) {
        note("hole", {std::to_string(hole.UID), toText(hole.cell()), std::to_string(hole.progress)});
    });
    if (auto trees = Level->map->descendant<MineralTrees>("MineralTrees"))
        for (MineralTree* tree : trees->all()) {
            std::vector<std::string> roots;
            for (Vec2i root : tree->record.roots) roots.push_back(toText(root));
            note("tree " + std::to_string(tree->record.uid) + " has", roots);
        }
    tree().each<Monster>("monster", [&](Monster& monster) {
        // Only class and number are compared, so machines may see the monster at different places
        // and still agree.
        note("monster", {std::string(monster.classInfo().name), std::to_string(monster.UID)});
    });
    for (auto ore : {"iron", "water", "sand"})
        note(std::string("stock of ") + ore, {toText(Data->of("team1", ".inventory." + std::string(ore)))});
    for (Tarrow* tarrow : Tarrows->getAll()) note("player", {tarrow->playerId, tarrow->techId});
    return all;
}

// A mine with a Kolv above it, the same on several machines. Each player has the fourth Tarrow.
//   Colony colony(TUNNEL);
//   auto hole = colony.dugHole({3, 4});
#pragma once
#include "content/kolv/Kolv.h"
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/tarrow/tarrow4/goblins/GoblinVine.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/scene/Scene.h"
#include "tests/tarrow/Crew.h"

// The open cells form a tunnel two rows high and eleven cells wide, with solid rock on every side.
const Rows TUNNEL{"111111111111111111111", "111111111111111111111", "111111111111111111111",
                  "11111...........11111", "11111.....T.....11111", "111111111111111111111",
                  "111111111111111111111"};

struct Colony : Crew {
    explicit Colony(const Rows& mine = TUNNEL, int clients = 0, Weather weather = {})
        : Crew(clients, weather, LEVEL_STAGE_SYNC, "tarrow4", mine) {
        for (size_t i = 0; i < size(); ++i) {
            (*this)[i];
            // Each machine gets a Kolv of its own. Name, team and the entry in the level are set
            // before it joins the tree, so whatever runs on joining can already find them.
            auto kolv = makeScene<Kolv>("content/kolv/kolv1/Kolv1");
            REQUIRE(kolv);
            kolv->setName("team1Kolv");
            kolv->teamId = "team1";
            Level->kolvsByTeamId["team1"] = kolv;
            tree().root()->add(kolv);
        }
        seconds(1);
        (*this)[0];
    }
    // Rounds to the nearest step. Without the 0.5, a quotient of 5.9999 would be cut to 5 steps
    // instead of 6.
    void seconds(double time) { steps(int(time / STEP + 0.5)); }
    // Also selects the machine, so the lines after a call work on it too.
    Goblins& on(size_t machine) {
        (*this)[machine];
        return *Goblins::of("team1");
    }
    static void set(std::string_view what, const Value& value) {
        Data->apply("player1.tarrow4", what, value);
    }
    // Works on the host and returns the host's hole, finished. The newest hole is the last in the
    // group. Six punches and six seconds complete it, and >= allows for a hole that has already
    // gone further.
    GoblinBurrow* dugHole(Vec2i cell) {
        auto& goblins = on(0);
        Vec2 place = Level->map->getTilePos(cell);
        Tarrows->getTarrow("player1")->setPosition(place);
        goblins.spawnHole("player1", place);
        auto hole = as<GoblinBurrow>(tree().group("goblin_holes").back());
        REQUIRE(hole);
        for (int i = 0; i < 6; ++i) hole->receivePunch();
        seconds(6);
        on(0);
        CHECK(hole->progress >= GoblinBurrow::DUG);
        return hole;
    }
};

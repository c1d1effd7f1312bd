// A Kolv of team1 with 1000 health, on every machine of a session, without a level around it.
//   Base base;                    // alone
//   Base base(0, "kolv3");        // another kind
//   Base party(1);                // with one client; party.on(1) makes its program the current one
#pragma once
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "tests/Party.h"

// Builds each machine in turn with its own services, network state, drops and Kolv, and marks all
// as already in the level, so no joining takes place. The static helpers work on whichever machine
// is current; that is the host after construction, until on() selects another.
class Base : public Party {
public:
    explicit Base(int clients = 0, const std::string& kind = "kolv1") : Party(clients) {
        Dict rules;
        for (size_t i = 0; i < size(); ++i) {
            std::vector<int> ids;
            for (size_t other = 0; other < size(); ++other) ids.push_back(id(other));
            makeServices((*this)[i]);
            Network->setStepping(true);
            // Each machine lists all the others but not itself: of three, machine 1 lists 0 and 2.
            for (size_t other = 0; other < size(); ++other) {
                if (other == i) continue;
                auto client = std::make_shared<Client>();
                client->peerId = ids[other], client->connectionState = LEVEL_STAGE_SYNC;
                Network->clients.push_back(client);
            }
            Network->localConnectionState = LEVEL_STAGE_SYNC;
            Level->loadout = Loadout::default_();
            // The host must come first, as the later machines replace their data with the copy
            // taken here.
            if (i == 0) {
                GameWorld->prepareCleanData();
                set(".kolv.maxhealth", 1000), set(".kolv.health", 1000);
                set(".kolv.mainweapons", 0); // no weapon, unless a test adds one
                rules = Data->serialize();
            } else
                Data->replaceAll(rules);
            Level->drops = tree().root()->add(makeScene<Drops>("content/map/drops/Drops"));
            build(kind);
        }
        on(0);
    }
    void on(size_t player) { (*this)[player]; }
    // Rounds to the nearest step, since a quotient such as 59.9999 would otherwise be cut to 59.
    void seconds(double time) { steps(int(time / STEP + 0.5)); }
    static Kolv* kolv() { return Level->getKolv("team1"); }
    static void set(std::string_view key, const Value& value) { Data->apply("team1", key, value); }
    static double get(std::string_view key) { return Data->real("team1", key); }

private:
    static void build(const std::string& kind) {
        // "kolv1" gives "content/kolv/kolv1/Kolv1": only the first letter of the last part
        // changes.
        auto kolv = makeScene<Kolv>("content/kolv/" + kind + "/K" + kind.substr(1));
        REQUIRE(kolv);
        kolv->setName("team1Kolv");
        kolv->teamId = "team1";
        // Entered by team before init() runs, so that Level can already find this Kolv.
        Level->kolvsByTeamId["team1"] = kolv;
        tree().root()->add(kolv);
        kolv->init();
    }
};

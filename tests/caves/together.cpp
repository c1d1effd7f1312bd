// Players use every cave over a bad line, and one joins later.
#include "content/caves/FindCave.h"
#include "content/gadgets/droneyard/DroneDispatcher.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/shared/ResourceGrabber.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Content.h"
#include "tests/Trip.h"

namespace {
// Adds the three seasonal kinds to those in the table. The order decides where hide() puts each
// cave, so it has to be the same on every machine.
std::vector<std::string> kinds() {
    std::vector<std::string> all;
    for (auto& [id, scene] : content::CAVE_SCENES) all.emplace_back(id);
    for (auto id : {"vovideded", "lunar", "halloween"}) all.emplace_back(id);
    return all;
}

struct Expedition : Trip {
    explicit Expedition(int guests) : Trip(guests, {.delay = 0.1, .loss = 0.05}) {
        setOff();
        seconds(4);
        // Each machine that is there from the start gets the caves by hand, at the same places,
        // since the level is already running.
        for (size_t i = 0; i < size(); ++i) hide(i);
    }
    // Puts all caves, still hidden, beside the mine of one machine. A machine that joins later builds them
    // from the host's data.
    void hide(size_t i) {
        (*this)[i];
        Map& map = *Level->map;
        // Starts two cells to the right of the mine's used area, so no cave lies over the mine. It
        // is worked out once, before the caves' own cells change that area.
        Vec2i corner = map.getTileData().getUsedRect().end() + Vec2i(2, -20);
        Placements added;
        for (auto& id : kinds()) {
            auto cave = makeScene<Cave>(Cave::sceneOf(id));
            cave->updateUsedTileCoords();
            for (Vec2i cell : cave->tileCoords) map.getTileData().clearResource(corner + cell);
            map.cavePlacements[id] = {corner};
            REQUIRE(map.addLandmark(corner, cave));
            // Lays the caves in pairs, one five cells below the other, and each pair seven cells
            // to the right of the last: (0, 0), (0, 5), (7, 0), (7, 5) from the first corner. The
            // entry added below is there only to keep this count going.
            corner += added.size() % 2 ? Vec2i(7, -5) : Vec2i(0, 5);
            added[id];
        }
    }
    std::map<std::string, Cave*> caves(size_t i) {
        (*this)[i];
        std::map<std::string, Cave*> all;
        tree().each<Cave>("cave", [&](Cave& cave) {
            // Asking for the caves also uncovers those still hidden, so the first call on a
            // machine changes its world. Further calls leave revealed caves as they are.
            if (!cave.isRevealed()) cave.tileRevealed(cave.coord);
            // Keyed by scene path, so the caves come in the same order on each machine and the
            // texts of seen() can be compared.
            all[cave.scenePath()] = &cave;
        });
        return all;
    }
    // What each cave shows on a machine. Leaves out its clocks, as only the host uses them.
    std::string seen(size_t i) {
        std::string all;
        for (auto& [scene, cave] : caves(i)) {
            all += scene.substr(scene.rfind('/') + 1) + ":";
            for (auto& [key, value] : cave->serialize())
                if (value.kind() == Value::Kind::Bool)
                    all += " " + key.text() + (value.as<bool>() ? "+" : "-");
            if (auto dispatcher = cave->child<DroneDispatcher>())
                all += " drones " + std::to_string(dispatcher->getOwnDrones().size());
            all += "\n";
        }
        std::map<std::string, int> drops;
        for (auto& [uid, drop] : Level->drops->drops)
            // ore isn't compared, as drones carry it about meanwhile
            if (drop && drop->carryableType != "resource") ++drops[drop->type];
        for (auto& [type, count] : drops) all += type + " " + std::to_string(count) + "\n";
        // Needs three players in the game. A fourth one who joins later is left out, so the text
        // stays comparable.
        for (auto player : {"player1", "player2", "player3"})
            all += Tarrows->getTarrow(player)->skinId + "\n";
        return all;
    }
};
} // namespace

TEST_CASE("every used cave looks the same on all machines, also on one that joins later") {
    Expedition party(2);
    // Lays what each cave asks for right at its grabber, on the host, whose caves are revealed by
    // this call.
    for (auto& [scene, cave] : party.caves(0)) {
        for (auto& node : cave->children())
            if (auto grabber = as<ResourceGrabber>(node.get()))
                Level->drops->networkSpawn(
                    {.type = grabber->dropType, .position = grabber->globalPosition(), .team = "team1"});
    }
    for (size_t i : {1, 2}) party.caves(i);
    party.seconds(9);
    // Machine 1 gets a second turn after machine 2 has used what it could. canUse() decides each
    // time what is still open to that player.
    for (size_t i : {1, 2, 1})
        for (auto& [scene, cave] : party.caves(i)) {
            auto shared = as<SharedUse>(cave);
            Tarrow* tarrow = Tarrows->first(); // the player of this machine
            for (int what = 0; shared && what < shared->uses(); what += 2)
                if (shared->canUse(tarrow, what)) shared->use(tarrow, what);
        }
    party.seconds(4);
    // Waits at most 10 * 0.1 = 1 second for the two to agree, and stops as soon as they do.
    for (int patience = 10; patience > 0 && party.seen(1) != party.seen(0); --patience)
        party.seconds(0.1); // a bomb bursts on a client a moment later than on the host
    std::string host = party.seen(0);
    // Machines on which nothing had happened would agree as well. These four checks show that the
    // caves were really used: the helmet is taken, and the drone, the drillbots and the suit are
    // there.
    CHECK(host.find("hasHelmet-") != host.npos);
    CHECK(host.find("drones 1") != host.npos);
    CHECK(host.find("drillbot 2") != host.npos);
    CHECK(host.find("skin3") != host.npos);
    for (size_t i : {1, 2}) CHECK(party.seen(i) == host);

    // This machine comes after everything has been used, so it has to build the caves in their
    // used state.
    size_t late = party.come();
    party.seconds(4);
    party.caves(late);
    party.seconds(1);
    CHECK(party.seen(late) == party.seen(0));
}

TEST_CASE("over a slow line a held key plucks the iron tree bare within two seconds") {
    Expedition party(1);
    auto tree = party.caves(1).at("content/caves/treecave/IronTreeCave");
    // The call of caves() above has left machine 1 selected, so this is the guest's own Tarrow.
    Tarrow* tarrow = Tarrows->first();
    tarrow->teleport(tree->globalPosition() + tree->getPixelSize() / 2);
    party.seconds(0.5);
    party[1].press("ui_select");
    double time = 0;
    // Running a step may leave another machine selected, so the guest's is chosen again each time.
    for (; time < 4 && tarrow->carriedCarryables.size() < 5; time += STEP) party.steps(1), party[1];
    party[1].release("ui_select");
    CHECK(time <= 1.8);
    CHECK(tarrow->carriedCarryables.size() == 5);
}

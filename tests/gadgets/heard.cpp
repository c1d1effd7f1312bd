// A gadget's sound that the player who uses it hears must be heard by all others, too.
#include "content/gadgets/onewayteleporter/OneWayTeleporter.h"
#include "content/gadgets/repellent/Repellent.h"
#include "content/gadgets/ressourcepacker/ResourcePacker.h"
#include "content/gadgets/suitblaster/SuitBlaster.h"
#include "content/gadgets/teleporter/TeleporterStation.h"
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "tests/hunt/Hunt.h"
#include <set>

namespace {
// Collects the names of the sounds below a node that should be playing right now. A short sound
// can be over soon, so this has to be called at each step; the set keeps a name just once.
void hear(Node& node, std::set<std::string>& heard) {
    if (auto sound = as<Sound>(&node); sound && sound->shouldPlay) heard.insert(sound->name());
    for (auto& child : node.children()) hear(*child, heard);
}
template <class T> T* inKolv() {
    // The star also finds a node whose name has something added after the name of its type.
    return Level->getKolv("team1")->descendant<T>(std::string(T::info().name) + "*");
}
// The gadget is looked up by a function and not stored, as each machine has its own, and the
// current machine decides which one is found.
struct Gadget {
    const char* id;
    std::function<Node*(Tarrow*)> of;
    std::function<bool(Tarrow*)> press;
    std::set<std::string> sounds;
};
template <class T> Gadget worn(const char* id, std::set<std::string> sounds) {
    return {id, [](Tarrow* tarrow) { return tarrow->child<T>(); },
            [](Tarrow* tarrow) {
                auto gadget = tarrow->child<T>();
                // The second action is tried only if the first one returns false.
                return gadget->executeSpecial1(tarrow) || gadget->executeSpecial2(tarrow);
            },
            std::move(sounds)};
}
} // namespace

TEST_CASE("all machines hear the same sounds of a gadget, whichever player has pressed") {
    const Gadget GADGETS[] = {
        worn<SuitBlaster>("suitblaster", {"PressSound"}),
        worn<ResourcePacker>("resourcepacker", {"PackingSound"}),
        worn<OneWayTeleporter>("tarrowonewayteleporter", {"PressSound"}),
        {"teleporter",
         [](Tarrow*) { return inKolv<TeleporterStation>(); },
         [](Tarrow* tarrow) { return inKolv<TeleporterStation>()->useHit(tarrow); },
         {"PickupSound", "PressSound"}},
        {"",
         [](Tarrow*) { return inKolv<Repellent>(); },
         [](Tarrow* tarrow) { return inKolv<Repellent>()->useHit(tarrow); },
         {"PressSound", "ReleaseSound", "RepellentActiveSound"}},
    };
    for (size_t presser : {0, 1})
        for (auto& gadget : GADGETS) {
            CAPTURE(presser);
            CAPTURE(gadget.id);
            std::string player = "player" + std::to_string(presser + 1);
            // The repellent is there from the start as the primary gadget, so its entry needs no
            // upgrade.
            Hunt hunt(1, withMeeting(),
                      [](LevelStartData& data) { data.loadout->kolvs[0]->primaryGadgetId = "repellent"; });
            hunt[0];
            GameWorld->runStarted = true;
            // Almost fully grown, so that it can be used after the short wait below.
            Data->apply("team1.repellent.currentgrowth", 0.999);
            // Tells worn gadgets from stations by their single sound, which holds for the table
            // above. A worn gadget with two sounds would need another mark. Worn ones belong to a
            // player, as in "player1.suitblaster".
            bool isWorn = gadget.sounds.size() == 1;
            if (*gadget.id) GameWorld->serverAddUpgrade((isWorn ? player + "." : "") + gadget.id, "team1");
            hunt.seconds(4);
            hunt[presser];
            if (isWorn) Tarrows->getTarrow(player)->teleport({0, 100});
            hunt.seconds(0.5);
            hunt[presser];
            // Pressed on the player's own machine only, so what the other machine plays has to
            // reach it over the network.
            REQUIRE(gadget.press(Tarrows->getTarrow(player)));
            std::set<std::string> heard[2];
            // Both machines are listened to before each step, so that a sound that begins with the
            // press itself is not missed.
            for (int step = 0; step < 30; ++step) {
                for (size_t machine : {0, 1}) {
                    hunt[machine];
                    hear(*gadget.of(Tarrows->getTarrow(player)), heard[machine]);
                }
                hunt.steps(1);
            }
            // The sets must be equal, so a sound too many fails just like a missing one.
            for (size_t machine : {0, 1}) CHECK(heard[machine] == gadget.sounds);
        }
}

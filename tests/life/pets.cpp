// Pets: where they sit, on all machines and after loading, and which players they greet.
#include "content/pets/Pets.h"
#include "content/drop/egg/Egg.h"
#include "content/kolv/Kolv.h"
#include "content/pets/Pet.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Layer.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/CameraBase.h"
#include "game/loadout/LoadoutKolv.h"
#include "stages/loadout/LoadoutChoice.h"
#include "systems/audio/Sound.h"
#include "tests/kolv/Crew.h"
#include "tests/level/Night.h"
#include "tests/life/Den.h"
#include "tests/loadout/Visit.h"
#include "tests/modes/Arena.h"
#include <set>

// Puts pets into single levels, into games of several machines and into the hall, and checks what
// the players would see of them. Pets::of("team1") adds, swaps, saves and restores them, and
// sitting() turns the outcome into a text that can be compared between machines or before and
// after loading. sitting() and only() read the tree of the machine picked last, so a test with
// several machines has to pick one with crew.on() or arena[] first.
REGISTER(Bridge, c) {}
REGISTER(Gun, c) {}

namespace {
// Writes id, place, x and hatchedThisRun for each pet, such as "pet3 pos2 14 0, ". x is cut to a
// whole number, so tiny differences don't count. Dying pets are left out, and without any pets the
// text is empty. Some tests rely on the id standing first.
std::string sitting() {
    std::string all;
    for (Node* node : tree().group("pets"))
        if (auto pet = as<Pet>(node); !pet->isDying())
            all += pet->id + " " + pet->currentPos + " " + std::to_string(int(pet->position().x)) + " " +
                   std::to_string(pet->hatchedThisRun) + ", ";
    return all;
}
// Needs at least one pet in the tree. Unlike sitting() it may return a dying one, and with several
// pets it takes the first of the group.
Pet* only() { return as<Pet>(tree().group("pets")[0]); }
} // namespace

TEST_CASE("each pet sits at each Kolv, and moves while nobody can see it") {
    for (int kind : {1, 2, 3, 4, 5}) {
        Crew crew(0, "kolv" + std::to_string(kind));
        for (int number = 1; number <= 13; ++number) {
            INFO(kind << " " << number);
            Pets::of("team1")->only("pet" + std::to_string(number));
            crew.steps(2);
            REQUIRE(tree().group("pets").size() == 1);
            CHECK(only()->isVisible());
        }
        std::string before = only()->currentPos;
        crew.tarrow(0)->setPosition({0, 290});
        crew.seconds(40);
        CHECK(only()->currentPos == before);
        // Depth decides: 40 seconds at y 290 moved nothing, and now one second at 400 is enough.
        crew.tarrow(0)->setPosition({0, 400});
        crew.seconds(1);
        CHECK(only()->currentPos != before);
    }
}

TEST_CASE("players who are deep enough for pets to move can't see them, even at a split screen") {
    for (int players : {1, 2, 3, 4}) {
        CAPTURE(players);
        Night night;
        if (players > 1) Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        for (int device = 0; device < players; ++device) Lobby->simpleAdd(players > 1 ? device : ANY_DEVICE);
        night.start();
        night.seconds(3);
        for (int step = 0; step < 180; ++step) {
            for (Tarrow* tarrow : Tarrows->getAll()) tarrow->setGlobalPosition({0, 300});
            night.steps(1);
        }
        tree().each<CameraBase>("cameras", [](CameraBase& camera) {
            // Half the view's height, divided by the zoom, is taken off the camera's y to get the
            // top edge of the picture. With 400 units in view, a camera at y 300 would show 100 to
            // 500, which passes.
            if (camera.isCurrent())
                CHECK(camera.globalPosition().y - camera.view().logicalSize().y / camera.zoom() / 2 > 0);
        });
    }
}

TEST_CASE("pets are the same on all machines and after a save, and unknown pets are refused") {
    Crew crew(2);
    Pets::of("team1")->addPet("pet3");
    Pets::of("team1")->addPet("pet1", true);
    crew.seconds(1);
    std::string host = (crew.on(0), sitting());
    for (size_t i : {1, 2}) {
        crew.on(i);
        CHECK(sitting() == host);
    }
    crew.on(0);
    Dict saved = Pets::of("team1")->serialize();
    // Clears the pets, so that the match after deserialize() can only come from the saved data.
    Pets::of("team1")->only("");
    crew.seconds(1);
    crew.on(0);
    CHECK(sitting().empty());
    Pets::of("team1")->deserialize(saved);
    crew.seconds(1);
    for (size_t i : {0, 1, 2}) {
        crew.on(i);
        INFO(i);
        CHECK(sitting() == host);
    }
    crew.on(0);
    for (auto id : {"../x", "pet99", "pet"}) Pets::of("team1")->addPet(id);
    CHECK(crew[0].takeErrors().size() == 3);
    CHECK(sitting() == host);
}

TEST_CASE("a late guest sees the pets where the others see them, and pets act alike on all machines") {
    Arena arena({.mode = "relichunt", .seats = 4});
    arena.come();
    arena[0];
    Pets::of("team1")->addPet("pet3"), Pets::of("team1")->addPet("pet1", true);
    auto checkAll = [&] {
        std::string host = (arena[0], sitting());
        // Without this, empty texts on all machines would count as equal.
        CHECK(host.find("pet3") != std::string::npos);
        for (size_t i = 1; i < arena.size(); ++i) {
            CAPTURE(i);
            CHECK((arena[i], sitting()) == host);
        }
    };
    std::vector<std::string> antics[2];
    for (int step = 0; step < 60 * 60; ++step) {
        arena.steps(1);
        for (size_t i : {0, 1}) {
            arena[i];
            auto& now = only()->descendant<AnimatedSprite>("Sprite")->animation();
            // Notes changes only, so the lists compare the order of the animations and not the
            // exact step at which each one starts.
            if (antics[i].empty() || antics[i].back() != now) antics[i].push_back(now);
        }
    }
    CHECK(antics[0].size() > 3);
    CHECK(antics[0] == antics[1]);
    arena.come();
    checkAll();
    arena[0];
    Dict saved = Pets::of("team1")->serialize();
    Pets::of("team1")->only("");
    arena.seconds(1);
    arena[0];
    Pets::of("team1")->deserialize(saved);
    // This guest joins right after the loading, so the restored pets have to reach it too.
    arena.come();
    checkAll();
}

TEST_CASE("an egg hatches the same pet on all machines, and a win unlocks it for each player") {
    Crew crew(1);
    // The lists are set on both machines. With pet5 as the single choice, the pet that hatches is
    // known beforehand.
    for (size_t i : {0, 1})
        crew.on(i), GameWorld->unlockablePets = {"pet5"}, GameWorld->unlockedPets = {"pet1"};
    crew.on(0);
    Vec2 nest = as<Node2D>(Crew::kolv()->getDropTarget("egg"))->globalPosition() - Vec2(0, 8);
    REQUIRE(Level->drops->networkSpawn({.type = "egg", .position = nest, .team = "team1"}));
    for (size_t i : {0, 1})
        for (size_t player : {0, 1}) crew.on(i), Crew::tarrow(player)->setPosition({0, 900});
    crew.seconds(56);
    crew.on(0);
    std::string host = sitting();
    CHECK(host.starts_with("pet5 "));
    for (size_t i : {0, 1}) {
        crew.on(i);
        INFO(i);
        CHECK(sitting() == host);
        // Has to be set before the scene below is added, as the unlocked pets are checked straight
        // after that.
        GameWorld->won = true;
        tree().root()->add(make<Layer>())->add(makeScene("content/gamemode/unlockables/SpecialUnlocks"));
        CHECK(GameWorld->unlockedPets == Ids{"pet1", "pet5"});
    }
}

TEST_CASE("a pet greets players who come home unless it sleeps, and disappears when the Kolv falls") {
    Night night;
    night.spoil = [](LevelStartData& data) { data.loadout->kolvs[0]->petId = "pet4"; };
    night.start();
    night.seconds(3);
    REQUIRE(sitting().starts_with("pet4"));
    auto bubble = only()->child<Node2D>("EmoteSprite");
    night.seconds(2);
    Data->event("team1.event.tarrows.insidekolv", false, true);
    CHECK(bubble->isVisible());
    // The bubble has to be gone before the second event, or the check after it would say nothing
    // about a sleeping pet.
    night.seconds(1.7);
    CHECK(!bubble->isVisible());
    only()->currentPos = "pos4";
    Data->event("team1.event.tarrows.insidekolv", false, true);
    CHECK(!bubble->isVisible());
    Level->getKolv("team1")->onGameLost();
    CHECK(!only()->isVisible());
}

TEST_CASE("a pet's scene sets the order of its animations, its sounds and where its bubble stands") {
    Crew crew;
    Pets::of("team1")->only("pet1");
    Pet* pet = only();
    auto body = pet->descendant<AnimatedSprite>("Sprite");
    auto snore = pet->child<Sound>("Pos4Idle");
    auto bubble = pet->child<Node2D>("EmoteSprite");
    // Left to chance, the order of animations expected below would not be fixed.
    pet->randomAction = false;
    pet->emotePositionByAnimationPos.set("pos1", List({3, -18}));
    pet->zIndexByKolv.set("kolv1", Dict{{"pos1", 7}});
    // setPlace() goes by the node's name: Position1_right becomes pos1 and mirrors the bubble from
    // x 3 to -3. The node is freed at once, so the pet must not hold on to it.
    auto sit = [&](const char* name) {
        auto place = make<Node2D>();
        place->setName(name);
        pet->setPlace(*place, true, 1);
        place->free();
    };
    sit("Position4");
    CHECK(snore->shouldPlay);
    sit("Position1_right");
    CHECK(!snore->shouldPlay);
    CHECK(pet->drawOrder() == 7);
    CHECK(bubble->position() == Vec2(-3, -18));
    std::vector<std::string> seen;
    for (int i = 0; i < 60 * 30 && seen.size() < 4; ++i) {
        if (seen.empty() || seen.back() != body->animation()) seen.push_back(body->animation());
        crew.steps(1);
    }
    CHECK(seen == std::vector<std::string>{"pos1_idle", "pos1_action", "pos1_action_look", "pos1_idle"});
}

TEST_CASE("a developer key moves a pet through all its places") {
    Crew crew;
    Pets::of("team1")->addPet("pet1");
    std::set<std::string> met;
    for (int i = 0; i < 6; ++i) {
        // Four presses with devMode on go round the three places. The last two, with it off, must
        // not lead to any other.
        GameWorld->devMode = i < 4;
        crew.tap(0, "f3");
        met.insert(only()->currentPos);
    }
    CHECK(met == std::set<std::string>{"pos1", "pos2", "pos4"});
}

TEST_CASE("a pet that was unlocked can be chosen in the hall") {
    Visit visit;
    GameWorld->unlockedPets = {"pet1", "pet3"};
    // The hall was first entered before these pets were unlocked, so the test leaves for the title
    // and enters it again.
    StageManager->startStage("stages/title/title");
    visit.seconds(2);
    visit.enterHall();
    auto choose = [&](const char* id) {
        auto choice = visit.hall()->descendant<LoadoutChoice>(id);
        REQUIRE(choice);
        choice->select(visit.tarrow());
        visit.seconds(0.5);
        return Level->loadout->kolvs[0]->petId + " " + sitting().substr(0, 4);
    };
    CHECK(choose("pet3") == "pet3 pet3");
    CHECK(choose("pet1") == "pet1 pet1");
    // pet0 leaves nobody sitting, so sitting() is empty and only the space follows the id.
    CHECK(choose("pet0") == "pet0 ");
}

TEST_CASE("a pet stays where it is while a player in the cabin or at a periscope may see it") {
    Den den("yellow");
    Pets::of("team1")->addPet("pet3");
    auto pet = as<Pet>(tree().group("pets").at(0));
    Den::tarrow()->setIsVirtuallyInsideKolv(true); // as while a player sits in the remote-control cabin
    Vec2 deep(0, 400), before = pet->position();
    den.stay(deep, 40);
    CHECK(pet->position().distanceTo(before) == 0);
    Den::tarrow()->setIsVirtuallyInsideKolv(false);
    // Five seconds are enough once the flag is off, so it was the flag that held the pet for the
    // 40 seconds before.
    den.stay(deep, 5);
    CHECK(pet->position().distanceTo(before) > 0);
}

TEST_CASE("two pets never sit inside each other") {
    Crew crew;
    Pets::of("team1")->addPet("pet1");
    Pets::of("team1")->addPet("pet3", true);
    crew.tarrow(0)->setPosition({0, 900}); // deep in the mine, so that the pets may move
    for (int look = 0; look < 20; ++look) {
        // Gives the pets over ten minutes, 20 times 31 seconds, in which they could end up in the
        // same place.
        crew.seconds(31);
        auto pets = tree().group("pets");
        REQUIRE(pets.size() == 2);
        CHECK(pets[0]->as2D()->position().distanceTo(pets[1]->as2D()->position()) > 8);
    }
}

// Progress must survive damaged files, new versions, and sessions with others.
#include "engine/core/ClassInfo.h"
#include "engine/io/Json.h"
#include "engine/io/Sealed.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/loadout/GadgetPlace.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/Session.h"
#include "tests/records/Start.h"

namespace {
// Number 0 is the newest state and higher numbers are older: the test that spoils slot(0) then
// expects the progress of the start before. slot(1), for example, gives savegame4_full1.json.
std::string slot(int number) { return "savegame4_full" + std::to_string(number) + ".json"; }
// Starts the program three times. Each time one more thing is unlocked.
void play(const Folder& folder) {
    // Start lives for one pass of the loop, so the next pass begins by loading what this one
    // saved. After the last pass the newest file has world2 to world4, and the one before it has
    // world2 and world3.
    for (auto element : {"world2", "world3", "world4"}) {
        Start start(folder);
        GameWorld->unlockElement(element);
        SaveGame->saveRollingMetaState();
        // A second save in the same program must not push the state of the previous start out of
        // slot 1. Otherwise slot 1 would hold world4 too, and the damage test would fail.
        SaveGame->saveRollingMetaState();
    }
}
} // namespace

TEST_CASE("content that a mod adds stays unlocked when progress is loaded again") {
    TemporaryFolder folder;
    Start start(Folder(folder.path));
    Data->registerPet("pet99"), Data->registerSkin("tarrow1", "skin99");
    Data->registerRunModifier("upsidedown");
    // The first pass checks the state right after registering and then loads; the second checks
    // what that load has left. Nothing is saved in between.
    for (bool again : {false, true}) {
        CAPTURE(again);
        CHECK(holds(GameWorld->unlockedPets, "pet99"));
        CHECK(holds(GameWorld->unlockedSkins["tarrow1"], "skin99"));
        CHECK(holds(GameWorld->unlockedRunModifiers, "upsidedown"));
        SaveGame->loadRollingMetaState();
    }
}

TEST_CASE("a damaged progress file gives way to the one before, and with none left nothing is written") {
    // The first two faults break the bytes and the third leaves none. The last one writes a
    // correctly sealed file whose JSON is a list, so that only the shape of the content is wrong.
    const std::pair<const char*, std::function<void(const Folder&, const std::string&)>> FAULTS[] = {
        {"cut short",
         [](auto& folder, auto& path) {
             auto bytes = *folder.readBytes(path);
             bytes.resize(bytes.size() / 2);
             folder.writeBytes(path, bytes);
         }},
        {"one byte changed",
         [](auto& folder, auto& path) {
             auto bytes = *folder.readBytes(path);
             // One flipped bit keeps the length as it was, so the damage has to be noticed from
             // the content. The index needs a file of at least nine bytes.
             bytes[bytes.size() - 9] ^= 1;
             folder.writeBytes(path, bytes);
         }},
        {"empty", [](auto& folder, auto& path) { folder.writeText(path, ""); }},
        {"a list", [](auto& folder, auto& path) { writeSealed(folder, path, "[1, 2]", ""); }},
    };
    for (auto& [name, spoil] : FAULTS) {
        CAPTURE(name);
        TemporaryFolder place;
        Folder folder(place.path);
        play(folder);
        spoil(folder, slot(0));
        {
            Start start(folder);
            // One damaged file gives one error. Slot 1 then supplies the progress: it has world3
            // from the second start, while world4 came with the third.
            CHECK(start.takeErrors().size() == 1);
            CHECK(GameWorld->isUnlocked("world3"));
            CHECK_FALSE(GameWorld->isUnlocked("world4"));
            CHECK(GameWorld->notifyDamagedMetaFile);
            CHECK_FALSE(GameWorld->notifyAllMetaFileDamaged);
        }
        // Slot 0 is still damaged from before, so with these two no readable state is left.
        spoil(folder, slot(1)), spoil(folder, slot(2));
        // The old number gives handleVersionChange() a difference to act on. With readable
        // progress it replaces the number in this file, as the test on updates checks. Here both
        // this file and slot 0 have to stay as they are.
        folder.writeText("version.txt", "v0.0.9.0");
        auto before = folder.readBytes(slot(0));
        Start start(folder);
        CHECK(start.takeErrors().size() == 4);
        CHECK(GameWorld->notifyAllMetaFileDamaged);
        GameWorld->version = "v0.1.0.0";
        GameWorld->handleVersionChange();
        SaveGame->saveRollingMetaState();
        CHECK(folder.readBytes(slot(0)) == before);
        CHECK(folder.readText("version.txt") == "v0.0.9.0");
        // Deleting ends the ban on writing: the load then gives basic content such as kolv1, and
        // the next save creates slot 0 again.
        SaveGame->deleteAllMetaState(); // the player deletes all progress
        SaveGame->loadRollingMetaState();
        CHECK(GameWorld->isUnlocked("kolv1"));
        SaveGame->saveRollingMetaState();
        CHECK(folder.exists(slot(0)));
    }
}

TEST_CASE("what one of two open windows unlocks isn't lost when the other one saves") {
    TemporaryFolder folder;
    // Both programs start on the same folder before either unlocks something, so neither has the
    // other's additions in memory. enter() decides which of them GameWorld and Platform refer to.
    Start first{Folder(folder.path)}, second{Folder(folder.path)};
    first.enter();
    GameWorld->unlockElement("world4");
    // maze is 2 here but 1 in the window that saves later. The higher number has to win for each
    // key, which gives maze 2 and showdown 1, not simply the values written last.
    GameWorld->assignmentProgress = {{"maze", 2}};
    Platform->unlockAchievement("CLIMBER"), Platform->storeStats();
    // SaveGame isn't called here, so the unlocked things have to reach the disk without an
    // explicit save, at the latest while this second runs.
    first.seconds(1);
    second.enter();
    GameWorld->unlockElement("orchard");
    GameWorld->assignmentProgress = {{"maze", 1}, {"showdown", 1}};
    Platform->unlockAchievement("DIGGER"), Platform->storeStats();
    second.seconds(1);
    Start next{Folder(folder.path)};
    for (auto id : {"orchard", "world4"}) CHECK(GameWorld->isUnlocked(id));
    CHECK(GameWorld->assignmentProgress == std::map<std::string, int>{{"maze", 2}, {"showdown", 1}});
    for (auto id : {"CLIMBER", "DIGGER"}) CHECK(Platform->getAchievement(id).get("achieved") == Value(true));
}

TEST_CASE("a new player has the basic content, and a failed save loses no progress") {
    TemporaryFolder place;
    Folder folder(place.path);
    Start start(folder);
    for (auto id :
         {"kolv1", "tarrow1", "shield", "relichunt", "world1", "regular-small", "difficulty-brutal"})
        CHECK(GameWorld->isUnlocked(id));
    CHECK(Level->loadout->modeId.empty());
    GameWorld->unlockElement("world2");
    SaveGame->saveRollingMetaState();
    // The folder can still be listed and read, but no file can be created, renamed or removed in
    // it, so a save that needs one of these has to fail.
    std::filesystem::permissions(place.path,
                                 std::filesystem::perms::owner_read | std::filesystem::perms::owner_exec);
    // Permission bits don't hold back the superuser. access() then still reports the folder as
    // writable, the save succeeds, and no error may be demanded.
    bool isRoot = access(place.path.c_str(), W_OK) == 0;
    GameWorld->unlockElement("world3");
    SaveGame->saveRollingMetaState();
    if (!isRoot) CHECK(start.takeErrors().size() == 1);
    std::filesystem::permissions(place.path, std::filesystem::perms::owner_all);
    // world3 must have stayed in memory although the save before failed. The next program then
    // shows that this save has put it on disk.
    SaveGame->saveRollingMetaState();
    Start again(folder);
    CHECK(GameWorld->isUnlocked("world3"));
}

TEST_CASE("all progress is loaded again, except references to things that no longer exist") {
    TemporaryFolder place;
    {
        Start start{Folder(place.path)};
        auto& world = *GameWorld.get();
        world.runCount = 7;
        world.unlockedSkins["tarrow1"] = {"skin1", "skin4", "skin5"};
        // After loading, prestige-cobalt must not count as unlocked. With world-modifiers in the
        // list, as many run modifiers are expected as Data knows, although none is unlocked here
        // by its own id.
        world.unlockedElements.insert(world.unlockedElements.end(), {"prestige-cobalt", "world-modifiers"});
        world.assignmentProgress = {{"maze", 2}};
        world.usedAssigmentsGadgets = {{"maze", {"condenser"}}};
        // The unknown id stands at both ends, so removing just the first match would leave one
        // behind.
        world.customGadgetOrder = {"gone", "condenser", "gone"};
        world.assignmentRewardStatus = {{"rewardgone", 2}};
        world.goalCameraZoomLoadout = 5.5;
        world.gadgetToKeep = "condenser";
        auto loadout = Loadout::default_();
        loadout->worldId = "world2";
        loadout->difficultyByTeamId["team1"] = -1;
        // The next start takes the loadout under the key "last" into Level->loadout, where the
        // checks read world2 and the difficulty -1.
        world.setLastLoadoutsByMode("last", loadout);
        SaveGame->saveRollingMetaState();
    }
    Start start{Folder(place.path)};
    auto& world = *GameWorld.get();
    CHECK(world.runCount == 7);
    CHECK(world.unlockedSkins["tarrow1"] == Ids{"skin1", "skin4", "skin5"});
    CHECK_FALSE(world.isUnlocked("prestige-cobalt"));
    CHECK(world.unlockedRunModifiers.size() == Data->RUN_MODIFIERS.size());
    CHECK(world.assignmentProgress["maze"] == 2);
    CHECK(world.usedAssigmentsGadgets["maze"] == Ids{"condenser"});
    CHECK(world.customGadgetOrder == Ids{"condenser"});
    CHECK(world.assignmentRewardStatus.empty());
    CHECK(world.goalCameraZoomLoadout == 5.5);
    CHECK(world.gadgetToKeep == "condenser");
    CHECK(Level->loadout->worldId == "world2");
    CHECK(Level->difficulty("team1") == -1);
}

TEST_CASE("an update resets only the settings that the player's old version requires") {
    struct {
        const char* version;
        bool keys, walked, aim, assignments;
    } cases[] = {
        {"v3.1.0", true, false, true, true},      {"v3.0.7.1", true, false, true, true},
        {"v4.0.1", false, true, true, false},     {"v4.0.2.1", false, false, true, false},
        {"v5.0.0.1", false, false, true, false},  {"v5.0.1.0", false, false, false, false},
        {"v0.0.9.0", false, false, false, false}, {"v4.1", false, false, false, false},
        {"", false, false, false, false},
    };
    for (auto& test : cases) {
        CAPTURE(test.version);
        TemporaryFolder place;
        Folder folder(place.path);
        {
            Start start(folder);
            Options->setInputSettings("tarrow3", true, {.tarrowId = "tarrow3", .aim1Snap = 3});
            Options->soundVolume = 0.5;
            Options->saveOptions();
        }
        if (*test.version) folder.writeText("version.txt", test.version);
        Start start(folder);
        // The running version is set by hand, so the result doesn't depend on the build. The
        // options are initialised again after the version change, and the snap is read after both.
        GameWorld->version = "v0.1.0.0";
        GameWorld->handleVersionChange();
        Options->init();
        int snap = Options->tarrowInputSettings["tarrow3.Mouse"]->aim1Snap;
        CHECK(GameWorld->notifyKeybindingsReset == test.keys);
        CHECK(GameWorld->figuredOutMovementInLoadout == test.walked);
        CHECK((snap != 3) == test.aim);
        CHECK(GameWorld->isUnlocked("assignments") == test.assignments);
        CHECK(Options->soundVolume == 0.5);
        CHECK(folder.readText("version.txt") == "v0.1.0.0");
    }
}

// ---- things that can be unlocked ----

namespace {
class Choice : public Node, public GadgetPlace {
    NODE(Choice, Node)
};
REGISTER(Choice, c) {}

// Base classes are built in the order in which they are named. The folder comes first because
// Start needs its path, and on destruction the program ends before the folder goes.
struct Hall : private TemporaryFolder, Start {
    Hall() : Start(Folder(path)) {
        for (auto id : {"kolv2", "kolv3", "kolv4", "tarrow2", "repellent", "orchard", "droneyard"}) {
            auto record = std::make_shared<Upgrade>();
            record->id = id;
            Data->gadgets.set(id, record); // gadgets that exist in this game
        }
        for (auto id : {"repellent-battle2", "repellent-battle3", "orchard-battle2", "droneyard-battle2"}) {
            auto record = std::make_shared<Upgrade>();
            record->limit = {id};
            Data->upgrades.set(id, record);
        }
        Level->loadout = Loadout::default_();
        Level->loadout->loadTarrows();
    }
    // Replaces the whole list of unlocked elements first, so that one call doesn't influence the
    // next. The kolvs and tarrow2 are already in that list, which leaves the upgrades of the given
    // gadget as the expected offers.
    Ids offers(const std::string& gadget, Ids unlocked = {}) {
        GameWorld->unlockedElements = {"kolv2",     "kolv3",   "kolv4",     "tarrow2",
                                       "repellent", "orchard", "droneyard", "prestige"};
        for (auto& id : unlocked) GameWorld->unlockElement(id);
        Level->loadout->kolvs[0]->primaryGadgetId = gadget;
        GameWorld->prepareUnlockables();
        return GameWorld->unlockableElements;
    }
};
} // namespace

TEST_CASE("what a run may unlock depends on its gadget, its Tarrows and what is already unlocked") {
    Hall hall;
    CHECK(hall.offers("shield") == Ids{"shield-battle2"});
    CHECK(hall.offers("shield", {"shield-battle2"}) == Ids{"shield-battle3"});
    CHECK(hall.offers("repellent", {"repellent-battle2", "repellent-battle3"}).empty());
    CHECK(hall.offers("orchard", {"orchard-battle2"}).empty());
    CHECK(hall.offers("droneyard") == Ids{"droneyard-battle2"});

    // A share of two in three gives 400 of 600 draws, and the bounds let 361 to 439 pass. Reading
    // element 0 needs at least one offer for each seed.
    int thirds = 0;
    for (int seed = 0; seed < 600; ++seed) {
        Level->levelSeed = seed * 977;
        GameWorld->unlockedElements = {"kolv2",   "tarrow2",   "repellent",
                                       "orchard", "droneyard", "shield-battle2"};
        GameWorld->prepareUnlockables();
        thirds += GameWorld->unlockableElements[0] == "kolv3";
    }
    CHECK(thirds > 360);
    CHECK(thirds < 440);

    // With a second Tarrow and no pets, pet2 is expected twice. Once it is unlocked, both entries
    // have to go.
    Level->loadout->tarrows.push_back(Loadout::createDefaultTarrow());
    GameWorld->unlockedPets = {};
    GameWorld->prepareUnlockables();
    CHECK(GameWorld->unlockablePets == Ids{"pet1", "pet2", "pet2"});
    GameWorld->unlockedPets = {"pet2"};
    GameWorld->prepareUnlockables();
    CHECK(GameWorld->unlockablePets == Ids{"pet1"});

    // world5 leads to world7 and passes over world6, which itself leads nowhere. The end of a row
    // and an empty id both give an empty result.
    for (auto [from, to] : {std::pair("world1", "world2"),
                            {"world5", "world7"},
                            {"world7", ""},
                            {"world6", ""},
                            {"regular-large", "regular-huge"},
                            {"regular-huge", ""},
                            {"", ""}})
        CHECK(GameWorld->nextUnlock(from) == to);
}

TEST_CASE("the last loadout of each mode is remembered, but not under another mode's key") {
    Hall hall;
    auto hunt = Loadout::default_(), prestige = Loadout::default_();
    prestige->modeId = "prestige";
    GameWorld->setLastLoadoutsByMode("relichunt", hunt);
    GameWorld->setLastLoadoutsByMode("prestige-endless", prestige);
    // The key relichunt doesn't fit the mode prestige, so this call has to log one error and leave
    // hunt in place. The key prestige-endless does fit that mode.
    GameWorld->setLastLoadoutsByMode("relichunt", prestige);
    CHECK(hall.takeErrors().size() == 1);
    CHECK(GameWorld->getLastLoadoutsByMode("relichunt") == hunt);
    CHECK(GameWorld->hasLastLoadoutsByMode("prestige-endless"));
    // This writes to the map directly and skips the check in the setter, so the lookup has to
    // compare the modes itself and treat the misplaced loadout as absent.
    GameWorld->lastLoadoutsByMode["prestige-endless"] = hunt;
    CHECK_FALSE(GameWorld->hasLastLoadoutsByMode("prestige-endless"));
    CHECK_FALSE(GameWorld->hasLastLoadoutsByMode("versus"));
    CHECK(GameWorld->getLastLoadoutsByMode("versus") == nullptr);
}

TEST_CASE("a reward that is switched off leaves its skins unlocked and its badges spent") {
    Hall hall;
    auto reward = std::make_shared<Upgrade>();
    reward->badges = 3;
    reward->more.set("unlocks", List{"tarrow1.skin5", "pet12"});
    Data->rewards.set("gift", reward);
    // The progress adds up to 2 + 2 + 1 = 5 badges. The reward takes 3 of them, so 2 are left at
    // the end, even with the reward switched off.
    GameWorld->assignmentProgress = {{"a", 2}, {"b", 2}, {"c", 1}};
    GameWorld->setAssignmentRewardStatus("gift", Unlocks::UNLOCKED);
    CHECK_FALSE(holds(GameWorld->unlockedSkins["tarrow1"], "skin5"));
    GameWorld->setAssignmentRewardStatus("gift", Unlocks::ENABLED);
    GameWorld->setAssignmentRewardStatus("gift", Unlocks::UNLOCKED);
    CHECK(holds(GameWorld->unlockedSkins["tarrow1"], "skin5"));
    CHECK(holds(GameWorld->unlockedPets, "pet12"));
    CHECK(GameWorld->unlocks->getAvailableBadges() == 2);
}

TEST_CASE("the choice of extra gadgets shows which of them still have a free slot") {
    Hall hall;
    GameWorld->unlockEverything();
    Ids worn;
    for (auto [id, record] : Data->gadgets)
        if (record->type == "gadget" && holds(record->takeslots, "tarrowsuit")) worn.push_back(id);
    REQUIRE(worn.size() > 1);
    auto ask = [&](int opener) { return GameWorld->getPossibleAdditionalGadgets(opener, "team1"); };
    auto free = ask(0);
    CHECK(holds(free.availableGadgets, worn[1]));
    CHECK_FALSE(free.isMissingGadgets);
    auto choice = hall.root()->add(make<Choice>());
    choice->gadgetId = worn[0];
    choice->join("additional-gadget-choice");
    CHECK(ask(0).gadgets == free.gadgets); // the gadget that a place has now doesn't count as taken there
    // To another place, worn[0] is no longer shown because it is in use. worn[1] is still shown
    // but not available, as both gadgets need the tarrowsuit slot.
    auto taken = ask(1);
    CHECK_FALSE(holds(taken.gadgets, worn[0]));
    CHECK(holds(taken.gadgets, worn[1]));
    CHECK_FALSE(holds(taken.availableGadgets, worn[1]));
    std::erase(GameWorld->unlockedElements, worn[1]);
    CHECK(ask(0).isMissingGadgets);
}

TEST_CASE("a client sees the host's unlocked content, and keeps its own progress") {
    Session session(0);
    session[0];
    auto& world = *GameWorld.get();
    world.unlockedElements = {"world7"};
    world.unlockedPets = {"pet1"};
    world.unlockedRunModifiers = {"maze"};
    world.unlockedSkins = {{"tarrow1", {"skin1"}}};
    world.unlockedAssignments = {"maze", "acidrain"};
    world.unlockedRewards = {"rewardpet12"};
    world.assignmentProgress = {{"maze", 2}, {"acidrain", 1}};
    world.assignmentRewardStatus = {{"rewardpet12", 1}};
    world.usedAssigmentsGadgets = {{"maze", {"condenser"}}};
    world.lastChosenAssignmentDifficulty = {{"maze", 1}};
    Level->loadout->modeConfig.set("assignment",
                                   Data->assignments.size() ? (*Data->assignments.begin()).first : "");
    // Runs once as host and once as client. GameWorld is looked up at each call, so the same
    // questions go to whichever peer was entered last.
    auto answers = [] {
        auto& ask = *GameWorld->unlocks;
        List pets(ask.getUnlockedPets()), modifiers(ask.getUnlockedRunModifiers()),
            skins(ask.getUnlockedSkins()["tarrow1"]), gadgets(ask.getUsedAssignmentGadgets()["maze"]),
            limits(ask.getAssignmentUpgradeLimits()), assignments(ask.getUnlockedAssignments()),
            rewards(ask.getUnlockedRewards());
        return List{pets,
                    modifiers,
                    skins,
                    ask.isUnlocked("world7"),
                    gadgets,
                    ask.getRewardStatus("rewardpet12"),
                    limits,
                    ask.getAssignmentProgress(),
                    rewards,
                    ask.getAssignmentProgressById("maze"),
                    assignments,
                    ask.getAvailableBadges(),
                    ask.getAssignmentFreeGadgets(),
                    ask.getLastChosenAssignmentDifficulty()["maze"]};
    };
    List ofHost = answers();
    size_t client = session.join([] {
        GameWorld->unlockedElements = {"world2"};
        GameWorld->customGadgetOrder = {"condenser"};
    });
    session.seconds(1);
    session[client];
    REQUIRE(Network->isClient());
    CHECK(answers() == ofHost);
    GameWorld->deserializeCustomSettings({{"customGadgetOrder", List{"probe"}}});
    CHECK(GameWorld->customGadgetOrder == Ids{"probe"});
    // The order now in memory isn't the client's own. Saving and loading has to bring condenser
    // back, which shows that the other value didn't replace it on disk.
    SaveGame->saveRollingMetaState();
    SaveGame->loadRollingMetaState();
    CHECK(GameWorld->customGadgetOrder == Ids{"condenser"});
    CHECK(GameWorld->isUnlocked("world2"));
}

TEST_CASE("damaged progress is reported once, after the logo") {
    TemporaryFolder folder;
    Folder(folder.path).writeText("savegame4_full0.json", "nonsense");
    Game game(1, withPlayer(Folder(folder.path)));
    makeServices(game);
    Ids stages;
    // Connected before the scene is added, or the start of the IntroStage could go unrecorded.
    StageManager->stageStarted.connect(StageManager.get(),
                                       [&] { stages.push_back(StageManager->currentStage->name()); });
    game.root()->add(makeScene("game/Game"));
    // The time has to cover the intro and what follows it. The exact list of two stages also fails
    // if the error stage starts twice.
    game.seconds(12);
    game.takeErrors();
    CHECK(stages == Ids{"IntroStage", "SaveErrorStage"});
}

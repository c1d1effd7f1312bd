// The program dies by an empty battery or a crash, at any moment of an evening with two runs, one won and one
// lost, and choices before and after. The next start has only the files that are in the player's folder at
// that moment. MOMENTS=200 checks 200 moments; slots.cpp kills a program while it writes.
#include "content/gamemode/relichunt/GadgetOption.h"
#include "content/monster/waves/Monsters.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/loadout/Loadout.h"
#include "stages/loadout/LoadoutChoices.h"
#include "stages/loadout/MultiplayerLoadoutStage.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "tests/Trip.h"
#include "tests/saves/Saved.h"
#include "tests/title/Player.h"
#include <cstdlib>
#include <deque>

namespace {
Ids won() {
    const Progress& progress = *GameWorld.get();
    Ids all = progress.unlockedElements;
    for (auto list : {&progress.unlockedPets, &progress.unlockedRunModifiers})
        all.insert(all.end(), list->begin(), list->end());
    for (auto& [tarrow, skins] : progress.unlockedSkins)
        for (auto& skin : skins) all.push_back(tarrow + "-" + skin);
    for (auto& [reward, status] : progress.assignmentRewardStatus) all.push_back(reward);
    for (auto& choice : SaveGame->openChoices)
        for (auto& id : choice) all.push_back("a choice of " + id);
    return all;
}
std::string chosenIn(const Loadout& loadout) {
    if (loadout.kolvs.empty()) return "";
    auto difficulty = loadout.difficultyByTeamId.find("team1");
    return formatted("%s %s %s %s %s", loadout.modeId, loadout.modeConfig.get("mapsize").text(),
                     loadout.kolvs[0]->kolvId, loadout.kolvs[0]->primaryGadgetId,
                     difficulty == loadout.difficultyByTeamId.end() ? 0 : difficulty->second);
}

struct Evening : Player {
    struct Moment {
        std::string what, folder;
        Ids won;
        // the choices in the hall and the gadgets to keep, as they were at any time in the last second
        Ids chosen, kept;
        std::string run; // folder of the run that continues; "" if it has ended or not begun
        double savedSince = 0;
    };
    explicit Evening(const TemporaryFolder& home, const TemporaryFolder& copies)
        : Player(home), copies(copies.path) {}

    // Steps by tenths of a second. The files are copied after `every` such steps, to be checked later.
    void pass(const char* what, double time, int every) {
        for (int tenth = 0; tenth < int(time * 10); ++tenth) {
            steps(6);
            note();
            if (++count % every == 0) keep(what);
        }
    }
    void note() {
        constexpr size_t KEPT_STEPS = 11;
        bool isInHall = StageManager->isInLoadout() && !StageManager->isSwitchingStage();
        chosen.push_back(isInHall || chosen.empty() ? chosenIn(*Level->loadout) : chosen.back());
        kept.push_back(GameWorld->gadgetToKeep + (GameWorld->keptGadgetUsed ? " used" : ""));
        if (chosen.size() > KEPT_STEPS) chosen.pop_front(), kept.pop_front();
        bool isWave = StageManager->isInLevel() && Data->ofOr("team1.monsters.wavepresent", false);
        if (std::exchange(wasWave, isWave) != isWave &&
            SaveGame->allowSaving) // runs aren't saved any more once the relic is home
            savedSince = GameWorld->runTime - 0.2;
        if (!StageManager->isInLevel()) savedSince = 0;
    }
    void keep(const char* what) {
        std::string folder = copies + "/" + std::to_string(count);
        std::filesystem::copy(settings.files.player.root(), folder, std::filesystem::copy_options::recursive);
        bool goesOn = StageManager->isInLevel() && !GameWorld->gameover && !GameWorld->lost;
        moments.push_back({what, folder, won(), Ids(chosen.begin(), chosen.end()),
                           Ids(kept.begin(), kept.end()), goesOn ? GameWorld->runId : "", savedSince});
    }
    static void checkAll(const std::vector<Moment>& moments) {
        for (auto& moment : moments) {
            CAPTURE(moment.what);
            CAPTURE(moment.folder);
            Folder folder(moment.folder);
            Start next(folder);
            Ids there = won(), lost;
            for (auto& id : moment.won)
                if (!holds(there, id)) lost.push_back(id);
            CHECK(lost == Ids());
            CHECK(holds(moment.chosen, chosenIn(*Level->loadout)));
            CHECK(holds(moment.kept, GameWorld->gadgetToKeep + (GameWorld->keptGadgetUsed ? " used" : "")));
            if (moment.run.empty()) continue;
            Dict run = savedRun(folder, NEWEST, SaveGame->phrase);
            CHECK(run.get("runId").text() == moment.run);
            CHECK(run.get("RunTime").real() >= moment.savedSince);
        }
    }

    std::string copies;
    std::vector<Moment> moments;
    std::deque<std::string> chosen, kept;
    int count = 0;
    bool wasWave = false;
    double savedSince = 0; // the run's time when a wave began or ended last, as the run is saved then
};
} // namespace

TEST_CASE("whenever the program is killed, what was won, bought or chosen is there, and the run goes on") {
    const char* wanted = std::getenv("MOMENTS");
    int every = std::max(1, 1000 / std::max(1, wanted ? std::atoi(wanted) : 30));
    TemporaryFolder home, copies;
    std::vector<Evening::Moment> moments;
    {
        Evening evening(home, copies);
        auto pass = [&](const char* what, double time, int often = 1) {
            evening.pass(what, time, std::max(1, every / often));
        };
        auto hall = [] { return as<MultiplayerLoadoutStage>(StageManager->currentStage); };
        auto setOff = [&] {
            hall()->startRun();
            pass("landing", 2);
            REQUIRE(evening.reachLevel());
            pass("a run begins", 5);
        };
        evening.toTitle();
        for (auto id : {"kolv2", "orchard", "regular-medium"}) GameWorld->unlockElement(id);
        GameWorld->figuredOutMovementInLoadout = true;
        SaveGame->saveRollingMetaState(); // as if unlocked in earlier runs
        pass("title", 1);
        evening.tapAll({"ui_accept", "ui_accept"});
        pass("on the way to the hall", 2);
        auto choices = hall()->choices;
        choices->gameModeSelected("relichunt");
        pass("a mode", 0.7);
        choices->kolvSelected("kolv2", "team1");
        pass("a Kolv", 0.7);
        for (int difficulty : {-1, 0, -2}) {
            choices->difficultySelected(difficulty, "team1");
            pass("a difficulty", 0.4);
        }
        setOff();
        auto wave = [&] {
            Data->apply("team1.monsters.waveCooldown", 0.1);
            pass("a wave", 3);
            as<Monsters>(Level->monstersByTeamId["team1"])->instantlyKillWave();
            pass("a wave ends", 3);
        };
        wave();
        wave();

        Data->apply("team1.inventory.relic", 1);
        pass("the relic is home", 5, 4);
        Data->apply("team1.monsters.wavepresent", false); // as at the end of the last wave
        REQUIRE(GameWorld->won);
        pass("won", 11, 4);
        evening.tap("ui_accept"); // chooses one of three rewards
        pass("a choice", 1, 4);
        evening.tapAll({"ui_down", "ui_accept"});
        pass("to the hall", 6, 4);
        REQUIRE(hall());
        hall()->choices->primaryGadgetSelected("orchard", "team1");
        pass("a gadget", 1);

        setOff();
        GameWorld->serverAddUpgrade("condenser", "team1");
        Data->apply("team1.kolv.health", 0);
        pass("lost", 14, 4);
        REQUIRE(GameWorld->lost);
        evening.tap("ui_accept"); // keeps the gadget
        pass("a gadget is kept", 2, 4);
        CHECK(GameWorld->gadgetToKeep == "condenser");
        Network->returnPartyToLoadout();
        pass("to the hall again", 3, 4);
        setOff();
        CHECK(GameWorld->keptGadgetUsed);
        moments = std::move(evening.moments);
    }
    Evening::checkAll(moments);

    auto onPanel = std::ranges::find(moments, "a choice", &Evening::Moment::what);
    REQUIRE(onPanel != moments.end());
    TemporaryFolder again;
    std::filesystem::copy(onPanel->folder, again.path, std::filesystem::copy_options::recursive);
    Player late(again); // the reward couldn't be chosen at the end of the run, so the hall offers it
    late.toTitle();
    REQUIRE(SaveGame->openChoices.size() == 1);
    Ids open = SaveGame->openChoices[0];
    late.tapAll({"ui_accept", "ui_accept"});
    late.seconds(3);
    late.tapAll({"ui_accept", "ui_down"});
    late.seconds(0.5);
    late.tap("ui_accept");
    late.seconds(3);
    CHECK(std::ranges::any_of(open, [](auto& id) { return GameWorld->isUnlocked(id); }));
    CHECK(SaveGame->openChoices.empty());
}

TEST_CASE("a guest keeps what a win opens, also if the host is gone before the panel comes") {
    Trip party(1);
    party.setOff();
    party.seconds(3);
    party[0];
    Data->apply("game.ending", "won");
    party.seconds(2);
    party[0];
    Network->closeSession(); // as if the host had closed the window
    party.seconds(6);
    party[0].takeErrors();
    party[1].takeErrors();
    CHECK(GameWorld->isUnlocked("world2"));
}

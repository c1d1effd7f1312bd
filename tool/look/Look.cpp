/*
 * Runs the game with a fixed time step and writes pictures of it, either of a single scene or of a
 * run played from a file. `readLookOrder` reads the command line, and `readDeeds` turns the run's
 * file into a list sorted by time. `look` then alternates: it plays the deeds that are due,
 * applies the wanted choices and moves the game on by one step. Deeds may change the order and the
 * list while the run goes on. With a folder for moments, `look` is called once for each run, and
 * the deeds themselves say when a picture is taken.
 */
#include "tool/look/Look.h"
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Renderer.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/RunStage.h"
#include "game/SceneAlone.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "stages/loadout/LoadoutChoice.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include "tool/departure/Departure.h"
#include "tool/look/Guide.h"
#include "tool/look/Stumbles.h"
#include <algorithm>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <sstream>
#include <unistd.h>

namespace {
constexpr double TAP_SECONDS = 0.1;
constexpr double NO_TIME_LIMIT = 1e9; // seconds; for a run that ends with its last picture

// The whole text must be a number: "12" fits, while "12x" and an empty text don't.
bool toNumber(const std::string& text, auto& number) {
    auto end = text.data() + text.size();
    return std::from_chars(text.data(), end, number).ptr == end && !text.empty();
}

// Splits a path into folder and name. The person who starts this program may name any file.
std::pair<Folder, std::string> placeOf(const std::string& path) {
    // A bare file name has no folder, so the path is made absolute before it is split.
    auto whole = std::filesystem::absolute(path);
    return {Folder(whole.parent_path().string()), whole.filename().string()};
}

void choose(Loadout& loadout, const std::string& key, const std::string& value) {
    // The difficulty is stored for the map and both teams, even if the mode has only one.
    if (key == "difficulty")
        for (auto each : {"map", "team1", "team2"})
            loadout.difficultyByTeamId[each] = std::atoi(value.c_str());
    else if (key == Const::MODE_CONFIG_WORLDMODIFIERS)
        loadout.modeConfig.set(key, split(value, "+"));
    else
        loadout.modeConfig.set(key, value);
}

// Starts a run of a mode with settings, such as "versus,versus-wincondition=deathmatch", for `players`
// players at this machine.
void startRun(const std::string& mode, int players) {
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    Loadout& loadout = *start->loadout;
    auto words = split(mode, ",");
    loadout.modeId = words[0];
    // Words that don't split into exactly a key and a value are skipped without a message.
    for (size_t i = 1; i < words.size(); ++i)
        if (auto setting = split(words[i], "="); setting.size() == 2) choose(loadout, setting[0], setting[1]);
    int teams = teamsIn(loadout.modeId);
    if (teams == 2) loadout.addKolv(Loadout::createDefaultKolv()), loadout.kolvs[1]->teamId = "team2";
    players = std::max(players, 1);
    Network->setMultiplayerMode(players > 1 ? OFFLINE_SPLITSCREEN : OFFLINE_SINGLEPLAYER);
    for (int i = 0; i < players; ++i) {
        // A single player may use any device. With several, each gets the device of their own
        // number, from 0.
        int device = players > 1 ? i : ANY_DEVICE;
        Lobby->simpleAdd(device);
        auto tarrow = Loadout::createDefaultTarrow();
        tarrow->playerId = tarrow->playerName = "player" + std::to_string(i + 1);
        // With two teams, players 1, 2 and 3 go to team1, team2 and team1.
        tarrow->teamId = "team" + std::to_string(i % teams + 1);
        tarrow->colorId = "color" + std::to_string(i % 4);
        tarrow->deviceId = device;
        // Reads the last member, so it must follow the `simpleAdd` of the same player.
        tarrow->platformId = Lobby->members.back()->platformUserId;
        loadout.tarrows.push_back(tarrow);
    }
    loadout.saveTarrowsToTemplates();
    StageManager->startStage("stages/landing/landing", start);
}

// Carries out one deed. It takes `deeds` because a tap adds its own release, and `order` because
// some deeds change what `keepTo` applies before each step.
void play(const Deed& deed, std::vector<Deed>& deeds, LookOrder& order) {
    auto& input = Program::current->room<Input>();
    switch (deed.kind) {
    case Deed::Kind::Stage: return deed.what == "run" ? setOff() : StageManager->startStage(deed.what);
    case Deed::Kind::Tap: {
        Deed release{deed.at + TAP_SECONDS, Deed::Kind::Release, deed.what, deed.device};
        // Keeps the list sorted, which `look` relies on as it checks only the front. A tap at 2 is
        // released at 2.1, after other deeds of that time.
        deeds.insert(std::ranges::upper_bound(deeds, release.at, {}, &Deed::at), release);
        return input.press(deed.what, deed.device);
    }
    case Deed::Kind::Press: return input.press(deed.what, deed.device);
    case Deed::Kind::Release: return input.release(deed.what, deed.device);
    case Deed::Kind::Change: return Data->applyPropertyChange(PropertyChange(deed.what));
    case Deed::Kind::Join:
        Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
        return Lobby->simpleAdd(std::atoi(deed.what.c_str()));
    case Deed::Kind::World: GameWorld->unlockedElements = {deed.what}; return;
    // Only noted here. `keepTo` puts it into the loadout before the next step, and again before
    // each later one.
    case Deed::Kind::Kolv: order.kolv = deed.what; return;
    case Deed::Kind::Tarrow: order.tarrow = deed.what; return;
    case Deed::Kind::Gadget: order.gadget = deed.what; return;
    case Deed::Kind::Find:
        if (Level->stage)
            Level->stage->queueChoice(deed.what, "team1", "player" + std::to_string(deed.device + 1));
        return;
    case Deed::Kind::Near:
    case Deed::Kind::Drop:
        if (auto tarrow = Tarrows->getTarrow("player" + std::to_string(deed.device + 1)))
            deed.kind == Deed::Kind::Near ? leadTo(deed.what, *tarrow) : dropBeside(deed.what, *tarrow);
        return;
    case Deed::Kind::Buy:
        // Here the device number is the number of the team, and 0 also means team1.
        return void(GameWorld->addUpgrade(deed.what, "team" + std::to_string(std::max(1, deed.device))));
    case Deed::Kind::Reward:
        if (deed.what != "all") return GameWorld->setAssignmentRewardStatus(deed.what, Unlocks::ENABLED);
        GameWorld->figuredOutMovementInLoadout = true;
        return GameWorld->unlockEverything();
    case Deed::Kind::Panel:
        if (auto panel = StageManager->currentStage->descendant<LoadoutChoice>(deed.what))
            Tarrows->first()->teleport(panel->shownArea().centre());
        return;
    case Deed::Kind::Mode: return startRun(deed.what, deed.device);
    case Deed::Kind::Monster:
        if (auto night = Level->monstersByTeamId.find("team1"); night != Level->monstersByTeamId.end())
            as<Monsters>(night->second)->networkSpawnMonster(deed.what, deed.device == 2 ? "right" : "left");
        return;
    case Deed::Kind::Picture: return; // handled by the code that plays the run
    }
}

bool takePicture(const std::string& file) {
    auto& renderer = Program::current->room<Renderer>();
    Random chance = Program::current->random; // taking a picture must not change the run's random numbers
    renderer.onlyOnce = false;
    // Zero seconds pass, so the picture is drawn without moving the run on.
    Program::current->frame(0);
    renderer.onlyOnce = true; // nothing is drawn until the next picture
    Program::current->random = chance;
    auto [folder, name] = placeOf(file);
    if (auto error = folder.writeBytes(name, View::main().image().toPng())) {
        Program::current->log.error("can't write " + file + ": " + error.message());
        return false;
    }
    // Prints the path relative to the current folder, with the stumbles indented below it.
    std::printf("%s\n", std::filesystem::proximate(file).c_str());
    for (auto& each : stumbles()) std::printf("  %s\n", each.c_str());
    return true;
}
} // namespace

// Every option takes one value, and a word without a dash is the scene. On failure `fault` holds
// the message and the result is empty.
std::optional<LookOrder> readLookOrder(std::vector<std::string> arguments, std::string& fault) {
    LookOrder order;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        if (!name.starts_with('-')) {
            order.scene = name.ends_with(".yaml") ? name.substr(0, name.size() - 5) : name;
            continue;
        }
        // If the last option has no value, this gives an empty text, which fails the checks below.
        std::string value = ++i < arguments.size() ? arguments[i] : "";
        size_t cross = value.find('x');
        bool fits = !value.empty();
        if (name == "-o")
            order.out = value;
        else if (name == "--palette")
            order.palette = value;
        else if (name == "--moments")
            order.moments = value;
        else if (name == "--run")
            order.run = value;
        else if (name == "--language")
            order.language = value;
        else if (name == "--kolv")
            order.kolv = value;
        else if (name == "--tarrow")
            order.tarrow = value;
        else if (name == "--at")
            fits = toNumber(value, order.at) && order.at >= 0;
        else if (name == "--zoom")
            fits = toNumber(value, order.zoom) && order.zoom > 0;
        else if (name == "--size")
            fits = cross != value.npos && toNumber(value.substr(0, cross), order.size.x) &&
                   toNumber(value.substr(cross + 1), order.size.y) && order.size.x > 0 && order.size.y > 0;
        else
            fits = false;
        if (!fits) {
            fault = name + " " + value + ": not understood";
            return {};
        }
    }
    // Exactly one of the two must be given: a scene, or a run or folder. A run and a folder may
    // come together, and then only this run is played.
    if (order.scene.empty() != (order.run.empty() && order.moments.empty())) return order;
    fault = "a scene, a run to play, or a folder for moments, please";
    return {};
}

std::optional<std::vector<Deed>> readDeeds(std::string_view text, std::string& fault) {
    // The place in this list is cast to `Deed::Kind`, so both must have the same order. A new kind
    // needs an entry at the same place in each.
    constexpr std::string_view KINDS[] = {"stage",  "press",  "release", "tap",     "change", "join", "world",
                                          "kolv",   "tarrow", "gadget",  "find",    "near",   "drop", "buy",
                                          "reward", "panel",  "mode",    "monster", "picture"};
    std::vector<Deed> deeds;
    std::istringstream lines{std::string(text)};
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        // Everything from # on is ignored. Without one, `find` returns `npos` and the whole line
        // is taken.
        std::istringstream words(line.substr(0, line.find('#')));
        std::string at, kind, device;
        Deed deed;
        // Blank lines and lines with only a remark are skipped, but still counted, so that a
        // message names the right line.
        if (!(words >> at)) continue;
        words >> kind >> deed.what;
        auto known = std::ranges::find(KINDS, kind);
        deed.kind = Deed::Kind(known - KINDS);
        // Time, kind and a third word are required; the device may be left out. The kind cast
        // above is used only if the word was found.
        bool fits = toNumber(at, deed.at) && known != std::end(KINDS) && !deed.what.empty() &&
                    (!(words >> device) || toNumber(device, deed.device));
        if (!fits) {
            fault = "line " + std::to_string(number) + ": " + line;
            return {};
        }
        deeds.push_back(deed);
    }
    // Stable, so that deeds of the same time are played in the order in which the file lists them.
    std::ranges::stable_sort(deeds, {}, &Deed::at);
    return deeds;
}

// Applies the palette, Kolv, Tarrow and gadget that were asked for, in place of those that the run has
// chosen.
static void keepTo(const LookOrder& order) {
    // Called before each step, since the run may choose again at any time. The palette is set only
    // if it differs.
    if (!order.palette.empty() && Style->paletteId != order.palette) Style->setPalette(order.palette);
    auto deal = [](const std::string& ids, auto& records, auto id) {
        if (ids.empty()) return;
        auto each = split(ids, ",");
        // The ids repeat when there are more records: "a,b" for three records gives a, b, a.
        for (size_t i = 0; i < records.size(); ++i) (*records[i]).*id = each[i % each.size()];
    };
    deal(order.kolv, Level->loadout->kolvs, &LoadoutKolv::kolvId);
    deal(order.tarrow, Level->loadout->tarrows, &LoadoutTarrow::tarrowId);
    deal(order.gadget, Level->loadout->kolvs, &LoadoutKolv::primaryGadgetId);
}

// A new player's folder, so that earlier progress doesn't change the pictures. It ends with this object.
struct NewcomersFolder {
    // `mkdtemp` replaces the six X in place by characters that make the name unique, and creates
    // the folder.
    std::string path = (std::filesystem::temp_directory_path() / "kolv-newcomer-XXXXXX").string();
    NewcomersFolder() {
        if (!mkdtemp(path.data())) path.clear(); // then nothing is saved
    }
    ~NewcomersFolder() {
        // With an error code, a folder that can't be removed doesn't throw out of the destructor.
        std::error_code ignored;
        if (!path.empty()) std::filesystem::remove_all(path, ignored);
    }
};

// Plays `order.run`, or else all runs in tool/moments. Each takes its pictures on the way.
static int lookAtMoments(LookOrder order) {
    std::filesystem::create_directories(order.moments);
    // Emptying `moments` matters: `look` would otherwise call this function again without end. The
    // folder goes on as `out`.
    order.out = std::exchange(order.moments, "");
    // Tells `look` to end with the last deed and to take pictures on the way.
    order.at = NO_TIME_LIMIT;
    if (!order.run.empty()) return look(order);
    Folder runs(Files::besideProgram("kolv-look").game.root() + "/tool/moments");
    int result = 0;
    for (auto& name : runs.list()) {
        order.run = runs.root() + "/" + name;
        // A failed run doesn't stop the others, but makes the result 1.
        result |= look(order);
    }
    return result;
}

// Scenes that need other objects around them crash without these. Ends the program with a message instead.
static void explainCrash(const std::string& scene) {
    // Static, because the handler runs after this function has returned, and a lambda used as a
    // handler can't capture anything.
    static std::string message;
    message = scene + " can't be shown alone. Play a run in which it appears: ./look --run FILE\n";
    std::signal(SIGSEGV, [](int) {
        // `write` may be called in a signal handler, unlike `printf`. `_Exit` then ends the
        // process without running destructors in a broken state.
        [[maybe_unused]] auto written = ::write(STDERR_FILENO, message.data(), message.size());
        std::_Exit(1);
    });
}

int look(LookOrder order) {
    if (!order.moments.empty()) return lookAtMoments(order);
    bool takesMoments = order.at == NO_TIME_LIMIT;
    Files files = Files::besideProgram("kolv-look");
    // Declared before the program and so destroyed after it: the folder still exists while the
    // program shuts down. The path must also be set before the program takes `files`.
    std::optional<NewcomersFolder> newcomer;
    if (!order.run.empty()) files.player = Folder(newcomer.emplace().path);
    Program program({.files = files, .window = true, .seed = 1});
    auto fail = [&](const std::string& why) {
        program.log.error(why);
        return 1;
    };
    std::vector<Deed> deeds;
    if (!order.run.empty()) {
        std::string fault;
        auto [folder, name] = placeOf(order.run);
        auto text = folder.readText(name);
        auto read = text ? readDeeds(*text, fault) : std::nullopt;
        // Tells a file that can't be read from one with a line that isn't understood, which
        // `fault` describes.
        if (!read) return fail(text ? order.run + ", " + fault : "there is no run " + order.run);
        deeds = std::move(*read);
    }

    auto& renderer = program.room<Renderer>();
    program.room<Window>().setSize(order.size);
    makeServices(program);
    Style->setPalette(order.palette.empty() ? "palette_1_1" : order.palette);
    if (!order.scene.empty()) {
        // Must be set before the scene is made, as the crash may already come there.
        explainCrash(order.scene);
        if (!showAlone(order.scene, order.zoom)) return 1;
    } else { // starts with the game's first stage
        auto game = makeScene("game/Game");
        setField(*game, "fixedLocale", order.language);
        program.root()->add(std::move(game));
    }
    auto& window = program.room<Window>();
    auto keepSize = [&] { // also when a stage applies the player's settings
        if (window.mode() != Window::Mode::Windowed) window.setMode(Window::Mode::Windowed);
        if (window.size() != order.size) window.setSize(order.size);
    };
    keepSize();

    renderer.onlyOnce = true; // nothing is drawn until the picture
    bool isWritten = true;
    // One step beyond the last deed, so that the loop still reaches it.
    double end = takesMoments ? deeds.back().at + STEP : order.at;
    // The half step absorbs the rounding errors of adding up `STEP`. An end of two steps gives
    // exactly two turns, at 0 and at `STEP`; an end of 0 gives none.
    for (double now = 0; now < end - STEP / 2; now += STEP) {
        // A deed is played at the step nearest to its time. The list is read again each time, as
        // `play` may have added a release.
        while (!deeds.empty() && deeds.front().at <= now + STEP / 2) {
            // Copied and erased first, because `play` may insert into the list, which would leave
            // a reference to its front invalid.
            Deed deed = deeds.front();
            deeds.erase(deeds.begin());
            play(deed, deeds, order);
            // Without a folder for moments these deeds do nothing, and the single picture after
            // the loop is taken instead.
            if (takesMoments && deed.kind == Deed::Kind::Picture)
                isWritten &= takePicture(order.out + "/" + deed.what + ".png");
        }
        // After the deeds and before the step, so that the step already runs with the wanted
        // choices.
        keepTo(order);
        program.frame(STEP);
        keepSize();
    }
    if (!takesMoments)
        isWritten =
            takePicture(order.out.empty() ? program.settings.files.made.root() + "/../look.png" : order.out);
    // One picture that couldn't be written is enough for a failure, even if later ones succeeded.
    return isWritten ? 0 : 1;
}

/*
 * Plays the game through its inputs, one frame per step, and gathers in `faults` what goes wrong.
 * A step lets go of presses that are over, chooses new ones by mood and by the current stage, runs
 * a frame and then checks the books. One random source and one countdown, `rest`, are shared by
 * the choices, so presses come one after another. Saves and decided runs are remembered beyond a
 * restart, which lets a continued run be compared with what was there before. Public methods that
 * use the game's globals enter its game first.
 */
#include "tests/roam/Roamer.h"
#include "content/map/Landmark.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "engine/net/Datagrams.h"
#include "engine/net/Enet.h"
#include "engine/net/Road.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Surface.h"
#include "engine/ui/TextField.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "stages/level/GadgetChoiceInputProcessor.h"
#include "stages/loadout/LoadoutChoice.h"
#include "stages/loadout/StartRunArea.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/input/PopupInput.h"
#include "systems/network/Discovery.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "tests/Facts.h"
#include <algorithm>

namespace {
constexpr size_t REMEMBERED_PRESSES = 60;
constexpr int PADS = 3;
constexpr std::string_view HOST_ADDRESS = "10.0.0.1";
const Ids TEXTS{"a", "7", " ", "ß", "?", "漢", "127.0.0.1", "482913", "Glück auf, Kolv!"};
const std::vector<Key> EDITING_KEYS{Key::Backspace, Key::Delete, Key::Left,  Key::Right,
                                    Key::Home,      Key::End,    Key::Enter, Key::Tab};

// True for log lines that are no fault: somebody couldn't join, a mine had to be made again, or a packet came
// too late, as its subject had ended or another player had changed it.
bool isExpected(std::string_view line) {
    // A line is expected if it contains one of these parts anywhere, so a short part excuses many
    // lines.
    static const Ids KNOWN{
        "nobody answers",        "turned away peer",   "Starting IP Server",  "Connecting to IP",
        "while already fading",  "no such node",       "no motion of",        "no spheres",
        "it isn't offered",      "stuck during chain", "a player of its own", "somebody isn't ready",
        "Stage is ending",       "it was silent",      "the port is taken",   "not its to make",
        "not its to set",        "nobody plays there", "a place near by",     "a team that it plays for",
        "there is none to make", "unknown address",    "Trying again",        "GENERATOR REPORT",
        "same stage queued"};
    return std::ranges::any_of(KNOWN, [&](auto& part) { return line.find(part) != line.npos; });
}

// Walks depth first and appends to `found`. A hidden control is skipped with all that is below it,
// while nodes that aren't controls are passed through.
template <class T> void collect(const Node& below, std::vector<T*>& found) {
    for (auto& child : below.children()) {
        auto control = as<Control>(child.get());
        if (control && !control->isVisible()) continue;
        if (auto wanted = as<T>(child.get())) found.push_back(wanted);
        collect(*child, found);
    }
}
} // namespace

Roamer::Roamer(uint64_t seed, Table table, Network network)
    : table(table), network(std::move(network)), dice(seed), seed(seed) {
    start();
}

void Roamer::start() {
    // Held presses are dropped without being released, since the game that they belong to ends
    // here. `saved` and `decided` stay, because a run may be continued after the restart.
    players.clear(), held.clear(), stick.reset(), books.reset(), bookedMap = 0;
    // A restart takes over the files of the game before, so its saves can be continued. Only the
    // first start begins with a new player.
    Files files = game ? game->settings.files : withNewPlayer(Files::besideProgram("kolv-tests"));
    files.working = Folder(files.player.root() + "/started-here"); // screenshots go beside it
    // The old game is entered before it is destroyed, and its heap is replaced only after that, as
    // the game's `userData` points to it.
    if (game) game->enter(), game.reset();
    // Gives each start its own seed: with seed 7, the second start gets 702. Seeds of neighbouring
    // roamers stay apart for up to 99 starts.
    game = std::make_unique<Game>(seed * 100 + uint64_t(++starts), files);
    heap = std::make_unique<Heap>();
    game->userData = heap.get();
    game->log.listen(
        [this](Log::Level level, std::string_view line) {
            if (level != Log::Level::Info && !isExpected(line)) faults.emplace_back(line);
            // The state is taken at the moment the save is logged, before play goes on. A later
            // save of the same run replaces it, so the comparison is with the newest.
            if (line.starts_with("saved game state")) saved[GameWorld->runId] = whatIsThere();
        },
        true);
    game->enter();
    game->room<Detour>().way = [this](bool hosts, int port) {
        return port == NetworkService::ENET_LISTEN_PORT
                   ? network(hosts)
                   : std::make_shared<Road>()->client(); // as if no lobby server answered
    };
    makeServices(*game);
    Discovery->discoveryPort = Datagrams().port(); // an unused port: no search finds a real game
    game->root()->add(makeScene("game/Game"));
    plugInPads();
    // On the first start, seven in ten players will unlock everything at the title. From the
    // second start on this is true, so that it isn't done again.
    hasAll = starts > 1 || dice.chance(0.3);
}

void Roamer::step() {
    game->enter();
    // The rest of this step already plays in the new game.
    if (game->isQuitting()) start();
    rest -= STEP;
    // Anywhere but in the two halls the time falls back to 0, so each visit starts counting anew.
    hallTime = StageManager->isInLoadout() || StageManager->isInDeviceSelection() ? hallTime + STEP : 0;
    letGo();
    // Leaving a mood must also end what it was doing: without these two checks a stick would stay
    // tilted, or a robot's keys pressed, in the next mood.
    if (mood != Mood::Restless) moveStick({});
    if (mood != Mood::Sensible)
        for (auto& [id, player] : players) player.robot.stop();
    if (mood == Mood::Restless) fumble();
    if (mood == Mood::Sensible) playOn();
    game->frame(STEP);
    keepBooks();
}

void Roamer::keepBooks() {
    game->enter();
    // Only the host keeps books, and only once the level has its map and its drops.
    if (!StageManager->isInLevel() || !Level->map || !Level->drops || !::Network->isServer()) return;
    if (SaveGame->currentLoadingSavegame) {
        // The restored `team1.loads` exceeds the world's own count once the save's values are in.
        // `isCompared` then lets the comparison run a single time per loading, and is reset below
        // when loading is over.
        bool isRestored = GameWorld->runStats["team1.loads"].whole() > GameWorld->loadCount;
        if (isRestored && !std::exchange(isCompared, true)) compareWithSave();
        return;
    }
    isCompared = false;
    // Skips the first second of a run as well as any change of stage, when there is nothing
    // settled to compare.
    if (StageManager->isSwitchingStage() || GameWorld->runTime < 1) return;
    if (GameWorld->gameover)
        decided.insert(GameWorld->runId);
    else if (decided.contains(GameWorld->runId))
        faults.push_back("the books: a run goes on that was over");
    // The exchange returns the map of the last look. If it differs, a new ledger starts, so that
    // amounts of one map aren't checked against another.
    if (std::exchange(bookedMap, Level->map->id()) != Level->map->id()) books = std::make_unique<Ledger>();
    books->look();
    // Takes the findings out of the ledger, so that each is reported once and not again after the
    // next frame.
    for (auto& finding : std::exchange(books->findings, {})) faults.push_back("the books: " + finding);
}

// What a save keeps, but not who plays and who carries what.
Roamer::Saved Roamer::whatIsThere() {
    Saved all;
    for (auto& line : facts())
        if (!line.starts_with("player ") && !line.starts_with("bundle "))
            all.things.insert(line.substr(0, line.find(" hangs on")));
    for (auto [key, value] : Data->all()) all.properties[std::string(key)] = value;
    return all;
}
void Roamer::compareWithSave() {
    auto before = saved[GameWorld->runId], now = whatIsThere();
    const char* broken = "map.tilesdestroyed";
    if (now.properties[broken] != before.properties[broken]) return; // a tile that was just breaking has gone
    std::string different;
    for (auto& line : before.things)
        if (!now.things.contains(line)) different += "\n  lost: " + line;
    for (auto& line : now.things)
        if (!before.things.contains(line)) different += "\n  new: " + line;
    // Goes through the saved properties only: one that is new after loading isn't reported, while
    // one that is missing compares as an empty value.
    for (auto& [key, value] : before.properties) {
        Value after = now.properties[key];
        // A difference is ignored as soon as either value is real. A whole number that goes from 3
        // to 2 is reported, a time that goes from 3.5 to 4.1 isn't.
        if (after != value && !value.isReal() && !after.isReal()) // clocks go on
            different += formatted("\n  %s was %s, is %s", key, toText(value), toText(after));
    }
    if (!different.empty()) faults.push_back("a continued run differs:" + different);
}

// ---- presses ----

void Roamer::note(const std::string& press) {
    // Puts the game's time in whole seconds before the press: at 12345 ms the note starts with "12
    // ".
    presses.push_back(formatted("%d ", game->milliseconds() / 1000) + press);
    if (presses.size() > REMEMBERED_PRESSES) presses.pop_front();
}
void Roamer::plugInPads() {
    for (int pad = 0; pad < PADS; ++pad)
        if (input().padName(pad).empty()) input().connectPad(pad, "pad");
}
// Device 0 is keyboard and mouse, device n is pad n - 1. An action without a binding for that kind
// of device, or for a pad that isn't there, is dropped without a note.
void Roamer::tap(std::string_view action, int device, int steps) {
    if (device > 0 && input().padName(device - 1).empty()) return;
    bool isBound = std::ranges::any_of(input().bindings(action),
                                       [&](auto& binding) { return binding.isPad() == (device > 0); });
    if (!isBound) return;
    note(formatted("%s %d", std::string(action), device));
    input().press(action, device);
    // The action is copied into a string because the release runs steps later, when the text
    // behind the view may be gone.
    held.push_back({[action = std::string(action), device] { input().release(action, device); }, steps});
}
void Roamer::letGo() {
    // Releases happen inside the condition, so a `letGo` must not add to `held` while it is being
    // walked. With 3 steps, the count goes 2, 1, 0 over the next three steps, and the release
    // comes on the third.
    std::erase_if(held, [&](Held& each) {
        if (--each.steps > 0) return false;
        each.letGo();
        return true;
    });
}
// Asking uses up the turn: a true answer starts the next pause for all callers. Therefore it
// stands last in conditions, after the checks that may still fail.
bool Roamer::isDue(double seconds) {
    if (rest > 0) return false;
    rest = seconds;
    return true;
}
// Repeated entries are weights: alone or in a network game, three of four presses go to device 0,
// while on one screen the four devices are equal.
std::vector<int> Roamer::devices() const {
    if (table == Table::OneScreen) return {0, 1, 2, 3};
    return {0, 0, 0, 1};
}
std::string Roamer::lastPresses() const {
    std::string all;
    for (auto& press : presses) all += press + "; ";
    return all;
}
std::string Roamer::whereabouts() {
    game->enter();
    Control* focus = Surface::of(game->root()).focused();
    std::string keys;
    for (int device = 0; device <= PADS; ++device) {
        // Device 0 is listed even without a Tarrow, since menus are used with it; a pad appears
        // only if somebody plays with it.
        Tarrow* player = Tarrows->getLocalTarrowByDeviceId(device);
        Node* newest = InputSystem->getLastChild(device);
        if (device == 0 || player)
            keys += formatted(", device %d%s at %s", device, player ? " of " + player->playerId : "",
                              newest ? newest->name() : "nothing");
    }
    return formatted("%s, next '%s', focus on %s, paused %d, over %d%s, %d bindings of escape",
                     StageManager->currentStage ? StageManager->currentStage->name() : "nowhere",
                     StageManager->pendingStageName, focus ? focus->name() : "nothing",
                     int(GameWorld->paused), int(GameWorld->gameover), keys,
                     int(input().bindings("escape").size()));
}

// ---- restless ----

void Roamer::fumble() {
    if (!isDue(dice.real(0.05, 0.4))) return;
    static const Ids OFTEN{"ui_left", "ui_right", "ui_up", "ui_down", "ui_select", "ui_cancel", "escape"};
    double kind = dice.real();
    int device = dice.pick(devices());
    // One number is split into ranges: 10% mouse, 3% text, 4% stick and 2% meddling. Of the rest,
    // 41% are the common menu actions, as they open far more than a random one, and 40% are any
    // action.
    if (kind < 0.1)
        touchMouse();
    else if (kind < 0.13)
        type(dice.pick(TEXTS));
    else if (kind < 0.17)
        moveStick(Vec2::fromAngle(dice.real(0, 2 * PI)) * dice.real());
    else if (kind < 0.19)
        meddle();
    else
        tap(dice.pick(kind < 0.6 ? OFTEN : input().actionNames()), device,
            dice.chance(0.2) ? dice.whole(10, 120) : 3);
}
// Moves a stick until the next call, which lets it go first.
void Roamer::moveStick(Vec2 way) {
    if (stick) input().moveStick({}, stick->first, stick->second);
    stick.reset();
    // No direction means only letting go, which is how `step` calls this in the other moods. The
    // position must be reset first, or the old stick would stay tilted when another is chosen.
    if (way == Vec2()) return;
    stick = {1 + dice.whole(0, PADS - 1), dice.chance(0.5) ? AXIS_LEFT_X : AXIS_RIGHT_X};
    input().moveStick(way, stick->first, stick->second);
}
void Roamer::touchMouse() {
    auto anywhere = [this](Rect area) {
        return area.position + Vec2(dice.real(0, area.size.x), dice.real(0, area.size.y));
    };
    const Rect screen({}, View::main().logicalSize());
    // A random place is the fallback. In 60% of cases a focusable control is the target instead,
    // at a random place within its shown area.
    Vec2 at = anywhere(screen);
    std::vector<Control*> controls;
    collect(*game->root(), controls);
    std::erase_if(controls, [](auto control) { return !control->focusable; });
    Control* wanted = !controls.empty() && dice.chance(0.6) ? dice.pick(controls) : nullptr;
    if (wanted) at = anywhere(wanted->shownArea());
    int button = dice.pick(std::vector<int>{MOUSE_LEFT, MOUSE_LEFT, MOUSE_RIGHT, WHEEL_UP, WHEEL_DOWN});
    dice.chance(0.2) ? drag(at, anywhere(screen), button, dice.whole(2, 30)) : click(at, button);
    // The text follows at once, while the button is still down, as its release waits in `held`.
    if (as<TextField>(wanted)) type(dice.pick(TEXTS));
}
void Roamer::click(Vec2 at, int button) { drag(at, at, button, 1); }
void Roamer::drag(Vec2 from, Vec2 to, int button, int steps) {
    auto push = [button](bool pressed, Vec2 place) {
        // The pointer moves before the button event, so that both agree on the place.
        input().movePointer(place);
        input().push(
            {.kind = InputEvent::Kind::MouseButton, .pressed = pressed, .button = button, .position = place});
    };
    push(true, from);
    // Captures by value, because the release outlives this call. A click is a drag of one step
    // from a place to itself.
    held.push_back({[=] { push(false, to); }, steps});
    note(formatted("mouse %d from %d, %d to %d, %d", button, int(from.x), int(from.y), int(to.x), int(to.y)));
}
void Roamer::type(std::string_view text) {
    auto press = [](Key key) {
        for (bool pressed : {true, false}) input().push({.pressed = pressed, .key = key, .physical = key});
    };
    for (char32_t letter : characters(text)) {
        press(Key(letter & 0x7f));
        input().push({.kind = InputEvent::Kind::Text, .text = textOf(std::u32string(1, letter))});
    }
    if (dice.chance(0.5)) press(dice.pick(EDITING_KEYS));
    note("typed " + std::string(text));
}
void Roamer::meddle() {
    int pad = dice.whole(0, PADS - 1);
    auto& window = game->room<Window>();
    // Eight equal numbers: 0 to 3 have a case each, and 4 to 7 share the last one, so half of the
    // calls plug a pad in or out.
    switch (dice.whole(0, 7)) {
    case 0: game->frame(dice.real(0, 0.5)), note("a slow picture"); break;
    case 1: // another window is in front for a moment
        window.focusLost(), note("focus lost and regained");
        // These frames run within one step, so held keys stay down and no books are kept until
        // focus is back.
        for (double left = dice.real(0, 3); left > 0; left -= STEP) game->frame(STEP);
        window.focusRegained();
        break;
    case 2: {
        std::string language = dice.pick(Ids{"en_US", "de_DE", "ja_JP", "zh_CN"});
        Options->transitionToLocale(language), note("language " + language);
        break;
    }
    case 3:
        window.setSize(dice.pick(std::vector<Vec2i>{{1280, 720}, {1920, 1080}, {640, 480}, {2560, 1080}}));
        note("another size");
        break;
    default:
        if (input().padName(pad).empty())
            input().connectPad(pad, "pad"), note(formatted("with pad %d", pad));
        else
            input().disconnectPad(pad), note(formatted("without pad %d", pad));
    }
}

// ---- sensible ----

void Roamer::playOn() {
    // Comes first in each step, since the restless mood may have left pads unplugged.
    plugInPads();
    if (StageManager->isSwitchingStage()) return;
    if (StageManager->isInTitle()) return chooseInTitle();
    if (StageManager->isInLoadout() || StageManager->isInDeviceSelection()) return chooseInHall();
    if (StageManager->isInLevel()) return playRun();
    if (isDue(1)) tap("ui_accept");
}

// Gives a button the focus and presses the key. False if it can't be pressed now.
bool Roamer::press(std::string_view name) {
    // Looks in the current stage only, and changes nothing unless the button could be used by a
    // player. The focus has to come before the key, which acts on the focused control.
    auto button = StageManager->currentStage->descendant<Button>(name);
    if (!button || !button->isVisibleInTree() || button->isDisabled() || !button->focusable) return false;
    InputSystem->grabFocus(button);
    tap("ui_accept");
    return true;
}

void Roamer::chooseInTitle() {
    // Does one thing per turn and leaves the rest to later turns, so the order of the checks below
    // decides: open dialogs come before the main menu.
    if (!isDue(0.7)) return;
    if (!std::exchange(hasAll, true)) { // three in ten players skip this, and have what a new player has
        GameWorld->grantContent(), GameWorld->unlockEverything();
        GameWorld->figuredOutMovementInLoadout = true;
    }
    // Depends on the seed and not on the dice, so a roamer keeps its choice at each visit: seeds 3
    // and 6 share the screen, 4 and 5 don't.
    if (table == Table::Host || table == Table::Guest) Options->enableSplitScreen = seed % 3 == 0;
    if (dice.chance(0.15) &&
        press(dice.pick(Ids{"OptionsButton", "OptionsButton", "ModdingButton", "CreditsButton",
                            "WhatsNewButton", "PrestigeLeaderboardButton"})))
        return void(mood = Mood::Restless); // now it presses keys at random, which tries out what has opened
    if (auto address = StageManager->currentStage->descendant<TextField>("Address");
        address && address->text() != HOST_ADDRESS) {
        // Emptied first, as typing adds to what is there. Typing needs the focus, which the click
        // gives. On the next turn the text matches and the join button is reached.
        address->setText("");
        return click(address->shownArea().centre()), type(HOST_ADDRESS);
    }
    if (press("JoinButton") || press("StartButton")) return;
    if (as<PopupInput>(InputSystem->getLastChild()))
        return tap(dice.pick(Ids{"ui_accept", "ui_accept", "ui_cancel", "ui_left", "ui_down"}));
    // A guest never continues a run by itself. For the others the buttons are tried in turn, and
    // if none can be pressed, a new run is begun below.
    if (table != Table::Guest && dice.chance(0.3) &&
        (press("ContinueMultiplayerButton") || press("ContinueSingleplayerButton") ||
         press("ContinueButton")))
        return;
    static const std::map<Table, const char*> WAYS{{Table::Alone, "SingleplayerButton"},
                                                   {Table::OneScreen, "SplitscreenButton"},
                                                   {Table::Host, "HostMultiplayerButton"},
                                                   {Table::Guest, "JoinMultiplayerButton"}};
    // If the button for this kind of table can't be pressed, the one for a new game is tried.
    if (!press(WAYS.at(table))) press("NewGameButton");
}

// Uses the panel at which the Tarrow is, then moves the Tarrow to `panel`.
void Roamer::goTo(Tarrow& tarrow, const Control& panel) {
    constexpr double THERE_PIXELS = 8;
    // A negative device id counts as device 0, here and wherever a Tarrow's keys are pressed.
    tap("ui_select", std::max(0, tarrow.deviceId), 5);
    Vec2 place = panel.shownArea().centre();
    // A Tarrow that is already within 8 pixels is left alone.
    if (tarrow.position().distanceTo(place) > THERE_PIXELS) tarrow.teleport(place);
}
// The players choose some panels, then all go to the area from which the run starts.
void Roamer::chooseInHall() {
    const double CHOOSING_SECONDS = table == Table::Alone ? 12 : 25;
    if (!isDue(0.6)) return;
    if (as<PopupInput>(InputSystem->getLastChild()))
        return tap(dice.pick(Ids{"ui_accept", "ui_cancel", "ui_left", "ui_down"}));
    bool hasGuests = table == Table::OneScreen || Options->enableSplitScreen;
    // Select on a random pad lets another player join; one turn in five is spent on this.
    if (hasGuests && dice.chance(0.2)) return tap("ui_select", dice.whole(1, PADS));
    auto own = Tarrows->local.getAll();
    if (StageManager->isInLoadout() && !GameWorld->figuredOutMovementInLoadout) { // they dig their way out
        for (Tarrow* tarrow : own) tap("ui_down", std::max(0, tarrow->deviceId), 30);
        return;
    }
    std::vector<LoadoutChoice*> panels;
    std::vector<StartRunArea*> starts;
    // Here `starts` is the list of areas and hides the member that counts the game's starts.
    collect(*StageManager->currentStage, panels), collect(*StageManager->currentStage, starts);
    std::erase_if(panels, [](auto panel) { return panel->disabled || !panel->isVisibleInTree(); });
    for (Tarrow* tarrow : own)
        if (hallTime > CHOOSING_SECONDS && !starts.empty() && !dice.chance(0.1))
            goTo(*tarrow, *starts[0]);
        else if (!panels.empty())
            goTo(*tarrow, *dice.pick(panels));
}

void Roamer::playRun() {
    // An open pause menu comes before all else: the robots aren't asked to play until escape has
    // closed it.
    if (!tree().group("pauseMenu").empty()) {
        if (isDue(0.5)) tap("escape");
        return;
    }
    if (GameWorld->gameover) {
        // The robots must let go first, or their keys would mix with the choices in the closing
        // menu.
        for (auto& [id, player] : players) player.robot.stop();
        if (isDue(0.7))
            tap(dice.pick(Ids{"ui_accept", "ui_accept", "ui_right", "ui_left", "ui_down", "ui_cancel"}));
        return;
    }
    // Players who have left are dropped before the others play, so that one who returns starts
    // with a new robot.
    std::erase_if(players, [](auto& entry) { return !Tarrows->local.hasPlayerId(entry.first); });
    for (Tarrow* tarrow : Tarrows->local.getAll()) play(*tarrow);
    if (Level->stage->pausedByPlayer && isDue(2)) tap("pause");
    // A chance of STEP / 20 in each step makes about one speed-up in 20 seconds, whatever the
    // length of a step.
    if (dice.chance(STEP / 20) && !GameWorld->paused) speedUp();
}

// A player who gets nowhere tries any keys. One of them must help.
void Roamer::play(Tarrow& tarrow) {
    constexpr double CLOSE_PIXELS = 5, PATIENCE_SECONDS = 120;
    const int device = std::max(0, tarrow.deviceId);
    // The robot is kept from the first call on; later calls find the entry by player id, and the
    // one built for the call is thrown away.
    auto& [robot, place, still] =
        players.try_emplace(tarrow.playerId, Robot(Robot::Plan::Win, device, tarrow.playerId)).first->second;
    // Measures from the last noted place, not from the last step, so slow movement counts too: at
    // 1 pixel per step, the sixth step exceeds 5 and resets the time. A paused game adds nothing.
    still = tarrow.position().distanceTo(place) > CLOSE_PIXELS ? 0 : still + (GameWorld->paused ? 0 : STEP);
    if (still == 0) place = tarrow.position();
    if (still < PATIENCE_SECONDS) return robot.play();
    // From 120 seconds on, random keys replace the robot. At 240 it is a fault, and the count
    // restarts, so the robot gets another try and the fault isn't repeated each step.
    robot.stop();
    if (isDue(0.2)) tap(dice.pick(input().actionNames()), device, dice.whole(3, 60));
    if (still < 2 * PATIENCE_SECONDS) return;
    faults.push_back("no key moves " + tarrow.playerId);
    still = 0;
}

void Roamer::speedUp() {
    // Only the host may change the shared data, and without a team there would be nothing to pick.
    if (!::Network->isServer() || !GameWorld->runStarted || Level->teams.empty()) return;
    std::string team = dice.pick(Level->teams);
    // May belong to another team than `team`. What is given to the Tarrow therefore goes by its
    // own team.
    Tarrow* tarrow = dice.pick(Tarrows->getAll());
    int kind = dice.whole(0, 11);
    note("speed-up " + std::to_string(kind));
    // Twelve equal numbers: gifts to carry have two, and ore has the five from 7 on, so it comes
    // most often. Ending the run needs a further 0.3, about one speed-up in forty.
    switch (kind) {
    case 0: Data->apply(team + ".monsters.wavecooldown", 0); break;
    case 1:
        Data->apply(team + ".monsters.cycle", Data->whole(team, ".monsters.cycle") + dice.whole(1, 8));
        break;
    case 2:
        Data->apply(tarrow->teamId + ".lastreliccarrier.playerid", tarrow->playerId);
        Data->apply(tarrow->teamId + ".inventory.relic", 1);
        break;
    case 3:
        if (dice.chance(0.3)) Data->apply(team + ".kolv.health", 0);
        break;
    case 4:
    case 5:
        Level->drops->networkSpawn({.type = dice.pick(Ids{"gadget", "powercore", "egg", "seed"}),
                                    .position = tarrow->position(),
                                    .team = tarrow->teamId,
                                    .carriers = {tarrow->playerId}});
        break;
    case 6: { // moves the Tarrow to a chamber or a cave
        std::vector<Landmark*> places;
        collect(*Level->map, places);
        if (places.empty() || !tarrow->isPlayedHere()) break;
        Landmark* place = dice.pick(places);
        std::vector<Vec2i> open;
        for (Vec2i cell : place->tileCoords) {
            // Each cell is revealed before it is asked whether it is empty, and only empty ones
            // can receive the Tarrow.
            Level->map->networkRevealTile(place->coord + cell);
            if (Level->map->isTileEmpty(place->coord + cell)) open.push_back(place->coord + cell);
        }
        if (!open.empty() && tarrow->carriedCarryables.empty()) // loads would end in rock
            tarrow->teleport(Level->map->getTilePos(dice.pick(open)));
        break;
    }
    default:
        for (std::string ore : {"iron", "water", "sand"}) { // as if players had brought it home
            Data->changeByInt("inventory.total" + ore, 60);
            Drops::credit(team, ore, 60);
        }
    }
}

// ---- the way out ----

bool Roamer::isHome() {
    game->enter();
    // Being in the title isn't enough: the focus must lie within the main menu, with no popup
    // open, so a panel over the menu doesn't count as home.
    if (!StageManager->isInTitle() || StageManager->isSwitchingStage() ||
        as<PopupInput>(InputSystem->getLastChild()))
        return false;
    Control* focus = Surface::of(game->root()).focused();
    return focus && focus->isVisibleInTree() &&
           StageManager->currentStage->descendant("MainMenu")->isAbove(focus);
}

void Roamer::pressTowardHome() {
    game->enter();
    // `rest` shrinks only in `step`, so calls to this must alternate with steps, or no further
    // press is due.
    if (!isDue(0.5) || StageManager->isSwitchingStage()) return;
    plugInPads();
    auto own = Tarrows->local.getAll();
    // Device 0 is used if nobody plays here or anybody plays with it, otherwise the first player's
    // pad. With pads 2 and 3 that is 2, unless the player at 3 is choosing a gadget, which makes
    // it 3.
    bool isAtKeys = own.empty() || std::ranges::any_of(own, [](Tarrow* each) { return each->deviceId < 1; });
    int device = isAtKeys ? 0 : own[0]->deviceId;
    for (Tarrow* each : own) // while somebody chooses a gadget, nobody at this screen can open the pause menu
        if (as<GadgetChoiceInputProcessor>(InputSystem->getLastChild(std::max(0, each->deviceId))))
            device = std::max(0, each->deviceId);
    Control* focus = Surface::of(game->root()).focused();
    std::string at = focus ? focus->name() : "";
    // Buttons that lead on. After a win, the choice of a reward is the only way.
    static const Ids WAYS_ON{"ButtonBackToTitle",   "MainMenuButton", "ClientDisconnectButton",
                             "UnlockElementButton", "UnlockOption",   "ProceedButton"};
    // These buttons are accepted before anything else is tried, since another key could move the
    // focus away from them.
    if (holds(WAYS_ON, at)) return tap("ui_accept", device);
    // Moves the focus down the pause menu, and up from its last button, "ButtonQuitGame". Now and then
    // another key follows, to leave a panel over the menu.
    if (!tree().group("pauseMenu").empty() && at.starts_with("Button") && dice.chance(0.8))
        return tap(at == "ButtonQuitGame" ? "ui_up" : "ui_down", device);
    // Without a known way, keys are drawn at random, with cancel, escape and accept twice as
    // likely as each direction.
    tap(dice.pick(Ids{"ui_cancel", "ui_cancel", "escape", "escape", "ui_accept", "ui_accept", "ui_up",
                      "ui_right", "ui_down", "ui_left"}),
        device);
}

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
#include <algorithm>

namespace {
constexpr size_t REMEMBERED_PRESSES = 60;
constexpr int PADS = 3;

// True for log lines that are no fault: somebody couldn't join, a mine had to be made again, or a packet came
// too late, as its subject had ended or another player had changed it.
bool isExpected(std::string_view line) {
    static const Ids KNOWN{
        "nobody answers",       "turned away peer",   "Starting IP Server",  "Connecting to IP",
        "while already fading", "no such node",       "no motion of",        "no spheres",
        "it isn't offered",     "stuck during chain", "a player of its own", "somebody isn't ready",
        "Stage is ending",      "it was silent",      "the port is taken",   "not its to make",
        "not its to set",       "nobody plays there", "a place near by",     "a team that it plays for",
        "Trying again",         "GENERATOR REPORT",   "same stage queued"};
    return std::ranges::any_of(KNOWN, [&](auto& part) { return line.find(part) != line.npos; });
}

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
    robots.clear(), held.clear(), stick.reset();
    Files files = game ? game->settings.files : withNewPlayer(Files::besideProgram("kolv-tests"));
    files.working = Folder(files.player.root() + "/started-here"); // screenshots go beside it
    if (game) game->enter(), game.reset();
    game = std::make_unique<Game>(seed * 100 + uint64_t(++starts), files);
    heap = std::make_unique<Heap>();
    game->userData = heap.get();
    game->log.listen(
        [this](Log::Level level, std::string_view line) {
            if (level != Log::Level::Info && !isExpected(line)) faults.emplace_back(line);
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
    for (int pad = 0; pad < PADS; ++pad) input().connectPad(pad, "pad");
    hasAll = starts > 1 || dice.chance(0.3);
}

void Roamer::step() {
    game->enter();
    if (game->isQuitting()) start();
    rest -= STEP;
    hallTime = StageManager->isInLoadout() || StageManager->isInDeviceSelection() ? hallTime + STEP : 0;
    letGo();
    if (mood != Mood::Restless) moveStick({});
    if (mood != Mood::Sensible)
        for (auto& [id, robot] : robots) robot.stop();
    if (mood == Mood::Restless) fumble();
    if (mood == Mood::Sensible) playOn();
    game->frame(STEP);
}

// ---- presses ----

void Roamer::tap(std::string_view action, int device, int steps) {
    bool isBound = std::ranges::any_of(input().bindings(action),
                                       [&](auto& binding) { return binding.isPad() == (device > 0); });
    if (!isBound) return;
    presses.push_back(formatted("%s %s %d", game->milliseconds() / 1000, std::string(action), device));
    if (presses.size() > REMEMBERED_PRESSES) presses.pop_front();
    input().press(action, device);
    held.push_back({std::string(action), device, steps});
}
void Roamer::letGo() {
    std::erase_if(held, [&](Held& each) {
        if (--each.steps > 0) return false;
        input().release(each.action, each.device);
        return true;
    });
}
bool Roamer::isDue(double seconds) {
    if (rest > 0) return false;
    rest = seconds;
    return true;
}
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
    if (kind < 0.1)
        touchMouse();
    else if (kind < 0.13)
        type();
    else if (kind < 0.17)
        moveStick(Vec2::fromAngle(dice.real(0, 2 * PI)) * dice.real());
    else if (kind < 0.18)
        meddle();
    else
        tap(dice.pick(kind < 0.6 ? OFTEN : input().actionNames()), device,
            dice.chance(0.2) ? dice.whole(10, 120) : 3);
}
// Moves a stick until the next call, which lets it go first.
void Roamer::moveStick(Vec2 way) {
    if (stick) input().moveStick({}, stick->first, stick->second);
    stick.reset();
    if (way == Vec2()) return;
    stick = {1 + dice.whole(0, PADS - 1), dice.chance(0.5) ? AXIS_LEFT_X : AXIS_RIGHT_X};
    input().moveStick(way, stick->first, stick->second);
}
void Roamer::touchMouse() {
    Vec2 size = View::main().logicalSize(), at(dice.real(0, size.x), dice.real(0, size.y));
    std::vector<Button*> buttons;
    collect(*game->root(), buttons);
    if (!buttons.empty() && dice.chance(0.6)) at = dice.pick(buttons)->shownArea().centre();
    input().movePointer(at);
    int button = dice.pick(std::vector<int>{MOUSE_LEFT, MOUSE_LEFT, MOUSE_RIGHT, WHEEL_UP, WHEEL_DOWN});
    for (bool pressed : {true, false})
        input().push(
            {.kind = InputEvent::Kind::MouseButton, .pressed = pressed, .button = button, .position = at});
    presses.push_back(formatted("mouse %d at %d, %d", button, int(at.x), int(at.y)));
}
void Roamer::type() {
    static const std::vector<std::string> TEXTS{"a", "7", " ", "ß", "?", "漢", "127.0.0.1"};
    std::string text = dice.pick(TEXTS);
    Key key = Key(text[0] & 0x7f);
    for (bool pressed : {true, false}) input().push({.pressed = pressed, .key = key, .physical = key});
    input().push({.kind = InputEvent::Kind::Text, .text = text});
    presses.push_back("typed " + text);
}
void Roamer::meddle() {
    int pad = dice.whole(0, PADS - 1);
    auto& window = game->room<Window>();
    switch (dice.whole(0, 5)) {
    case 0: game->frame(dice.real(0, 0.5)), presses.emplace_back("a slow picture"); break;
    case 1: // another window is in front for a moment
        window.focusLost(), presses.emplace_back("focus lost and regained");
        for (double left = dice.real(0, 3); left > 0; left -= STEP) game->frame(STEP);
        window.focusRegained();
        break;
    case 2: input().disconnectPad(pad), presses.push_back("without pad " + std::to_string(pad)); break;
    case 3: input().connectPad(pad, "pad"), presses.push_back("with pad " + std::to_string(pad)); break;
    case 4: {
        std::string language = dice.pick(Ids{"en_US", "de_DE", "ja_JP", "zh_CN"});
        Options->transitionToLocale(language), presses.push_back("language " + language);
        break;
    }
    default:
        window.setSize(dice.pick(std::vector<Vec2i>{{1280, 720}, {1920, 1080}, {640, 480}, {2560, 1080}}));
        presses.emplace_back("another size");
    }
}

// ---- sensible ----

void Roamer::playOn() {
    if (StageManager->isSwitchingStage()) return;
    if (StageManager->isInTitle()) return chooseInTitle();
    if (StageManager->isInLoadout() || StageManager->isInDeviceSelection()) return chooseInHall();
    if (StageManager->isInLevel()) return playRun();
    if (isDue(1)) tap("ui_accept");
}

// Gives a button the focus and presses the key. False if it can't be pressed now.
bool Roamer::press(std::string_view name) {
    auto button = StageManager->currentStage->descendant<Button>(name);
    if (!button || !button->isVisibleInTree() || button->isDisabled() || !button->focusable) return false;
    InputSystem->grabFocus(button);
    tap("ui_accept");
    return true;
}

void Roamer::chooseInTitle() {
    if (!isDue(0.7)) return;
    if (!std::exchange(hasAll, true)) { // three in ten players skip this, and have what a new player has
        GameWorld->grantContent(), GameWorld->unlockEverything();
        GameWorld->figuredOutMovementInLoadout = true;
    }
    if (table == Table::Host || table == Table::Guest) Options->enableSplitScreen = seed % 3 == 0;
    if (dice.chance(0.15) &&
        press(dice.pick(Ids{"OptionsButton", "OptionsButton", "ModdingButton", "CreditsButton",
                            "WhatsNewButton", "PrestigeLeaderboardButton"})))
        return void(mood = Mood::Restless); // now it presses keys at random, which tries out what has opened
    if (auto address = StageManager->currentStage->descendant<TextField>("Address"))
        address->setText("10.0.0.1");
    if (press("JoinButton") || press("StartButton")) return;
    if (as<PopupInput>(InputSystem->getLastChild()))
        return tap(dice.pick(Ids{"ui_accept", "ui_accept", "ui_cancel", "ui_left", "ui_down"}));
    if (table != Table::Guest && dice.chance(0.3) &&
        (press("ContinueMultiplayerButton") || press("ContinueSingleplayerButton") ||
         press("ContinueButton")))
        return;
    static const std::map<Table, const char*> WAYS{{Table::Alone, "SingleplayerButton"},
                                                   {Table::OneScreen, "SplitscreenButton"},
                                                   {Table::Host, "HostMultiplayerButton"},
                                                   {Table::Guest, "JoinMultiplayerButton"}};
    if (!press(WAYS.at(table))) press("NewGameButton");
}

// Uses the panel at which the Tarrow is, then moves the Tarrow to `panel`.
void Roamer::goTo(Tarrow& tarrow, const Control& panel) {
    constexpr double THERE_PIXELS = 8;
    tap("ui_select", std::max(0, tarrow.deviceId), 5);
    Vec2 place = panel.shownArea().centre();
    if (tarrow.position().distanceTo(place) > THERE_PIXELS) tarrow.teleport(place);
}
// The players choose some panels, then all go to the area from which the run starts.
void Roamer::chooseInHall() {
    const double CHOOSING_SECONDS = table == Table::Alone ? 12 : 25;
    if (!isDue(0.6)) return;
    if (as<PopupInput>(InputSystem->getLastChild()))
        return tap(dice.pick(Ids{"ui_accept", "ui_cancel", "ui_left", "ui_down"}));
    bool hasGuests = table == Table::OneScreen || Options->enableSplitScreen;
    if (hasGuests && dice.chance(0.2)) return tap("ui_select", dice.whole(1, PADS));
    auto own = Tarrows->local.getAll();
    if (StageManager->isInLoadout() && !GameWorld->figuredOutMovementInLoadout) { // they dig their way out
        for (Tarrow* tarrow : own) tap("ui_down", std::max(0, tarrow->deviceId), 30);
        return;
    }
    std::vector<LoadoutChoice*> panels;
    std::vector<StartRunArea*> starts;
    collect(*StageManager->currentStage, panels), collect(*StageManager->currentStage, starts);
    std::erase_if(panels, [](auto panel) { return panel->disabled || !panel->isVisibleInTree(); });
    for (Tarrow* tarrow : own)
        if (hallTime > CHOOSING_SECONDS && !starts.empty() && !dice.chance(0.1))
            goTo(*tarrow, *starts[0]);
        else if (!panels.empty())
            goTo(*tarrow, *dice.pick(panels));
}

void Roamer::playRun() {
    if (!tree().group("pauseMenu").empty()) {
        if (isDue(0.5)) tap("escape");
        return;
    }
    if (GameWorld->gameover) {
        for (auto& [id, robot] : robots) robot.stop();
        if (isDue(0.7))
            tap(dice.pick(Ids{"ui_accept", "ui_accept", "ui_right", "ui_left", "ui_down", "ui_cancel"}));
        return;
    }
    std::erase_if(robots, [](auto& entry) { return !Tarrows->local.hasPlayerId(entry.first); });
    for (Tarrow* tarrow : Tarrows->local.getAll())
        robots
            .try_emplace(tarrow->playerId, Robot::Plan::Win, std::max(0, tarrow->deviceId), tarrow->playerId)
            .first->second.play();
    if (Level->stage->pausedByPlayer && isDue(2)) tap("pause");
    if (dice.chance(STEP / 20) && !GameWorld->paused) speedUp();
}

void Roamer::speedUp() {
    if (!::Network->isServer() || !GameWorld->runStarted || Level->teams.empty()) return;
    std::string team = dice.pick(Level->teams);
    Tarrow* tarrow = dice.pick(Tarrows->getAll());
    int kind = dice.whole(0, 11);
    presses.push_back("speed-up " + std::to_string(kind));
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
        Level->stage->queueChoice(dice.pick(Ids{"gadget", "powercore"}), tarrow->teamId, tarrow->playerId);
        break;
    case 6: { // moves the Tarrow to a chamber or a cave
        std::vector<Landmark*> places;
        collect(*Level->map, places);
        if (places.empty() || !tarrow->isPlayedHere()) break;
        Landmark* place = dice.pick(places);
        for (Vec2i cell : place->tileCoords) Level->map->networkRevealTile(place->coord + cell);
        tarrow->teleport(place->globalPosition());
        break;
    }
    default:
        for (auto ore : {"iron", "water", "sand"}) Data->apply(team + ".inventory." + std::string(ore), 60);
    }
}

// ---- the way out ----

bool Roamer::isHome() {
    game->enter();
    if (!StageManager->isInTitle() || StageManager->isSwitchingStage() ||
        as<PopupInput>(InputSystem->getLastChild()))
        return false;
    Control* focus = Surface::of(game->root()).focused();
    return focus && focus->isVisibleInTree() &&
           StageManager->currentStage->descendant("MainMenu")->isAbove(focus);
}

void Roamer::pressTowardHome() {
    game->enter();
    if (!isDue(0.5) || StageManager->isSwitchingStage()) return;
    for (int pad = 0; pad < PADS; ++pad)
        if (input().padName(pad).empty()) input().connectPad(pad, "pad");
    auto own = Tarrows->local.getAll();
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
    if (holds(WAYS_ON, at)) return tap("ui_accept", device);
    // Moves the focus down the pause menu, and up from its last button, "ButtonQuitGame". Now and then
    // another key follows, to leave a panel over the menu.
    if (!tree().group("pauseMenu").empty() && at.starts_with("Button") && dice.chance(0.8))
        return tap(at == "ButtonQuitGame" ? "ui_up" : "ui_down", device);
    tap(dice.pick(Ids{"ui_cancel", "ui_cancel", "escape", "escape", "ui_accept", "ui_accept", "ui_up",
                      "ui_right", "ui_down", "ui_left"}),
        device);
}

#include "content/gamemode/relichunt/Relichunt.h"
#include "content/gamemode/relichunt/RunFinishedPopup.h"
#include "content/shared/Carryable.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "stages/level/Level.h"
#include "stages/level/LevelStage.h"
#include "stages/level/Monsters.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Relichunt, c) {}

namespace {
constexpr double SILENCE = -60; // decibels
LevelStage& stage() { return *as<LevelStage>(Level->stage); }
void stopNights() {
    tree().each<Monsters>("monster-manager", [](Monsters& monsters) { monsters.disabled = true; });
}
} // namespace

void Relichunt::onBuilt() {
    intro = child<SoundPlayer>("RelicRetrievalLayer1Intro");
    layer1 = child<SoundPlayer>("RelicRetrievalLayer1Loop");
    layer2 = child<SoundPlayer>("RelicRetrievalLayer2Loop");
    desperation1 = child<SoundPlayer>("DesperationLayer1");
    desperation2 = child<SoundPlayer>("DesperationLayer2");
    intro->finished.connect(this, [this] {
        if (musicPlaying && !GameWorld->gameover) layer1->setVolume(0);
    });
}

void Relichunt::init() {
    for (auto key : {"inventory.floatingrelic", "team1.inventory.relic", "team1.kolv.health", "game.over"}) Data->listen(this, key);
    Achievements->addIfOpen(this, "RELICHUNT_SPEEDY", "team1");
}

void Relichunt::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    if (key == "inventory.floatingrelic") started = true;
    else if (key == "team1.inventory.relic" && newValue == 1) relicReturned();
    else if (key == "team1.kolv.health") kolvHealthChanged(newValue.real());
    else if (key == "team1.monsters.wavepresent") finalWaveChanged(bool(newValue));
    else if (key == "game.over" && newValue == "won") after(3, [this] { rewardWin(); });
}

// ---- how heavy the next wave is: by what was brought home, and how often they came ----

double Relichunt::getRunWeight(std::string_view teamId) {
    if (runWeightOverride != -1) return runWeightOverride;
    auto of = [&](std::string_view key, double otherwise) { return Data->ofOr(teamId, key, otherwise).real(); };
    double weight = 10 + 0.6 * of(".inventory.totaliron", 0) + 2.2 * of(".inventory.totalsand", 0) +
                    1.2 * of(".inventory.totalwater", 0) + 8 * of(".inventory.gadget", 0);
    double cycle = of(".monsters.cycle", 0);
    int difficulty = Level->difficulty(teamId);
    double cycles = roundHalfAway(cycle * ((9 + difficulty) + 0.15 * cycle)) + 2 * cycle;
    weight += cycles * of(".monstermodifiers.cyclesrunweightmodifier", 1) + GameWorld->additionalRunWeight;
    weight *= (1 + 0.1 * difficulty) * of(".monsters.strengthmodfromplayercount", 1);
    return std::max(15.0, weight) * of(".monstermodifiers.totalrunweightmodifier", 1);
}

// ---- the relic is home ----

void Relichunt::relicReturned() {
    if (std::exchange(relicRetrieved, true)) return;
    SaveGame->allow_saving = false;
    fadeRetrievalMusicOut();
    if (!GameWorld->isUpgradeLimitAvailable("team1.hostile")) {
        win(2.5, false);
        return;
    }
    after(3, [] { tree().each<Monsters>("monster-manager", [](Monsters& monsters) { monsters.startFinalAct(); }); });
    double missing = Data->of("team1.kolv.maxhealth").real() - Data->of("team1.kolv.health").real();
    if (Network->is_server()) Data->changeKolvHealth(missing, "team1");
    // The end of a wave that is still under way is not that of the last.
    auto listen = [this] { Data->listen(this, "team1.monsters.wavepresent"); };
    if (Data->flag("team1.monsters.wavepresent")) after(3, listen);
    else listen();
}

void Relichunt::finalWaveChanged(bool present) {
    if (present) {
        desperation1->setVolume(SILENCE), desperation2->setVolume(SILENCE);
        desperation1->play(), desperation2->play();
        desperation1->tween().to(desperation1, "volume", 0, 5);
        return;
    }
    stopNights();
    fadeDesperationOut();
    win(3, !relicTriggered);
}

Task Relichunt::win(double untilMusic, bool alternate) {
    if (GameWorld->gameover) co_return;
    GameWorld->handleGameWon();
    Audio->stopMusic(0, 1);
    stage().stopTarrowInput();
    co_await seconds(untilMusic);
    Audio->startEnding(0, alternate);
    co_await seconds(4);
    showPanel();
    SaveGame->delete_autosave();
}

// ---- the Kolv falls: before the relic is home that is the end, and afterwards theirs ----

void Relichunt::kolvHealthChanged(double health) {
    double most = Data->of("team1.kolv.maxhealth").real();
    if (health > 0) {
        if (relicRetrieved && most > 0) desperation2->setVolume(-40 * health / most);
        return;
    }
    fadeDesperationOut();
    if (GameWorld->gameover) return;
    bool sandHelps = Data->ofOr("team1.inventory.sand", 0).real() > 0 && bool(Data->ofOr("team1.kolv.autorepair", false));
    if (relicRetrieved && !sandHelps && !relicTriggered) startFinale();
    else if (!GameWorld->lost && most > 0) lose();
}

void Relichunt::startFinale() {
    relicTriggered = true;
    if (Network->is_server()) Data->apply("team1.kolv.healthlocked", true);
    stopNights();
    stage().fadeOutTime = 2.5;
    Data->unlisten(this, "team1.kolv.health");
    Audio->stopMusic(0, 1);
    stage().stopTarrowInput();
    InputSystem->shake(80, 1, 8);
    after(5, [] {
        if (Network->is_client()) return;
        tree().each<Monsters>("monster-manager", [](Monsters& monsters) { monsters.instantlyKillWave(); });
        Data->apply("team1.monsters.wavepresent", false);
    });
}

Task Relichunt::lose() {
    GameWorld->lost = true;
    Level->moveHudOut();
    co_await seconds(stage().playGameLostAnimation());
    Audio->sound("lose");
    co_await seconds(0.2);
    GameWorld->handleGameLost();
    Audio->startGameOver(1);
    co_await seconds(5);
    showPanel();
}

void Relichunt::showPanel() {
    auto panel = makeScene<RunFinishedPopup>("content/gamemode/relichunt/RunFinishedPopup");
    panel->init(Network->is_server());
    stage().showEndingPanel(panel);
}

void Relichunt::rewardWin() {
    const Loadout& loadout = *Level->loadout;
    auto unlock = [](const std::string& skin) { GameWorld->newSkinsToUnlock.push_back(skin); };
    bool climbs = std::ranges::any_of(Tarrows->local.getAll(), [](Tarrow* tarrow) { return tarrow->techId == "tarrow4"; });
    std::string size = loadout.modeConfig.get("mapsize").text();
    if (!relicTriggered) {
        Achievements->triggerIfOpen("RELICHUNT_BEATFINALE");
        if (loadout.tarrow() && loadout.tarrow()->tarrowId == "tarrow1") unlock("skin2");
    }
    if (climbs && Level->difficulty("team1") == 2 && size == "regular-huge" && !bool(loadout.modeConfig.get("world-modifiers"))) unlock("skin2");
    if (climbs && GameWorld->is_coop() && !GameWorld->isUpgradeLimitAvailable("team1.hostile")) unlock("skin4");
    constexpr std::pair<std::string_view, std::string_view> SIZES[] = {
        {"regular-small", "RELICHUNT_MAPSMALL"}, {"regular-medium", "RELICHUNT_MAPMEDIUM"}, {"regular-large", "RELICHUNT_MAPLARGE"}};
    for (auto [name, achievement] : SIZES)
        if (size == name) Achievements->triggerIfOpen(achievement);
}

// ---- the music of the way home ----

void Relichunt::frame(double) {
    if (!started || relicRetrieved) return;
    auto relics = tree().group("relic");
    auto relic = relics.empty() ? nullptr : as<Carryable>(relics[0]);
    if (!relic) return;
    double distance = relic->globalPosition().length();
    if (maxD == 0) maxD = std::max(distance, 1.0);
    if (!relic->isCarried()) {
        if (musicPlaying) fadeRetrievalMusicOut();
        return;
    }
    if (!musicPlaying) fadeRetrievalMusicIn();
    constexpr double NEAR = 500;
    layer2->setVolume(SILENCE * (1 - clamp(1 - (distance - NEAR) / maxD, 0, 1)));
}

void Relichunt::fadeRetrievalMusicIn() {
    musicPlaying = true;
    Audio->stopMusic();
    if (!layer1->isPlaying()) {
        layer1->setVolume(SILENCE), layer2->setVolume(SILENCE);
        intro->play(), layer1->play(), layer2->play(); // the loops wait silently for the end of the intro
    }
    intro->tween().to(intro, "volume", 0, 1);
}
void Relichunt::fadeRetrievalMusicOut(double time) {
    if (!std::exchange(musicPlaying, false)) return;
    for (SoundPlayer* player : {intro, layer1, layer2}) player->tween().to(player, "volume", SILENCE, time);
}
void Relichunt::fadeDesperationOut() {
    for (SoundPlayer* player : {desperation1, desperation2})
        if (player->isPlaying()) player->tween().to(player, "volume", SILENCE, 2).call([player] { player->stop(); });
}

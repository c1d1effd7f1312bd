#include "content/view/PlayerCanvas.h"
#include "content/hud/Hud.h"
#include "content/kolv/station/KolvStation.h"
#include "content/shared/Overlay.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/TutorialManager.h"
#include "content/view/EventLabel.h"
#include "content/view/actionhint/ActionHintPopup.h"
#include "content/view/actionhint/SeatHint.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/GameMode.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/network/PlayerNews.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(PlayerCanvas, c) {}

void PlayerCanvas::onBuilt() {
    join("player-canvas");
    areaLimiter = child<Control>("AreaLimiter");
    hud = areaLimiter->child<Hud>("Hud");
    overlay = areaLimiter->child<Overlay>("Overlay");
    tutorialManager = areaLimiter->child<TutorialManager>("TutorialManager");
    actionHints = areaLimiter->child<ActionHintPopup>("ActionHintPopup");
    seatHint = areaLimiter->child<SeatHint>("SeatHint");
    eventLabel = areaLimiter->child<EventLabel>("EventLabel");
    disruptionSound = child<SoundPlayer>("DisruptionSound");
    corruptionSound = child<SoundPlayer>("CorruptionSound");
    hide();
}
void PlayerCanvas::onReady() {
    Style->init(this);
    PlayerNews->told.connect(this, &PlayerCanvas::showEventText);
}
void PlayerCanvas::onEnter() { // called again when the canvas moves to another view
    View::of(this).sizeChanged.connect(this, &PlayerCanvas::fitArea);
    fitArea();
}

void PlayerCanvas::init(Tarrow* player) {
    tarrow = player;
    if (!playerId.empty() && playerId != tarrow->playerId) {
        hud->freeNow();
        hud = areaLimiter->insert(0, makeScene<Hud>("content/hud/Hud"));
    }
    show();
    playerId = tarrow->playerId;
    teamId = tarrow->teamId;
    Data->follow(this, teamId + ".versus.disruption", &PlayerCanvas::announceDisruption);
    Data->follow(this, teamId + ".versus.corruption", &PlayerCanvas::announceCorruption);
    updateScaling();
    hud->init(tarrow);
    tutorialManager->init(tarrow);
    actionHints->init(tarrow);
    seatHint->init(tarrow);
    for (auto news : {".monsters.wavepresent", ".inventory.relic"})
        Data->follow(this, teamId + news, &PlayerCanvas::tellOfWave);
}

// ---- texts, one at a time ----

// Tells the aim of the run once for each Tarrow: not again when a save is loaded or the view changes hands.
void PlayerCanvas::begin() {
    constexpr double AIM_DELAY_SECONDS = 1;
    if (!tarrow || tarrow->mark("knowsAim")) return;
    tarrow->setMark("knowsAim", true);
    if (!SaveGame->currentLoadingSavegame) aimDelay = AIM_DELAY_SECONDS;
}
void PlayerCanvas::tellAim(double dt) {
    if (aimDelay <= 0 || tutorialManager->somebodyReads()) return; // an introduction would cover the text
    if ((aimDelay -= dt) <= 0 && !eventLabel->isVisible()) showEventText(aimKey());
}

void PlayerCanvas::end() { tutorialManager->freeHeld(); }

// The text key for the aim of the mode, or of the present assignment.
std::string PlayerCanvas::aimKey() const {
    const std::string& mode = Level->loadout->modeId;
    auto record = GameWorld->upgrades.find(teamId, "." + mode);
    std::string own = record ? (*record)->more.get("overwriteDescKey").text() : "";
    return own.empty() ? "upgrades." + mode + ".desc" : own;
}

void PlayerCanvas::frame(double dt) {
    auto mode = as<GameMode>(Level->mode);
    bool isEnding = GameWorld->lost || GameWorld->won || GameWorld->gameover ||
                    (mode && mode->relicTriggered) || Data->ofOr(teamId, ".inventory.relic", 0).real() > 0;
    if (isEnding) tutorialManager->freeHeld();
    if (GameWorld->paused) dt = 0;
    tellAim(dt);
    bool mayShow = !isEnding && !Options->hideActionHints;
    callHome(mayShow);
    bool isQuiet = !eventLabel->isVisible() && aimDelay <= 0;
    bool isAttacked = bool(Data->ofOr(teamId, ".monsters.wavepresent", false));
    seatHint->update(dt, mayShow && (isQuiet || isAttacked));
    // During an attack the seat hint already calls the player to the seat, so the tutorials are hidden.
    tutorialManager->setVisible(!isAttacked || !seatHint->isVisible());
    actionHints->update(dt, mayShow && isQuiet && !tutorialManager->isShowing());
}

void PlayerCanvas::addPopup(Node* popup) { areaLimiter->add(popup); }

// ---- events of the team ----

void PlayerCanvas::showEventText(const std::string& text) { eventLabel->start(text); }

void PlayerCanvas::announceDisruption() {
    showEventText("versus.message.disruption");
    disruptionSound->play();
}
void PlayerCanvas::announceCorruption() {
    showEventText("versus.message.corruption");
    for (double at : {0.0, 0.08, 0.28, 0.58, 1.08}) after(at, [this] { corruptionSound->play(); });
}

constexpr auto FIRST_WAVE = "level.event.firstwave", LAST_WAVE = "level.event.lastwave";

// Calls players home in the first wave. The text stays until they are there, or until a player of their team
// sits at the weapons.
void PlayerCanvas::callHome(bool mayCall) {
    bool isCalled = mayCall && tarrow && !tarrow->getIsInsideKolv() &&
                    Data->whole(teamId, ".monsters.cycle") == 0 && KolvStation::needsFighter(teamId);
    bool isNews = eventLabel->isVisible() && eventLabel->text() != FIRST_WAVE;
    if (isCalled && !isNews && !eventLabel->isStaying()) eventLabel->start(FIRST_WAVE, true);
    if (!isCalled) eventLabel->end();
}

// Announces the first and the last wave, once each, also to a player who joins during it. In versus a relic
// starts no last wave.
void PlayerCanvas::tellOfWave() {
    bool isHome = Data->ofOr(teamId, ".inventory.relic", 0).real() > 0 &&
                  !GameWorld->isUpgradeLimitAvailable(teamId + ".versus");
    bool hasWave = Data->flag(teamId, ".monsters.wavepresent");
    std::string_view text = isHome ? LAST_WAVE : FIRST_WAVE;
    bool isNews = isHome ? GameWorld->isUpgradeLimitAvailable(teamId + ".hostile")
                         : hasWave && Data->whole(teamId, ".monsters.cycle") == 0;
    if (isNews && std::exchange(told, text) != text) showEventText(told);
}

// ---- size ----

void PlayerCanvas::updateScaling() {
    scaling = Tarrows->local.getCount() == 1 ? 1 : 0.75;
    fitArea();
}

// Makes the interface cover the whole view. If the canvas is scaled down, it has to be larger by as much.
void PlayerCanvas::fitArea() {
    setScale(Vec2::ONE * scaling);
    areaLimiter->setSize(View::of(this).logicalSize() / scaling);
    hud->updatePosition();
}

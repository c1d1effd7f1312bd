/*
 * Holds what the kinds of Tarrow share: set-up and end, identity, aim, and the work of each step.
 * onBuilt() wires the areas that fill the lists of things in reach; init() then applies team, name
 * and input method, so playerId, teamId and deviceId must be set beforehand. physicsStep() counts
 * distance once init() has run, ages buffs and places the name tag, while updateInteractables()
 * chooses the focus that useHit() and useHold() act on. The flags killed, disabled and
 * isInsideStation decide which of these still work.
 */
#include "content/tarrow/Tarrow.h"
#include "content/shared/Carryable.h"
#include "content/shared/Usable.h"
#include "content/shared/WeakList.h"
#include "content/tarrow/Disabler.h"
#include "content/tarrow/PlayerColour.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/TarrowLight.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "engine/input/Input.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Tween.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Owned.h"
#include "game/Tarrows.h"
#include "gui/platform/gamertag/GamerTagLabel.h"
#include "systems/Utils.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/data/StoreTools.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/options/TarrowInputSettings.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(Tarrow, c) {
    c.field("techId", &Tarrow::techId)
        .field("skinId", &Tarrow::skinId)
        .field("colorId", &Tarrow::colorId)
        .field("hasMouseGameplay", &Tarrow::hasMouseGameplay)
        .field("pullsLoads", &Tarrow::pullsLoads)
        .field("throwReach", &Tarrow::throwReach)
        .field("tarrow_sprite", &Tarrow::tarrowSprite)
        .field("tarrow_light", &Tarrow::tarrowLight)
        .field("trail_particles", &Tarrow::trailParticles)
        .field("synchronizer", &Tarrow::synchronizer);
}

namespace {
constexpr double moveDirectionThreshold = 0.05; // a stick that is pushed less gives no direction
constexpr double mouseTooCloseThreshold = 15;   // pixels: a nearer pointer gives no direction
} // namespace

void Tarrow::onBuilt() {
    setDrawOrder(1); // in front of drops, also in the Kolv
    nameTagPositioner = child<Node2D>("NameTagPositioner");
    buffedSprite = child<Node2D>("BuffedSprite");
    drillHitTestRay = child<RayNode>("DrillHitTestRay");
    teleportInit = child<Sound>("TeleportInit");
    teleportDone = child<Sound>("TeleportDone");
    if ((useArea = child<Area>("UseArea"))) {
        useArea->areaEntered.connect(this, [this](Area* area) {
            if (auto usable = as<Usable>(area)) addOnce(usables, usable);
        });
        useArea->areaLeft.connect(this, [this](Area* area) { forget(usables, as<Usable>(area)); });
    }
    if ((carryArea = child<Area>("CarryArea"))) {
        carryArea->bodyEntered.connect(this, [this](Body* body) {
            if (auto carryable = as<Carryable>(body)) addOnce(carryables, carryable);
        });
        carryArea->bodyLeft.connect(this, [this](Body* body) { forget(carryables, as<Carryable>(body)); });
    }
}

void Tarrow::onEnter() {
    if (!inputSettings) inputSettings = Options->getInputSettingsForTarrow(*this, true);
    join("tarrows-changed-listener");
}

// ---- creation and end ----

void Tarrow::init() {
    if (playerId.empty()) Logger->error("playerId is not set before initialising the tarrow", "Tarrow.init");
    for (auto achievement : {"TARROW_BOTTOM", "TARROW_TIMELY", "TARROW_MARATHON"})
        Achievements->addIfOpen(this, achievement, playerId);
    setTeam(teamId);
    updatePlayerName(playerName);
    updateShowPlayerName();
    onInputMethodChanged();
    showAtOnce();
    // Without this, the first step would count the way from the old prevPosition to the starting
    // place as travelled distance.
    prevPosition = position();
    initialized = true;
}

void Tarrow::kill() {
    beforeKilled();
    if (tarrowLight) tarrowLight->kill();
    killed = true;
    // Walks over a copy, as dropCarryInternal() takes each load out of carriedCarryables. Entries
    // whose drop is gone are empty and are skipped.
    for (auto& carryable : std::vector(carriedCarryables))
        if (carryable) dropCarryInternal(carryable);
    carriedCarryables.clear();
    setName(name() + "-freed"); // frees the name for a new Tarrow of this player
    remove();
    free();
}

void Tarrow::remove() {
    disableEffects();
    hide();
    if (focussedUsable) focussedUsable->unfocusUse(this);
    if (focussedCarryable) focussedCarryable->unfocusCarry(this);
}

void Tarrow::onGameLost() {
    if (useArea) useArea->setDetects(false);
    unfocusUsable();
    unfocusCarryable();
    if (teleportation) teleportation->kill();
    setMark("isOut", true); // so that a teleporter doesn't make it appear again
    disabled = true;
    hide();
}

void Tarrow::asMovementDummy() {
    constexpr double SILENT_DECIBELS = -100;
    isMovementDummy = true;
    if (auto visuals = child<Node2D>("Visuals")) visuals->hide();
    if (drillHitTestRay) drillHitTestRay->setOff(true);
    if (carryArea) carryArea->setDetects(false);
    for (auto& node : children())
        if (auto sound = as<Sound>(node.get())) sound->baseVolume = SILENT_DECIBELS;
    // Others no longer find it on the players' layer. Its own masks stay, so what it collides with
    // doesn't change.
    setOnLayer(Const::LAYER_PLAYER, false);
    updateShowPlayerName();
}

void Tarrow::addAddition(Node* addition) {
    if (auto owned = as<Owned>(addition)) owned->teamId = teamId, owned->playerId = playerId;
    add(addition);
}

Dict Tarrow::serialize() const { return {{"goalCameraZoom", goalCameraZoom}}; }
void Tarrow::deserialize(const Dict& data) { goalCameraZoom = data.get("goalCameraZoom", goalCameraZoom); }

// ---- identity ----

void Tarrow::setTeam(const std::string& team) {
    teamId = team;
    // "team1" masks only the first blocker layer and "team2" only the second. Setting both on each
    // call undoes an earlier team.
    setMasksLayer(Const::LAYER_BLOCKER_TEAM_1, team == "team1");
    setMasksLayer(Const::LAYER_BLOCKER_TEAM_2, team == "team2");
}

void Tarrow::setSkin(const std::string& skin, const std::string& color) {
    // worn only picks the picture. colorId below keeps the unmapped color, so that a later call
    // can map it afresh for another palette.
    std::string worn = color;
    if (remapColorIdPerPalette)
        worn = colourInPalette(
            color,
            {{"playerId", playerId}, {"skinId", skin}, {"colorId", color}, {"paletteId", Style->paletteId}});
    if (tarrowSprite) {
        std::string path = "content/tarrow/" + techId + "/spriteframes-" + skin + "-" + worn;
        // Both ids may come from another peer, and become part of a path, so they are checked.
        if (!Utils::isPlainId(skin) || !Utils::isPlainId(worn) || !Texture::exists(path))
            return Logger->error("skin '" + path + "' does not exist", "Tarrow.setSkin");
        tarrowSprite->setFrames(Sheet::load(path));
    }
    skinId = skin;
    colorId = color;
}

void Tarrow::updatePlayerName(const std::string& name) {
    playerName = name;
    auto label = descendant<GamerTagLabel>("NameLabel");
    if (!label) return;
    auto member = Lobby->getMember(peerId, deviceId);
    label->setGamerTag(name, member ? member->platformId : "");
}

void Tarrow::updateShowPlayerName() {
    auto label = descendant<GamerTagLabel>("NameLabel");
    if (!label) return;
    bool isOthers = !isMovementDummy || !Network->isOfflineMode();
    label->setVisible(isOthers && Network->multiplayerMode != OFFLINE_SINGLEPLAYER &&
                      Options->showPlayerNames);
}

// ---- aim ----

void Tarrow::onInputMethodChanged() {
    inputSettings = Options->getInputSettingsForTarrow(*this, !Options->useGamepad(deviceId));
    onShowTarrowAimIndicatorChanged();
}

// Takes the first source that applies: the steering in showcase mode, the stick of a gamepad, the
// pointer, or the steering again if the mouse isn't used for aiming. Only stick and pointer
// directions are snapped.
Vec2 Tarrow::getAimDirection(std::string_view aimId) const {
    if (showcaseMode) return moveDirectionInput;
    auto snapped = [&](Vec2 aim) {
        return StoreTools::snapVectorToDirections(aim, inputSettings->snap(aimId) * DEGREE / 2);
    };
    if (Options->useGamepad(deviceId)) {
        if (aimDirectionInput.length() < moveDirectionThreshold) return {};
        return aimId.empty() ? aimDirectionInput : snapped(aimDirectionInput);
    }
    if (!inputSettings->useMouse || !aimsAtPointer) return moveDirectionInput;
    Vec2 aim = (camera ? camera->pointerInWorld() : Vec2()) - globalPosition();
    if (aim.length() < mouseTooCloseThreshold) return {};
    return aimId.empty() ? aim.normalized() : snapped(aim);
}

// ---- each step ----

void Tarrow::physicsStep(double dt) {
    if (killed) return;
    if (initialized) countDistance();
    std::erase_if(carriedCarryables, [](auto& each) { return !each; });
    pulseBuff();
    watchKolv();
    // Time in a station or while disabled doesn't use up buffs.
    if (!isInsideStation && !disabled) ageBuffs(dt);
    placeNameTag();
}

void Tarrow::countDistance() {
    // The statistics get the distance in portions of this many pixels, as each update of them is slow.
    constexpr double COUNTED_DISTANCE = 24;
    // std::exchange gives the place of the last step and stores the present one, so this adds one
    // step's way.
    travelled += position().distanceTo(std::exchange(prevPosition, position()));
    // At 10 pixels a step the sum goes 10, 20, 30: the third step reports all 30, not 24, and
    // starts again from 0, so no distance is lost.
    if (travelled < COUNTED_DISTANCE) return;
    GameWorld->incrementRunStat("travelledDistance", teamId, travelled);
    GameWorld->incrementAchievementStat("travelledDistance", playerId, travelled);
    travelled = 0;
}

void Tarrow::pulseBuff() {
    if (!buffedSprite || !buffedSprite->isVisible()) return;
    // The size swings between 0.95 and 1.05; a full swing takes 2π / 0.03, about 209 milliseconds.
    double size = 1 + 0.05 * std::sin(double(Program::current->milliseconds()) * 0.03);
    double shiver = Program::current->random.real(-0.5, 0.5);
    buffedSprite->setScale({size, size});
    buffedSprite->setPosition({shiver, shiver});
}

void Tarrow::watchKolv() {
    bool was = isInsideKolv;
    isInsideKolv = getIsInsideKolv();
    if (was != isInsideKolv) tellTeam(".event.tarrows.insidekolv", was, isInsideKolv);
}

void Tarrow::tellTeam(std::string_view event, const Value& oldValue, const Value& newValue) const {
    // The peers run the same steps, but only the server sends, so that one change makes one event.
    // For team1 the name becomes "team1.event.tarrows.insidekolv".
    if (Network->isServer()) Data->event(teamId + std::string(event), oldValue, newValue);
}

// Places the name tag. Names that would touch are stacked.
void Tarrow::placeNameTag() {
    constexpr double LINE_HEIGHT = 8, GAP = 4, ROUNDING = 0.01;
    if (!nameTagPositioner) return;
    // The name of a seated Tarrow goes where the station shows it, if the station gives such a
    // place.
    auto seat = station ? station->getVisualGlobalPosition() : std::nullopt;
    Vec2 start = seat.value_or(globalPosition()), place = start;
    auto widthOf = [](const Tarrow& tarrow) {
        auto name = tarrow.nameTagPositioner->child<GamerTagLabel>("NameLabel");
        return name ? name->leastSize().x * name->scale().x : 0;
    };
    auto touches = [&](Tarrow* other) {
        if (!other->nameTagPositioner) return false;
        Vec2 way = place - other->nameTagPositioner->globalPosition();
        // The heights are compared with 7.99 instead of 8. Two names stacked exactly 8 apart could
        // otherwise touch again through a rounding error, and the loop below would set the same
        // place for ever. Widths count from the centres: names 40 and 60 wide need 54 between
        // them.
        return std::abs(way.y) < LINE_HEIGHT - ROUNDING &&
               std::abs(way.x) < (widthOf(*this) + widthOf(*other)) / 2 + GAP;
    };
    auto& all = Tarrows->getAll();
    auto self = std::ranges::find(all, this); // names of Tarrows before this one stay in place
    // Starts over from the first Tarrow after each move, as the higher place may touch a name that
    // was clear before. With names at y 100 and 92 and this one at 100, it goes to 92, then to 84.
    // Each move goes upward, so the search ends once no earlier name touches.
    for (auto other = all.begin(); (other = std::find_if(all.begin(), self, touches)) != self;)
        place.y = (*other)->nameTagPositioner->globalPosition().y - LINE_HEIGHT;
    // Without a seat the tag is placed relative to its Tarrow, so it only gets the lift, such as
    // (0, -16).
    seat ? nameTagPositioner->setGlobalPosition(place) : nameTagPositioner->setPosition(place - start);
}

// Moves the Tarrow, which slides along rock that it touches. It clings to the rock a little: the slide is
// shorter than the rest of its way.
void Tarrow::moveAndSlideCustom(double dt) {
    Vec2 speed = velocity();
    Stop stop = moveAndStop(speed * dt);
    if (!stop) return;
    // speed - stop.travelled / dt is the speed left over for this step. At 60 pixels a second and
    // a dt of 1/60, 0.4 pixels travelled count as 24, which leaves 36. stop.rest then shortens it
    // slightly. dt must not be 0.
    Vec2 sliding = speed - stop.rest - stop.travelled / dt;
    moveAndStop(sliding.project(stop.normal.orthogonal()) * dt);
    // Drops the part of the speed that points into the rock, so that the next step doesn't press
    // against it again.
    setVelocity(speed.slide(stop.normal));
}

bool Tarrow::isPlayedHere() const { return authority() == Network->peerId(); }

// ---- things in reach ----

void Tarrow::updateInteractables() {
    if (!isPlayedHere()) return;
    // Usables come first, because canTake() looks up a drop's usable in their list.
    updateUsables();
    updateCarryables();
}

void Tarrow::updateUsables() {
    // Must come first: the search below calls each entry without a test for empty ones.
    std::erase_if(usables, [](auto& each) { return !each; });
    // The thing in focus keeps the focus as long as it can. Another one gets it only in the next step.
    if (focussedUsable) {
        bool inReach = holds(usables, focussedUsable.get());
        if (!inReach || !focussedUsable->canFocusUse(this)) unfocusUsable();
        return;
    }
    auto first = std::ranges::find_if(usables, [this](auto& each) { return each->canFocusUse(this); });
    if (first == usables.end()) return;
    focussedUsable = *first;
    focussedUsable->focusUse(this);
}

bool Tarrow::sortByDistance(const Node2D* a, const Node2D* b) const {
    Vec2 here = globalPosition();
    // Squared distances have the same order and need no roots.
    return a->globalPosition().distanceSquaredTo(here) < b->globalPosition().distanceSquaredTo(here);
}

void Tarrow::unfocusUsable() {
    // Empties the field before the call, so that code run by unfocusUse() already finds no focus.
    // Without a focus nothing happens.
    if (auto usable = std::exchange(focussedUsable, {})) usable->unfocusUse(this);
}

// The usable has the last word: a focus alone doesn't make this true, and a Tarrow that is
// disabled or in a station doesn't even ask it.
bool Tarrow::useHit() { return canAct() && focussedUsable && focussedUsable->useHit(this); }
bool Tarrow::useHold() { return canAct() && focussedUsable && focussedUsable->useHold(this); }
void Tarrow::useTryCancelDisable() {
    auto holder = as<Disabler>(disableSource);
    // The reverse of useHit(): works only while disabled, and only if the source still exists and
    // is a Disabler.
    if (!disabled || !holder) return;
    holder->tarrowWantsToAbort(this);
    if (focussedUsable) focussedUsable->updateFocus();
}

// ---- its camera ----

void Tarrow::registerCamera(CameraBase* follower) { camera = follower; }
Vec2 Tarrow::getSoundListenerGlobalPosition() const {
    return isInsideStation && camera ? camera->globalPosition() : globalPosition();
}

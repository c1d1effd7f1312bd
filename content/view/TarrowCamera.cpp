#include "content/view/TarrowCamera.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/data/Data.h"

REGISTER(TarrowCamera, c) { // a tween changes these fields during a teleport
    c.field("camMoveSpeed", &TarrowCamera::camMoveSpeed).field("zoomSpeed", &TarrowCamera::zoomSpeed);
}

void TarrowCamera::watch(CameraTarget* followed) {
    Super::watch(followed);
    zoomStagePx = followed->goalCameraZoom;
    lastPlace = targetNode()->position();
    drift = {};
    zoomGlide = restGlide = {};
    updateCameraRestPosition();
    setPosition(followed->getIsInsideKolv() ? cameraRestPositionInKolv : targetNode()->position());
    shakeNoise = Noise{.seed = Program::current->random.whole()};
    setZoom(Vec2::ONE * zoomStagePx);
    Program::current->room<Window>().sizeChanged.connect(this, &TarrowCamera::screenSizeChanged);
    screenSizeChanged();
}

void TarrowCamera::updateCameraRestPosition() {
    cameraRestPositionInKolv = {Utils::getKolvPosition(target->teamId).x, getCameraRestPosition(zoomStagePx)};
}

void TarrowCamera::screenSizeChanged() {
    cameraRestPositionInKolv.y = float(getCameraRestPosition(zoomStagePx));
    if (target && target->getIsInsideKolv())
        setPosition({position().x, getCurrentParallaxRestPosition(zoomStagePx)});
}

void TarrowCamera::frame(double dt) {
    if (!target) return;
    bool isOver = GameWorld->lost || (GameWorld->won && Level->teams.size() > 1); // the ruins stay in view
    bool wave = isWavePresent();
    if (!isOver) chooseZoom(wave);
    glide(dt);
    timeSinceWave = wave ? 0 : timeSinceWave + dt;
    processShake(dt);
    if (isOver || isFlown) return;
    lookAhead(dt);
    follow(dt);
}

bool TarrowCamera::isWavePresent() const {
    return bool(Data->ofOr(target->teamId, ".monsters.wavepresent", false));
}

namespace {
constexpr double CALM_DISTANCE = 30; // farther up or down from its goal the camera moves faster and faster
}

// ---- zoom ----

void TarrowCamera::chooseZoom(bool wave) {
    bool split = Tarrows->isSplitScreen;
    if (target->getIsInsideKolv()) {
        if (!wave) return zoomTo(getKolvPeaceZoom());
        if (!split) return zoomTo(2);
        camMoveSpeed = 2;
        return zoomTo(calcZoomToFitPoints());
    }
    camMoveSpeed = split ? 2 : 1;
    zoomTo(Data->ofOr(target->playerId, ".tarrow.zoominmine", 4).real() - split);
}

double TarrowCamera::getKolvPeaceZoom() const {
    constexpr double KOLV_HEIGHT = 308; // pixels from above its roof to below its cellar
    if (!Tarrows->isSplitScreen) return target->goalCameraZoom;
    return Tarrows->local.getCount() == 2 ? 4 : clamp(visibleSize().y / KOLV_HEIGHT, 2.5, 4);
}

void TarrowCamera::zoomTo(double stage) {
    if (stage == zoomStagePx) return;
    // Pixels by which the camera rests lower, to show the whole Kolv or its second station.
    constexpr double WHOLE_KOLV_SHIFT = 330, SECOND_STATION_SHIFT = 110;
    double lower = 0;
    if (target && target->getIsInsideKolv() && stage == 1)
        lower = WHOLE_KOLV_SHIFT;
    else if (Tarrows->local.getCount() > 2 && stage < 4)
        lower = SECOND_STATION_SHIFT;
    zoomStagePx = stage;
    restGlide = {cameraRestPositionInKolv.y, getCameraRestPosition(stage) + lower, 1};
    zoomGlide = {zoom().x, stage, zoomSpeed};
}

double TarrowCamera::Glide::advance(double dt, Easing easing) {
    passed = std::min(passed + dt, seconds);
    return passed < seconds ? lerp(from, to, eased(passed / seconds, easing, Way::Out)) : to;
}

void TarrowCamera::glide(double dt) {
    if (restGlide.runs()) cameraRestPositionInKolv.y = float(restGlide.advance(dt, Easing::Quint));
    if (zoomGlide.runs()) setZoom(Vec2::ONE * zoomGlide.advance(dt, Easing::Quad));
}

// ---- position ----

// The way to the camera's goal. In the mine that is the position at which the Tarrow is drawn, between two
// physics steps: otherwise the Tarrow would shake in its view.
Vec2 TarrowCamera::getCamDelta() const {
    if (!target->getIsInsideKolv())
        return targetNode()->shownGlobalTransform(Program::current->shareOfStep()).position + targetOffset +
               lead() - position();
    return (isWavePresent() ? calcCameraBattleRestPositionInKolv() : cameraRestPositionInKolv) - position();
}

void TarrowCamera::lookAhead(double dt) {
    // TELEPORT_SPEED: faster motion can only be a teleport
    constexpr double SMOOTHING_SECONDS = 0.3, TELEPORT_SPEED = 1000;
    Vec2 place = targetNode()->shownGlobalTransform(Program::current->shareOfStep()).position;
    Vec2 speed = (place - std::exchange(lastPlace, place)) / std::max(dt, 1e-6);
    if (target->getIsInsideKolv() || speed.length() > TELEPORT_SPEED) speed = {};
    drift = drift.lerp(speed, 1 - std::exp(-dt / SMOOTHING_SECONDS));
}

// How far the camera looks ahead of a moving Tarrow: a little more than it lags behind, so that the view
// shows as much in front of the Tarrow as behind it.
Vec2 TarrowCamera::lead() const {
    constexpr double LEAD_FACTOR = 1.15;
    Vec2 behind = drift / camMoveSpeed;
    if (double down = std::abs(behind.y); down > CALM_DISTANCE)
        behind.y = float(sign(behind.y) * std::sqrt(CALM_DISTANCE * down));
    return behind * LEAD_FACTOR;
}

void TarrowCamera::follow(double dt) {
    constexpr double STILL_DISTANCE = 5; // within this distance the camera rests
    const Vec2 whole = getCamDelta();
    Vec2 way = whole;
    double down = way.y + sign(way.y);
    down += std::max(0.0, std::abs(down) - CALM_DISTANCE) / CALM_DISTANCE * down;
    double most = 2 * target->currentSpeed();
    way.y = float(clamp(down, -most, most));
    if (way.length() <= STILL_DISTANCE) return;
    // Long frames must not move the camera past its goal.
    setPosition(position() + (way * camMoveSpeed * dt).min(whole.abs()).max(-whole.abs()));
}

// ---- the battle ----

Vec2 TarrowCamera::visibleSize() const { return view().logicalSize(); }

double TarrowCamera::battleBottom() const {
    return Tarrows->local.getCount() == 2 ? BATTLE_BOTTOM_LOCAL_FOCUS_POINT_TWO_LOCAL_PLAYERS.y
                                          : BATTLE_BOTTOM_LOCAL_FOCUS_POINT_THREE_AND_MORE_LOCAL_PLAYERS.y;
}

// Where the camera rests in a battle. The upper edge of its view is at the top of the battle, or lower if the
// bottom of the battle would be cut off. If the view is high enough for both, it shows more sky, but hardly
// anything below the Kolv's cellar.
Vec2 TarrowCamera::calcCameraBattleRestPositionInKolv() const {
    constexpr double CELLAR_Y = 150, HIGHEST_SHOT_Y = -660; // no monster or shot gets higher
    double height = visibleSize().y / zoom().y;
    double top = clamp(CELLAR_Y - height, HIGHEST_SHOT_Y, double(BATTLE_TOP_RIGHT_LOCAL_FOCUS_POINT.y));
    return {cameraRestPositionInKolv.x, std::max(top + height / 2, battleBottom() - height / 2)};
}

double TarrowCamera::calcZoomToFitPoints() const {
    constexpr double LEAST_REACH = 0.001;
    Vec2 kolv = Utils::getKolvPosition(target->teamId);
    Vec2 corner = kolv + BATTLE_TOP_RIGHT_LOCAL_FOCUS_POINT;
    Vec2 half = visibleSize() / 2, shown = half / zoom();
    Vec2 reach = (corner - calcCameraBattleRestPositionInKolv()).abs().max({LEAST_REACH, LEAST_REACH});
    double fitting = std::min(half.x / reach.x, half.y / reach.y);

    // How far the battle reaches beyond the right and the lower edge of the view; negative if it ends before
    // that edge.
    double right = corner.x - (kolv.x + shown.x);
    double below = kolv.y + battleBottom() - (globalPosition().y + shown.y);
    if (right >= 0 || below >= 0) return fitting;
    return fitting * std::min(2.0, 1 + std::abs(std::max(right, below)) / 100);
}

double TarrowCamera::getCurrentParallaxRestPosition(double zoomLevel) const {
    constexpr double BLEND_SECONDS = 2;
    return lerp(calcCameraBattleRestPositionInKolv().y, getCameraRestPosition(zoomLevel),
                std::min(timeSinceWave, BLEND_SECONDS) / BLEND_SECONDS);
}

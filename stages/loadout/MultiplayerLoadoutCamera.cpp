#include "stages/loadout/MultiplayerLoadoutCamera.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/View.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include <algorithm>
#include <cmath>

REGISTER(MultiplayerLoadoutCamera, c) { c.field("scroll_speed", &MultiplayerLoadoutCamera::scrollSpeed); }

namespace {
constexpr double STRIP_HALF_WIDTH = 10;                 // of the strips that `follow` checks along each edge
constexpr double SINKING_SPEED = 100;                   // the camera moves down while it sees only rock above
const Rect KOLV_SURROUNDINGS({-300, -420}, {600, 500}); // visible once the shaft to the Kolv is open

double battleZoom() {
    size_t local = Tarrows->local.getCount();
    return local < 2 ? 2 : local == 2 ? 2.5 : 1.5;
}
} // namespace

void MultiplayerLoadoutCamera::watch(CameraTarget* followed) {
    bool isNew = !target && playerId != followed->playerId;
    Super::watch(followed);
    if (!isNew) return; // another Tarrow of the same player
    setPosition(targetNode()->position());
    layout = {};
}

// The zoom that players choose is meant for the whole screen. In a smaller view it would show only half a row
// of panels.
double MultiplayerLoadoutCamera::hallZoom() const {
    constexpr double ON_SPLIT_SCREEN = 0.75;
    return GameWorld->goalCameraZoomLoadout * (Tarrows->isSplitScreen ? ON_SPLIT_SCREEN : 1);
}
const Rect* MultiplayerLoadoutCamera::sharedPart() {
    constexpr double HALF_WALL = 12;
    static const Rect PARTS[] = {{{-540, 168}, {288, 216}}, // the settings of the mode
                                 {{-228, 168}, {456, 216}}, // modes and Tarrows
                                 {{252, 168}, {336, 216}},  // Kolvs, gadgets and pets
                                 {{616, 168}, {336, 216}},  // those of the second team
                                 {{228, 408}, {384, 168}}}; // rewards
    auto part = std::ranges::find_if(PARTS, [](const Rect& each) {
        return std::ranges::all_of(Tarrows->local.getAll(), [area = each.grown(HALF_WALL)](Tarrow* tarrow) {
            return area.contains(tarrow->position());
        });
    });
    return part == std::end(PARTS) ? nullptr : part;
}
Vec2 MultiplayerLoadoutCamera::goal() const {
    const Rect* part = Tarrows->isLocalMultiplayer() && !Tarrows->isSplitScreen ? sharedPart() : nullptr;
    return part ? part->centre()
                : targetNode()->shownGlobalTransform(Program::current->shareOfStep()).position;
}

// In short steps, as `follow` looks no further than the next one: with long frames the view would end up
// beyond the edge.
void MultiplayerLoadoutCamera::go(double seconds) {
    constexpr double STEP_SECONDS = 1 / 60.0, LONGEST_SECONDS = 3;
    for (double left = std::min(seconds, LONGEST_SECONDS); left > 0; left -= STEP_SECONDS)
        setPosition(position() + follow(std::min(left, STEP_SECONDS)));
}
void MultiplayerLoadoutCamera::goThere() {
    if (zooming) zooming->kill();
    zoomStagePx = hallZoom();
    setZoom(Vec2::ONE * zoomStagePx);
    go(INFINITY);
}

void MultiplayerLoadoutCamera::zoomTo(double zoomStage) {
    if (std::exchange(zoomStagePx, zoomStage) == zoomStage) return;
    if (zooming) zooming->kill();
    zooming = &tween().to(this, "zoom", Vec2::ONE * zoomStage, zoomSpeed).ease(Easing::Quad, Way::Out);
}

void MultiplayerLoadoutCamera::frame(double dt) {
    processShake(dt);
    auto tarrow = as<Tarrow>(target);
    if (!tarrow) return;
    if (tarrow->isInsideStation) {
        constexpr Vec2 MIDDLE_OF_BATTLE{0, -180};
        Vec2 way = Utils::getKolvPosition(tarrow->teamId) + MIDDLE_OF_BATTLE - position();
        setPosition(position() + way * (1 - std::exp(-camMoveSpeed * dt)));
        return zoomTo(battleZoom());
    }
    // Players have parted or met.
    if (std::pair now(Tarrows->isSplitScreen, view().logicalSize()); std::exchange(layout, now) != now)
        return goThere();
    go(dt);
    zoomTo(hallZoom());
}

// Checks a strip along each edge of the view. The camera doesn't move toward an edge without open cells.
Vec2 MultiplayerLoadoutCamera::follow(double dt) const {
    Vec2 step = (goal() - position()) * (1 - std::exp(-scrollSpeed * dt));
    Vec2 half = view().logicalSize() / zoom() / 2;
    float side = half.x - float(STRIP_HALF_WIDTH), end = half.y - float(STRIP_HALF_WIDTH);
    Vec2 upright(STRIP_HALF_WIDTH, 0.8 * half.y), flat(0.6 * half.x, STRIP_HALF_WIDTH);
    if (step.x < 0 && !seesOpen({-side, 0}, upright)) step.x = 0;
    if (step.x > 0 && !seesOpen({side, 0}, upright)) step.x = 0;
    if (!seesOpen({0, -end}, {flat.x, STRIP_HALF_WIDTH / 2}))
        step.y = std::max(step.y, seesOpen({0, -end}, flat) ? 0.0f : float(SINKING_SPEED * dt));
    if (step.y > 0 && position().y >= 0 && !seesOpen({0, end}, flat)) step.y = 0;
    return step;
}

bool MultiplayerLoadoutCamera::seesOpen(Vec2 middle, Vec2 halfSize) const {
    Map* map = Level->map;
    if (!map) return true;
    auto& seen = map->getVisibleTileCoords();
    auto isOpen = [&](Vec2i cell) {
        auto known = seen.find(cell);
        return known != seen.end() && known->second == TILE_EMPTY;
    };
    Rect strip(position() + middle - halfSize, halfSize * 2);
    if (isOpen({0, -1}) && strip.intersects(KOLV_SURROUNDINGS)) return true;
    Vec2i first = map->getTileCoord(strip.position), last = map->getTileCoord(strip.end());
    for (int y = first.y; y <= last.y; ++y)
        for (int x = first.x; x <= last.x; ++x)
            if (isOpen({x, y})) return true;
    return false;
}

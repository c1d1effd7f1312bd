/*
 * Moves the camera over the mine in one of three ways, chosen anew in each frame: showing the
 * whole mine, touring by itself, or following the player's hand. Keys and stick only record what
 * is held, and frame turns that into movement; wheel and dragging shift the camera at once through
 * moveBy. setAutoMove is the switch between the ways, and steering of any kind calls it with
 * false. The choice is stored in GameWorld, so the next start of a processor takes it up again.
 */
#include "content/view/CameraMineViewInputProcessor.h"
#include "content/kolv/Kolv.h"
#include "content/map/Landmark.h"
#include "content/view/MineViewPopup.h"
#include "content/view/TarrowCamera.h"
#include "engine/render/View.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"

REGISTER(CameraMineViewInputProcessor, c) {}

void CameraMineViewInputProcessor::onBuilt() { setPriority(2); } // runs after the camera's own frame

void CameraMineViewInputProcessor::handleStart() {
    cam = InputSystem->getCamera();
    if (auto followed = as<TarrowCamera>(cam.get())) followed->isFlown = true;
    // Needs `cam`, since the choice of a first goal gives up without a camera. The value itself
    // doesn't change here; the call clears showsAll and updates the popup.
    setAutoMove(GameWorld->autoMoveCameraInMineView);
}
void CameraMineViewInputProcessor::handleStop() {
    if (popup) popup->moveOut();
}

void CameraMineViewInputProcessor::setAutoMove(bool on) {
    showsAll = false;
    // The speed starts afresh only if the mode really changes. Stick events call this again and
    // again while a player steers, and would otherwise keep the camera at its slowest.
    if (std::exchange(GameWorld->autoMoveCameraInMineView, on) != on) manualSpeed = SLOWEST_SPEED;
    if (popup) popup->updateForAutoMove();
    if (on) updateNextPoI();
}

// ---- input: no other processor gets the keys and buttons ----

bool CameraMineViewInputProcessor::buttonEvent(const InputEvent& event) {
    if (popup) popup->updateDevice(event);
    constexpr double WHEEL_STEP_PIXELS = 120;
    if (event.kind == InputEvent::Kind::MouseButton) {
        if (event.button == MOUSE_LEFT) isDragged = event.pressed;
        // The step is in pixels of the view: at zoom 2 the 120 pixels move the camera by 60 in the
        // mine.
        if (event.pressed && event.button == WHEEL_UP) moveBy({0, -WHEEL_STEP_PIXELS});
        if (event.pressed && event.button == WHEEL_DOWN) moveBy({0, WHEEL_STEP_PIXELS});
    }
    const std::pair<const char*, bool*> directions[] = {{"ui_left", &leftKeyDown},
                                                        {"ui_right", &rightKeyDown},
                                                        {"ui_up", &upKeyDown},
                                                        {"ui_down", &downKeyDown}};
    // A pressed direction ends the handling here, so the actions below are reached by other events
    // only.
    for (auto& [action, held] : directions)
        if (pressed(event, action)) {
            setAutoMove(false);
            return *held = true;
        }
    if (justPressed(event, "cheats")) {
        if (Level->stage) Level->stage->toggleCheats();
    } else if (justPressed(event, "kolv_ability1")) {
        if (popup) popup->hideRevealResourcesContainer();
        revealResources();
        setAutoMove(false);
        // Must follow setAutoMove, which clears this flag.
        showsAll = true;
    } else if (pressed(event, "ui_cancel") || pressed(event, "escape"))
        desintegrate();
    else if (justPressed(event, "ui_select"))
        setAutoMove(!GameWorld->autoMoveCameraInMineView);
    for (auto& [action, held] : directions)
        if (released(event, action)) *held = false;
    return true;
}

// Without the division the movement would jump at the edge of the dead zone or never reach full
// tilt. With a zone of 0.2, a value of 0.6 gives 0.4 / 0.8 = 0.5, and 1 gives 1. Values inside the
// zone set the part to 0 but leave the tour running, so a stick that rests slightly off centre
// doesn't stop it.
bool CameraMineViewInputProcessor::stickMove(const InputEvent& event) {
    if (event.axis != AXIS_LEFT_X && event.axis != AXIS_LEFT_Y) return false;
    double zone = Options->gamepadStickDeadZone;
    float& part = event.axis == AXIS_LEFT_X ? leftStickMove.x : leftStickMove.y;
    part = 0;
    if (std::abs(event.value) <= zone) return true;
    if (popup) popup->updateDevice(event);
    setAutoMove(false);
    part = float((event.value - sign(event.value) * zone) / (1 - zone));
    return true;
}

bool CameraMineViewInputProcessor::mouseMove(const InputEvent& event) {
    // The motion is negated so that the mine follows the pointer.
    if (isDragged) moveBy(-event.motion);
    return true;
}
void CameraMineViewInputProcessor::moveBy(Vec2 pixels) {
    setAutoMove(false);
    if (cam && map()) cam->setPosition(keepInBounds(cam->position() + pixels / cam->zoom()));
}

void CameraMineViewInputProcessor::frame(double dt) {
    if (!cam || !map()) return;
    if (showsAll) return showAll(dt);
    GameWorld->autoMoveCameraInMineView ? tour(dt) : steer(dt);
}

// Zooms out until the whole mine fits into the view above the keys, with everything that stands on it.
void CameraMineViewInputProcessor::showAll(double dt) {
    constexpr double SKY_HEIGHT = 140, MARGIN = 40, ZOOM_RATE = 2.5, LARGEST_ZOOM = 2, FAR_AWAY = 1e6;
    Vec2 mine = Vec2(map()->getTilemapSize()) * GameWorldService::TILE_SIZE;
    Vec2 screen = View::of(cam).logicalSize();
    // The popup may be in a view of another size, so its height is converted by proportion: 90 of
    // 1080 becomes 60 of 720.
    double covered = popup ? popup->heightAtEdge() / View::of(popup).logicalSize().y * screen.y : 0;
    screen.y -= float(covered);
    Vec2 whole = mine + Vec2(2 * MARGIN, SKY_HEIGHT + MARGIN);
    // The tighter direction decides: a screen of 1000 by 500 and a whole of 2000 by 2000 give 0.5
    // and 0.25, so the zoom is 0.25.
    double zoom = std::min(double(std::min(screen.x / whole.x, screen.y / whole.y)), LARGEST_ZOOM),
           share = atRate(ZOOM_RATE, dt);
    // Sideways the goal is halfway between the outermost Kolvs, or at the Kolv if there is one.
    // Downwards it is the middle between sky and lower margin, moved down by half the covered
    // height so that the mine stands above the keys. A mine 2000 high gives 950; with 100 pixels
    // covered at zoom 0.5 it becomes 1050.
    Vec2 middle((getPositionOfCloserKolv({-FAR_AWAY, 0}).x + getPositionOfCloserKolv({FAR_AWAY, 0}).x) / 2,
                (mine.y + MARGIN - SKY_HEIGHT + covered / zoom) / 2);
    cam->setPosition(cam->position().lerp(middle, share));
    cam->setZoom(Vec2::ONE * lerp(cam->zoom().x, zoom, share));
}

// ---- steering by hand: slow at first, then faster ----

void CameraMineViewInputProcessor::steer(double dt) {
    // Opposite keys cancel each other. The stick counts only if the keys give no direction.
    Vec2 wanted(rightKeyDown - leftKeyDown, downKeyDown - upKeyDown);
    if (wanted == Vec2()) wanted = leftStickMove;
    manualSpeed = wanted == Vec2() ? lerp(manualSpeed, SLOWEST_SPEED, perFrame(0.5, dt))
                                   : lerp(manualSpeed, FASTEST_SPEED, perFrame(0.03, dt));
    // Limiting the length keeps two keys at once from moving the camera faster than one, while a
    // half-tilted stick stays slow. camDirection is shared with the tour, so a change of mode
    // doesn't jerk.
    camDirection = camDirection.lerp(wanted.limitLength(), perFrame(0.2, dt));
    cam->setPosition(keepInBounds(cam->position() + camDirection * manualSpeed * dt));
    cam->setZoom({2, 2});
}

// Keeps the camera at the mine. Near the surface it can't leave the Kolv's shaft; the deeper it is, the
// farther it can move sideways.
Vec2 CameraMineViewInputProcessor::keepInBounds(Vec2 position) const {
    constexpr double MARGIN = 300, HIGHEST_Y = -200, BOTTOM_MARGIN = 200;
    Vec2 size = Vec2(map()->getTilemapSize()) * GameWorldService::TILE_SIZE;
    // In a mine 2000 wide the reach is 0 down to y = 300, 200 at y = 500, and 700 from y = 1000
    // on. The inner maximum keeps the upper limit from falling below 0 in a narrow mine.
    double reach = clamp(position.y - MARGIN, 0, std::max(0.0, size.x / 2 - MARGIN));
    double middle = getPositionOfCloserKolv(position).x;
    return {clamp(position.x, middle - reach, middle + reach),
            clamp(position.y, HIGHEST_Y, size.y - BOTTOM_MARGIN)};
}

// ---- the automatic tour ----

void CameraMineViewInputProcessor::tour(double dt) {
    Vec2 way = nextGoal();
    camDirection = camDirection.lerp(way.normalized(), perFrame(0.02, dt));
    // Slows down close to the goal: at a distance of 25 the factor is 0.5, and it never falls
    // below 0.4.
    double travelled = dt * autoSpeed * clamp(way.length() / 50, 0.4, 1);
    cam->setPosition(cam->position() + camDirection * travelled);
    Vec2 at = cam->position();
    // Between two Kolvs the tour sinks while it is near the surface, so that it crosses through
    // the mine below.
    if (isPositionBetweenKolvs(at) && at.y < MIN_BETWEEN_KOLV_SURFACE_DISTANCE)
        cam->setPosition(at + Vec2(0, travelled * camDirection.length()));
    // The zoom is 4 down to y = 275, then shrinks with depth, 2.5 at y = 350, and stays at 2 from
    // y = 400.
    cam->setZoom(Vec2::ONE / clamp(std::max(0.0, cam->position().y - 150.0) / 500, 0.25, 0.5));
}

// Returns the way to the present goal even if that was just reached; a newly chosen goal counts
// from the next frame. Landmarks go before the empty travel point, which serves while none is
// revealed.
Vec2 CameraMineViewInputProcessor::nextGoal() {
    constexpr double ARRIVAL_DISTANCE = 80;
    Vec2 from = cam->globalPosition();
    if (!nextPoI) updateNextPoI();
    if (nextPoI) {
        Vec2 way = nextPoI->globalPosition() - from;
        if (way.length() < ARRIVAL_DISTANCE) updateNextPoI();
        return way;
    }
    if (!emptyTravelPoint) updateEmptyTravelPoint();
    Vec2 way = *emptyTravelPoint - from;
    if (way.length() <= 1) updateEmptyTravelPoint();
    return way;
}

// Chooses a distant goal, so that much of the mine is visible on the way.
void CameraMineViewInputProcessor::updateNextPoI() {
    std::vector<Landmark*> found;
    for (auto group : {"chamber", "cave"})
        for (Node* node : tree().group(group))
            if (auto landmark = as<Landmark>(node); landmark && landmark->isRevealed())
                found.push_back(landmark);
    if (found.empty() || !cam) return;
    Vec2 from = cam->globalPosition();
    std::ranges::sort(found, std::greater(),
                      [=](auto each) { return each->globalPosition().distanceSquaredTo(from); });
    // The bool is the index: usually the farthest landmark, in 40 of 100 cases the second
    // farthest, so that the route varies.
    bool second = found.size() > 1 && Program::current->random.chance(0.4);
    nextPoI = found[second];
}

void CameraMineViewInputProcessor::updateEmptyTravelPoint() {
    constexpr int TILE = GameWorldService::TILE_SIZE;
    std::vector<Vec2i> cells;
    for (auto& [cell, kind] : map()->getVisibleTileCoords()) {
        Vec2 at = map()->getTilePos(cell);
        // Leaves out cells near the surface between the Kolvs, where the tour would push the
        // camera down and away from its goal.
        if (!isPositionBetweenKolvs(at) || at.y >= MIN_BETWEEN_KOLV_SURFACE_DISTANCE) cells.push_back(cell);
    }
    // The closer Kolv's cell is the fallback if no visible cell lies deeper. Rounding down, not
    // towards zero, gives the right cell for negative positions too.
    Vec2i chosen((getPositionOfCloserKolv(cam->position()) / TILE).floor());
    if (Program::current->random.chance(0.3) && !cells.empty())
        chosen = Program::current->random.pick(cells);
    else if (auto deepest = std::ranges::max_element(cells, {}, &Vec2i::y);
             deepest != cells.end() && deepest->y > chosen.y)
        chosen = *deepest;
    // Aims at the centre of the cell: with tiles of 24, cell (2, 3) gives (60, 84).
    emptyTravelPoint = Vec2(chosen * TILE) + Vec2::ONE * (TILE / 2);
}

// ---- position ----

Map* CameraMineViewInputProcessor::map() const { return Level->map; }

// Compares sideways distance only, so depth doesn't matter. Teams without a Kolv are skipped, and
// with none at all the result is the origin.
Vec2 CameraMineViewInputProcessor::getPositionOfCloserKolv(Vec2 position) const {
    std::optional<Vec2> closest;
    for (auto& team : Level->teams)
        if (Kolv* kolv = Level->getKolv(team)) {
            Vec2 at = kolv->globalPosition();
            if (!closest || std::abs(at.x - position.x) < std::abs(closest->x - position.x)) closest = at;
        }
    return closest.value_or(Vec2());
}

// False unless both teams have a Kolv. It relies on team1 standing to the left: with Kolvs at 1000
// and 2000, positions between 1100 and 1900 count.
bool CameraMineViewInputProcessor::isPositionBetweenKolvs(Vec2 position) {
    constexpr double LEAST_DISTANCE_TO_KOLV = 100;
    Kolv *left = Level->getKolv("team1"), *right = Level->getKolv("team2");
    return left && right && position.x > left->globalPosition().x + LEAST_DISTANCE_TO_KOLV &&
           position.x < right->globalPosition().x - LEAST_DISTANCE_TO_KOLV;
}

/*
 * Runs one team's land. On entering the tree it collects the walking paths from the scene, settles
 * the opening joke and gives its team to the weather and the weather places. Questions about paths
 * go through one table, keyed by kind of motion and then by side, where each route holds its
 * occupants: assigning and freeing change them, and the choice of the emptiest or fullest path
 * reads them. Before the node has entered, that table is empty, so lookups give -1, null or an
 * empty list. Bringing the start nearer edits the curves of the same paths and leaves their
 * indexes alone.
 */
#include "content/worlds/Worldd.h"
#include "content/weather/WeatherSystem.h"
#include "content/worlds/FlyerPaths.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/core/ClassInfo.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/stage/StageManager.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/logger/Logger.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(Worldd, c) { c.field("teamId", &Worldd::teamId); }

namespace {
constexpr std::string_view WEATHER_SLOTS[] = {
    "weather-fognear",         "weather-fogfar", "weather-lightning",
    "weather-lightningstrike", "weather-meteor", "weather-rain",
    "weather-snowfar",         "weather-spores", "weather-windstorm",
    "weather-windstormfar",    "weather"};
constexpr Vec2 USUAL_KOLV_PLACE{0, -14};
} // namespace

Worldd* Worldd::of(std::string_view teamId) {
    auto found = Level->worldsByTeamId.find(teamId);
    return found == Level->worldsByTeamId.end() ? nullptr : as<Worldd>(found->second);
}

void Worldd::onEnter() {
    // This has to come before the weather and its slots are set up below, as both take over the
    // team's name.
    if (StageManager->isInLoadout() || StageManager->isInDeviceSelection()) teamId = "team1";
    child<ParallaxBG>("ParallaxBackground")->useOnlyAsContructionPrototype();
    // Runs only while no path is known. If the land enters again, a second search would list each
    // path twice, shift the indexes and add another border.
    if (paths.empty()) {
        findPaths("walk_medium", "WalkMediumPaths");
        findPaths("walk_large", "WalkLargePaths");
        add(makeScene("content/worlds/BlackBorder"));
    }
    Style->init(this);
    chooseGag();
    if (auto system = weather()) system->teamId = teamId;
    claimWeatherSlots(this);
    updateBackgroundVisibility();
    Data->listen(this, "options.changed");
}

void Worldd::findPaths(const std::string& moveType, Text container) {
    Node* all = descendant(container);
    if (!all) return;
    for (auto& node : all->children())
        if (auto path = as<Path>(node.get())) {
            // A route's index is its place among the children with the same prefix, in scene
            // order. Paths with any other name are ignored.
            if (path->name().starts_with("LeftPath")) paths[moveType]["left"].push_back({path, {}});
            if (path->name().starts_with("RightPath")) paths[moveType]["right"].push_back({path, {}});
        }
}

void Worldd::chooseGag() {
    auto gag = descendant<AnimatedSprite>("Couchgag");
    if (!gag) return;
    if (!showsGags || !GameWorld->isUpgradeLimitAvailable("team1.hostile")) return gag->free();
    gag->play(Program::current->random.pick(gag->animationNames()));
}
void Worldd::kolvImpact() {
    if (auto gag = descendant<Node2D>("Couchgag")) gag->hide(), gag->free();
}

// Puts the places for weather effects into groups of this team, such as "team1-weather-rain", where its
// weather finds them.
void Worldd::claimWeatherSlots(Node* above) {
    for (auto& node : above->children()) {
        for (std::string_view slot : WEATHER_SLOTS)
            if (node->isIn(slot)) {
                node->join(teamId + "-" + std::string(slot));
                setField(*node, "teamId", teamId);
            }
        // The search also goes on below a node that is itself a slot, so nested slots are found.
        claimWeatherSlots(node.get());
    }
}

void Worldd::updateBackgroundVisibility() {
    if (auto plain = descendant<Node2D>("SimpleBackground"))
        plain->setVisible(Options->disableWorldBackgrounds);
}

ParallaxBG* Worldd::createNewParallaxBG() const { return child<ParallaxBG>("ParallaxBackground")->clone(); }
FlyerPaths* Worldd::getFlyerPathProvider() const { return child<FlyerPaths>("FlyerPaths"); }
AmbienceFade* Worldd::ambience() const { return child<AmbienceFade>("Ambience"); }
WeatherSystem* Worldd::weather() const { return child<WeatherSystem>("WeatherSystem"); }
Vec2 Worldd::getKolvPosition() const {
    auto place = child<Node2D>("KolvPosition");
    return place ? place->globalPosition() : globalTransform().toOuter(USUAL_KOLV_PLACE);
}
void Worldd::addBackgroundHub(Node* hub) {
    if (Node* place = descendant("BackgroundHub"))
        place->add(hub);
    else
        Logger->error(name() + " has no Background Hub Spot", "world.addBackgroundHub");
}

// ---- paths ----

const Worldd::Routes& Worldd::routes(Text moveType, Text side) const {
    // A shared empty list, so that the returned reference stays valid when nothing is found.
    // Looking up with find also keeps unknown names from being added to the table.
    static const Routes NONE;
    auto sides = paths.find(moveType);
    if (sides == paths.end()) return NONE;
    auto found = sides->second.find(side);
    return found == sides->second.end() ? NONE : found->second;
}
Worldd::Route* Worldd::route(Text moveType, const Path* path) {
    auto sides = paths.find(moveType);
    if (sides != paths.end())
        for (auto& [side, routes] : sides->second)
            for (Route& route : routes)
                if (route.path == path) return &route;
    // Null for a path that isn't listed under this kind of motion. Assigning and freeing then do
    // nothing.
    return nullptr;
}

std::vector<Path*> Worldd::getPaths(Text moveType, Text side) const {
    std::vector<Path*> all;
    for (auto& route : routes(moveType, side)) all.push_back(route.path);
    return all;
}
int Worldd::getPathIndex(Text moveType, Text side) const {
    auto& all = routes(moveType, side);
    // Among equals the first one wins: with 2, 0 and 0 occupants the result is index 1. In an
    // empty list this is the end, which the next line turns into -1.
    auto emptiest = std::ranges::min_element(all, {}, [](auto& route) { return route.occupants.size(); });
    return all.empty() ? -1 : int(emptiest - all.begin());
}
Path* Worldd::getPath(Text moveType, Text side) const {
    int index = getPathIndex(moveType, side);
    return index < 0 ? nullptr : routes(moveType, side)[size_t(index)].path;
}
std::vector<Path*> Worldd::getDefensivePaths(Text moveType, Text side) const {
    std::vector<const Route*> all;
    for (auto& route : routes(moveType, side)) all.push_back(&route);
    // Routes with equally many occupants keep their scene order: counts of 1, 3 and 3 give the
    // paths 1, 2, 0. Sorting pointers leaves the table itself, and so the indexes, untouched.
    std::ranges::stable_sort(all, std::greater(), [](auto route) { return route->occupants.size(); });
    std::vector<Path*> sorted;
    for (auto route : all) sorted.push_back(route->path);
    return sorted;
}

void Worldd::assignPathOccupation(Text moveType, Path* path, Occupant* monster) {
    if (Route* taken = route(moveType, path)) taken->occupants.take(monster);
}
void Worldd::freePathOccupation(Text moveType, Path* path, Occupant* monster) {
    if (Route* taken = route(moveType, path)) taken->occupants.release(monster);
}
Path* Worldd::assignRandomPath(Text moveType, Text side, Occupant* monster) {
    Path* path = getPath(moveType, side);
    if (!path) return nullptr;
    assignPathOccupation(moveType, path, monster);
    // The handler outlives this call, so it holds its own string: the view in `moveType` may point
    // to text that is gone when the monster dies. It frees the same path that was taken, even if
    // another one is emptier by then.
    monster->died
        .connect(this, [this, type = std::string(moveType), path,
                        monster] { freePathOccupation(type, path, monster); })
        .once();
    return path;
}

// Reduces the darkness on one side to a strip, as another team's land lies beyond.
static void darkenOnly(Node* gloom, std::string_view side, double reach) {
    constexpr double DARKEST_BEYOND_START = 16; // pixels beyond the monsters' starting place
    std::string name = side == "left" ? "Left" : "Right";
    gloom->child("Far" + name)->free();
    auto rising = gloom->child<Sprite>(name);
    // The edge is negative on the left: a reach of 300 puts it at -316.
    double width = rising->regionSize.x, edge = (reach + DARKEST_BEYOND_START) * (side == "left" ? -1 : 1);
    auto falling = gloom->add(as<Sprite>(copyOf(rising)));
    falling->flipX = !rising->flipX;
    for (auto sprite : {rising, falling}) {
        // The two mirrored pictures meet at the edge with their dark ends, so the gloom fades out
        // both toward the Kolv and away from it.
        bool isOnTheLeft = !sprite->flipX; // the picture gets darker to the right
        sprite->setPosition({isOnTheLeft ? edge - width : edge, sprite->position().y});
    }
}

// Needs the land to have entered the tree, as the paths are unknown before that.
void Worldd::bringNearer(Text side, double reach) {
    if (Node* gloom = child("Gloom")) darkenOnly(gloom, side, reach);
    double way = side == "left" ? -1 : 1;
    // Multiplying by `way` turns x into a distance outward. On the left with a reach of 300, -500
    // becomes -300, while -120 stays. A place on the other side, such as 40, counts as -40 and
    // stays too.
    auto nearer = [=](Vec2 place) { return Vec2(way * std::min(way * place.x, reach), place.y); };
    for (auto& [moveType, sides] : paths)
        for (Route& route : sides[std::string(side)]) {
            Curve& curve = route.path->curve.own();
            // Example on the left with a reach of 300 and points at -500, -400 and -200: the first
            // is dropped, as -400 is also too far out, then -400 moves to -300, which leaves -300
            // and -200. Two points are kept in any case, so the path still has a stretch to walk.
            auto points = curve.points();
            // Drops points that are farther out than the new start: monsters would first walk away to them.
            while (points.size() > 2 && way * points[1].position.x >= reach) points.erase(points.begin());
            // The start is built anew from its position alone, so nothing else of the old point is
            // carried over.
            points[0] = {nearer(points[0].position)};
            curve = Curve(std::move(points), curve.step());
        }
    // Goes over the flyers' points of both sides, as `nearer` leaves those on the other side where
    // they are.
    for (auto& node : getFlyerPathProvider()->children())
        if (Node2D* mark = node->as2D()) mark->setPosition(nearer(mark->position()));
}

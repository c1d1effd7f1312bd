/*
 * Sorts the child nodes by name into points to hover at and points to appear at, and counts the
 * monsters sent to each. `onBuilt` has to fill the maps before anything is asked. Choosing a hover
 * point favours the least crowded; an assignment then counts there until the monster's
 * `moveFinished` signal releases it.
 */
#include "content/worlds/FlyerPaths.h"
#include "engine/math/Shuffle.h"
#include "engine/scene/Program.h"

REGISTER(FlyerPaths, c) {}

namespace {
// `name` is the beginning of a child's name, so "LeftPoint2" counts as a "LeftPoint". The first
// match wins; a new name that begins like a longer one must stand after it. An empty `moves` means
// that monsters only appear there.
struct Kind {
    std::string_view name, moves;
    std::vector<std::string_view> spawns;
};
const Kind KINDS[] = {{"LeftPoint", "left", {"fly_onscreen_left"}},
                      {"RightPoint", "right", {"fly_onscreen_right"}},
                      {"CenterPoint", "center", {"fly_onscreen_center"}},
                      {"LeftLowPoint", "left_low", {}},
                      {"RightLowPoint", "right_low", {}},
                      {"LeftHighPoint", "left_high", {}},
                      {"RightHighPoint", "right_high", {}},
                      {"LeftTopCorner", "", {"fly_top_corner_left"}},
                      {"RightTopCorner", "", {"fly_top_corner_right"}},
                      {"LeftHighSpawn", "", {"fly_high_left"}},
                      {"RightHighSpawn", "", {"fly_high_right"}},
                      {"LeftLowSpawn", "", {"fly_low_left", "fly_low_left_low"}},
                      {"RightLowSpawn", "", {"fly_low_right", "fly_low_right_low"}},
                      {"TopSpawn", "", {"fly_top_center"}}};
} // namespace

void FlyerPaths::onBuilt() {
    for (auto& node : children()) {
        auto kind =
            std::ranges::find_if(KINDS, [&](auto& kind) { return node->name().starts_with(kind.name); });
        Node2D* mark = node->as2D();
        if (kind == std::end(KINDS) || !mark) continue;
        for (auto spawn : kind->spawns) flyerSpawnPoints[std::string(spawn)].push_back(mark);
        if (kind->moves.empty()) continue;
        flyerMovePoints[std::string(kind->moves)].push_back(mark);
        // Creates an empty entry, as `getRandomPoint` reads with `at`, which throws if there is
        // none.
        pointOccupations[mark];
    }
}

// An unknown name gives an empty list. It is static because callers keep the reference.
const std::vector<Node2D*>& FlyerPaths::of(const Marks& marks, Text name) {
    static const std::vector<Node2D*> NONE;
    auto found = marks.find(name);
    return found == marks.end() ? NONE : found->second;
}

Node2D* FlyerPaths::getRandomPoint(Text side) const {
    // A copy, since shuffling the stored list would change the indices that peers exchange.
    // `min_element` takes the first of equals, so the shuffle decides ties: with 1, 0 and 0
    // monsters, either empty point may come.
    auto points = of(flyerMovePoints, side);
    shuffle(points, Program::current->random);
    auto emptiest = std::ranges::min_element(
        points, {}, [&](Node2D* point) { return pointOccupations.at(point).size(); });
    // For an empty list `emptiest` is the end and must not be read.
    return points.empty() ? nullptr : *emptiest;
}
Node2D* FlyerPaths::assignRandomPoint(Text side, Occupant* monster) {
    Node2D* point = getRandomPoint(side);
    if (point) assignPointOccupation(point, monster);
    return point;
}
int FlyerPaths::getPointIndex(const Node2D* point, Text side) const {
    auto& points = of(flyerMovePoints, side);
    auto found = std::ranges::find(points, point);
    return found == points.end() ? -1 : int(found - points.begin());
}
Node2D* FlyerPaths::getPoint(int index, Text side) const {
    auto& points = of(flyerMovePoints, side);
    return index >= 0 && index < int(points.size()) ? points[size_t(index)] : nullptr;
}
Node2D* FlyerPaths::getMarkerFromPoint(Vec2 position, Text side) const {
    auto& points = of(flyerMovePoints, side);
    auto found = std::ranges::find(points, position, [](Node2D* point) { return point->globalPosition(); });
    return found == points.end() ? nullptr : *found;
}

void FlyerPaths::assignPointOccupation(Node2D* point, Occupant* monster) {
    pointOccupations[point].take(monster);
    // Drops monsters that are gone and connections that have ended. Otherwise a monster's finished
    // move would be found below and its next one would get no connection.
    std::erase_if(releases, [](auto& entry) { return !entry.first || !entry.second.connected(); });
    if (std::ranges::find(releases, monster, [](auto& entry) { return entry.first.get(); }) != releases.end())
        return;
    releases.emplace_back(
        monster,
        monster->moveFinished.connect(this, [this, point, monster] { freePointOccupation(point, monster); })
            .once());
}
void FlyerPaths::freePointOccupation(const Node2D* point, Occupant* monster) {
    pointOccupations[point].release(monster);
}

// Tries up to ten random marks for one without monsters, then accepts any, so a crowded land
// doesn't stop a monster from appearing. With one of two marks taken, all ten tries fail once in
// 1024 calls.
Node2D* FlyerPaths::getSpawn(Text spawnType) const {
    constexpr int MOST_DRAWS = 10;
    auto& marks = of(flyerSpawnPoints, spawnType);
    for (int i = 0; i < MOST_DRAWS; ++i) {
        Node2D* mark = Program::current->random.pick(marks);
        auto taken = pointOccupations.find(mark);
        if (taken == pointOccupations.end() || taken->second.size() == 0) return mark;
    }
    return Program::current->random.pick(marks);
}

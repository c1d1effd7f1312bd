/*
 * Grows a mineral tree whose state lies in `record`: the stem gains stages over time, and each new
 * wave adds a root and ripens the fruits. The host decides all growth and passes it on through
 * MineralTrees, while set() takes over a record and show() redraws the stem, fruits and roots from
 * it. The first root is the foot of the tree and has to stay first, since the position, the reach
 * and the check for cut-off roots start from it. A picked fruit is handled by MineralTrees too,
 * not by the fruit's own node.
 */
#include "content/gadgets/mineraltree/MineralTree.h"
#include "content/drop/seed/Seed.h"
#include "content/gadgets/mineraltree/MineralTrees.h"
#include "content/gadgets/mineraltree/TreeShape.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include <algorithm>
#include <numbers>

REGISTER(MineralTree, c) {}
REGISTER(FruitGrowth, c) {}

namespace {
// A search through the roots in each step would cost more than it gains.
constexpr uint64_t STEPS_BETWEEN_ROOT_CHECKS = 6;
constexpr double REACH_CELLS = 30, FRUIT_IMPULSE = 10;
constexpr Vec2i AROUND[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
// Cells around the tree's foot that its stem breaks open: the first two before growth stage 5, six from stage
// 5 on, and all from stage 10 on.
constexpr Vec2i CLEARED_CELLS[] = {{0, 0},  {0, -1},  {1, 0},  {-1, 0}, {-1, -1},
                                   {1, -1}, {-1, -2}, {1, -2}, {0, -2}};
constexpr std::string_view ORES[] = {"iron", "water", "sand"}; // iron fruits ripen soonest, sand fruits last

int oreOf(Vec2i cell) { // an index in ORES, or -1
    // The ore's code also serves as an index into ORES and the counts in assignTypes(), so their
    // orders have to agree.
    int code = Level->map->getTileData().getResourcev(cell);
    return Map::isResourceTile(code) ? code : -1;
}
template <class List> void shuffle(List& list) {
    // Goes from the end and swaps each place with a random one up to itself, which makes each
    // order equally likely.
    for (size_t i = std::size(list); i > 1; --i)
        std::swap(list[i - 1], list[size_t(Program::current->random.whole(0, int(i) - 1))]);
}
} // namespace

void TreeRecord::Fruit::keep(SaveRecord& save) {
    save("type", type)("remainingCycles", remainingCycles)("wasAutoDropped", wasAutoDropped);
}
void TreeRecord::keep(SaveRecord& save) {
    save("UID", uid)("teamId", teamId)("rootCoords", roots)("currentGrowthStage", stage);
    save("growthCooldown", growthCooldown)("fruitsData", fruits);
}

MineralTrees* MineralTree::trees() const { return as<MineralTrees>(parent()); }

void MineralTree::onBuilt() {
    stem = child<AnimatedSprite>("Stem");
    for (auto& node : child("Fruits")->children()) slots.push_back(as<FruitGrowth>(node.get()));
}
void MineralTree::onReady() {
    Style->init(this);
    child<Sound>("Ambience")->startSound();
    show();
    if (!Network->isServer()) return;
    // A tree that comes with time left on its cooldown keeps it.
    if (record.growthCooldown <= 0)
        record.growthCooldown = Data->stabilizedRandomFloat(15, 20, "mineraltree", 5);
    Data->follow(this, record.teamId + ".monsters.cycle", &MineralTree::newCycle);
}

// ---- pictures, on every peer ----

void MineralTree::set(const TreeRecord& next) {
    record = next;
    // Before that, onReady() does the showing, once the stem and fruit nodes are there.
    if (isInTree()) show();
}

void MineralTree::show() {
    Vec2i down = Seed::down();
    // Half a cell back from the middle of the foot puts the tree on the edge of that cell, where
    // the stem begins.
    setPosition(Level->map->getTilePos(record.roots[0]) - Vec2(down) * GameWorld->HALF_TILE_SIZE);
    setRotation(down.y > 0 ? 0 : std::numbers::pi);
    // Stages up to 5 have a frame each; after that, each 5 stages add one. Stage 10 gives 5 + 1 =
    // 6.
    stem->setFrame(std::min<int>(record.stage, TreeRecord::GROWN) + std::max(0, record.stage / 5 - 1));
    bool ripens = false;
    for (size_t i = 0; i < slots.size(); ++i) {
        bool isRipe = i < record.fruits.size() && record.fruits[i].isRipe();
        // Has to be read before the slot is made visible, or no fruit would count as newly ripe.
        ripens |= isRipe && !slots[i]->isVisible();
        slots[i]->setVisible(isRipe);
        if (isRipe) {
            slots[i]->setPosition(FRUIT_PLACES[record.fruits.size() - 1][i]);
            slots[i]->child<AnimatedSprite>()->play(record.fruits[i].type);
        }
        Usable::update(*slots[i]);
    }
    dressRoots();
    int stageBefore = std::exchange(shownStage, record.stage);
    // The first showing has no earlier stage, so it makes no growth or ripening sound.
    if (stageBefore < 0) return;
    if (record.stage > stageBefore) child<Sound>("GrowSound")->startSound();
    if (ripens) child<Sound>("RipeSound")->startSound();
}
void MineralTree::fall() {
    constexpr double FALL_SECONDS = 0.5, SOUND_SECONDS = 1.5;
    auto remains = parent()->add(make<Node2D>());
    remains->setPosition(position()), remains->setRotation(rotation());
    auto sound = child<Sound>("FallSound");
    // The tree's node is freed at once, so the stem and the sound move to a node that outlives it.
    // That node shrinks the stem for 0.5 seconds and stays another second for the sound.
    sound->giveTo(remains), stem->giveTo(remains);
    sound->startSound();
    remains->tween()
        .to(stem, "scale:y", 0, FALL_SECONDS)
        .ease(Easing::Quad, Way::In)
        .withIt()
        .to(stem, "position", Vec2(), FALL_SECONDS)
        .ease(Easing::Quad, Way::In)
        .wait(SOUND_SECONDS - FALL_SECONDS)
        .call([remains] { remains->free(); });
    free();
}
Vec2 MineralTree::fruitPlace(size_t fruit) const { return slots[fruit]->globalPosition(); }

void MineralTree::dressRoots() {
    for (Vec2i cell : record.roots) {
        Tile* tile = Level->map->getTile(cell);
        // The tile doesn't exist on this peer until it is revealed.
        if (!tile)
            Level->map->addTileRevealedListener(this, cell);
        else if (!tile->hasTileOverlay())
            tile->setTileOverlay(std::string(TILE_OVERLAY_ROOTS), record.teamId, record.uid);
    }
}
void MineralTree::tileRevealed(Vec2i coord) {
    Level->map->removeTileRevealedListener(this, coord);
    // Goes through all the roots again; those that already have an overlay are skipped, and a tile
    // that is still absent gets a new listener.
    later([this] { dressRoots(); });
}

// ---- the stem, on the host ----

int MineralTree::resourceRoots() const {
    return int(std::ranges::count_if(record.roots, [](Vec2i cell) { return oreOf(cell) >= 0; }));
}

void MineralTree::physicsStep(double dt) {
    if (!Network->isServer()) return;
    // The UID shifts the check, so trees with neighbouring UIDs search their roots in different
    // steps.
    if ((record.uid + Program::current->steps) % STEPS_BETWEEN_ROOT_CHECKS == 0) loseRoots();
    // The order matters: loseRoots() may just have ended the tree, and the cooldown runs down only
    // if the tree lives and its team isn't paused.
    if (isDying() || GameWorld->softPaused(record.teamId) || (record.growthCooldown -= dt) > 0) return;
    record.growthCooldown = Data->stabilizedRandomFloat(15, 20, "mineraltree", 5);
    growStem();
}

void MineralTree::growStem() {
    size_t cells = record.stage < TreeRecord::GROWN  ? 2
                   : record.stage < TreeRecord::WIDE ? 6
                                                     : std::size(CLEARED_CELLS);
    Vec2i down = Seed::down();
    for (size_t i = 0; i < cells; ++i) {
        // Starts at the cell on the stem's side of the foot. Multiplying by `down.y` mirrors the
        // list for a tree that hangs upside down.
        Vec2i cell = record.roots[0] - down + CLEARED_CELLS[i] * Vec2i(1, down.y);
        Tile* tile = Level->map->getTile(cell);
        // The tree's own roots are spared, since breaking one would cut off its branch.
        if (tile && Data->isDestructable(tile) && std::ranges::find(record.roots, cell) == record.roots.end())
            tile->hit({}, tile->maxHealth, record.teamId);
    }
    int before = record.stage, reached = resourceRoots();
    // The first stages come with time alone. After that, two roots in ore allow the next stage and
    // three the last one; otherwise the stem tries again after the next cooldown.
    if (record.stage < TreeRecord::GROWN)
        ++record.stage;
    else if (record.stage == TreeRecord::GROWN && reached >= 2)
        record.stage = TreeRecord::WIDE;
    else if (record.stage == TreeRecord::WIDE && reached >= 3)
        record.stage = TreeRecord::TALL;
    if (record.stage == before) return;
    trees()->changed(*this);
}

// ---- the roots, on the host ----

// Roots that are cut off from the foot are lost.
void MineralTree::loseRoots() {
    auto& roots = record.roots;
    auto stands = [](Vec2i cell) { return Level->map->getTile(cell) != nullptr; };
    if (std::ranges::all_of(roots, stands)) return;
    // Without its foot the whole tree falls, whatever other roots remain.
    if (!stands(roots[0])) return trees()->collapse(*this);
    std::vector<Vec2i> held{roots[0]};
    // `held` grows while the loop walks it, so the search spreads from the foot to connected
    // roots. It uses an index because push_back() may move the elements.
    for (size_t i = 0; i < held.size(); ++i)
        for (Vec2i step : AROUND) {
            Vec2i cell = held[i] + step;
            bool isRoot = std::ranges::find(roots, cell) != roots.end() && stands(cell);
            if (isRoot && std::ranges::find(held, cell) == held.end()) held.push_back(cell);
        }
    // Erasing keeps the order, so the foot stays first.
    std::erase_if(roots, [&](Vec2i cell) { return std::ranges::find(held, cell) == held.end(); });
    trees()->changed(*this);
}

// Lets a root grow into ore if any lies beside the roots, otherwise into dirt.
void MineralTree::growRoot() {
    // Shuffles a copy, because the foot must stay first in the record.
    auto from = record.roots;
    auto ways = std::to_array(AROUND);
    shuffle(from), shuffle(ways);
    std::vector<Vec2i> dirt;
    for (Vec2i root : from)
        for (Vec2i way : ways) {
            Vec2i cell = root + way;
            bool isTaken = std::ranges::find(record.roots, cell) != record.roots.end();
            if (isTaken || (cell - record.roots[0]).length() >= REACH_CELLS) continue;
            // The first ore found ends the search, and the shuffling decides which one that is.
            if (oreOf(cell) >= 0) return takeRoot(cell);
            // Dirt that touches two roots is listed twice, so it is twice as likely to be picked.
            if (Level->map->getTileData().getResourcev(cell) == TILE_DIRT_START) dirt.push_back(cell);
        }
    if (!dirt.empty()) takeRoot(Program::current->random.pick(dirt));
}
void MineralTree::takeRoot(Vec2i cell) {
    if (!Level->map->getTile(cell)) Level->map->networkRevealTile(cell);
    // A cell that still has no tile after the reveal isn't taken; loseRoots() would drop it at its
    // next check.
    if (Level->map->getTile(cell)) record.roots.push_back(cell);
}

// ---- the fruits, on the host: once a wave ----

void MineralTree::newCycle(int now, int before) {
    if (before == 0 || now == before) return;
    // The root grows first, so ore that it reaches now already counts for this wave's fruits.
    growRoot();
    ripen();
    trees()->changed(*this);
}

void MineralTree::ripen() {
    // One fruit for each 5 stages: none at stage 4, one at 5, two at 10.
    size_t count = record.stage / 5;
    if (count == 0) return;
    bool isLarger = !record.fruits.empty() && record.fruits.size() != count;
    // A new count discards the old fruits with their progress; the two extra rounds of growth
    // below make up for some of it.
    if (record.fruits.size() != count) record.fruits.assign(count, {});
    auto grow = [this] {
        for (size_t i = 0; i < record.fruits.size(); ++i) progress(record.fruits[i], i);
    };
    assignTypes();
    grow();
    // Fruits that have just dropped get a new type in the same wave.
    assignTypes();
    if (isLarger) grow(), grow();
}

// Chooses an ore for each new fruit, by the ores that the roots have reached. Iron also grows without a root
// in iron. Sand comes first, but only one fruit bears it.
void MineralTree::assignTypes() {
    // With two roots in iron and one in water, this becomes 3, 1, 0. A fruit that already bears
    // iron lowers it to 2, 1, 0, and the next new fruit then bears water.
    int counts[] = {1, 0, 0};
    for (Vec2i cell : record.roots)
        if (int ore = oreOf(cell); ore >= 0) ++counts[ore];
    counts[TILE_SAND] = std::min(counts[TILE_SAND], 1);
    for (auto& fruit : record.fruits)
        for (int ore : {TILE_IRON, TILE_WATER, TILE_SAND})
            if (fruit.type == ORES[ore]) --counts[ore];
    for (auto& fruit : record.fruits) {
        if (!fruit.type.empty()) continue;
        for (int ore : {TILE_SAND, TILE_WATER, TILE_IRON}) {
            // Counts can fall below 0 when roots were lost but their fruits still hang.
            if (counts[ore] <= 0) continue;
            --counts[ore];
            fruit.type = ORES[ore];
            // Iron takes 1 cycle, water 2 and sand 3. A fruit that follows one that fell by itself
            // needs one less, because the old one spent a cycle on falling.
            fruit.remainingCycles = int8_t(ore + 1 - (std::exchange(fruit.wasAutoDropped, false) ? 1 : 0));
            break;
        }
    }
}

void MineralTree::progress(TreeRecord::Fruit& fruit, size_t index) {
    if (fruit.type.empty()) return;
    // The cycle that ripens a fruit doesn't drop it; it falls in a later one if nobody has picked
    // it.
    if (!fruit.isRipe()) return void(--fruit.remainingCycles);
    Level->drops->networkSpawn(
        {.type = fruit.type,
         .position = fruitPlace(index),
         .team = record.teamId,
         .impulse = Vec2::fromAngle(Program::current->random.real(0, TAU)) * FRUIT_IMPULSE});
    // The empty type leaves the place open until assignTypes() runs again.
    fruit = {.wasAutoDropped = true};
}

// ---- picking ----

MineralTrees* FruitGrowth::trees() const { return ancestor<MineralTrees>(); }
// Packs the tree's UID and the fruit's place into one number, since MineralTrees handles the use
// for all its trees.
int FruitGrowth::what() const { return MineralTrees::whatOf(ancestor<MineralTree>()->record.uid, index()); }
bool FruitGrowth::canFocusUse(Tarrow* tarrow) { return trees()->canUse(tarrow, what()); }
bool FruitGrowth::useHit(Tarrow* tarrow) {
    trees()->use(tarrow, what());
    return true;
}

// A tree that grows from a seed and sends roots into the rock around it. As waves pass, it bears lumps of
// iron and of the other ores that its roots have reached. Players pick them; the rest falls by itself. If the
// tile below the tree is dug away, the tree turns into a seed again. Only the host lets trees grow; the other
// peers show their records: see MineralTrees.h.
#pragma once
#include "content/map/Map.h"
#include "content/shared/Usable.h"
#include "systems/data/SaveRecord.h"

class AnimatedSprite;
class FruitGrowth;
class MineralTrees;

struct TreeRecord {
    static constexpr int GROWN = 5, WIDE = 10, TALL = 15;
    struct Fruit {
        std::string type; // empty while nothing grows there
        int8_t remainingCycles = 0;
        bool wasAutoDropped = false;
        bool isRipe() const { return !type.empty() && remainingCycles <= 0; }
        void keep(SaveRecord& save);
    };
    uint16_t uid = 0; // the seed's UID; if another tree has it, the next free number
    std::string teamId;
    std::vector<Vec2i> roots; // the first one is the tile below the tree
    uint8_t stage = 0;        // 0 to 5, then 10 and 15
    double growthCooldown = 0;
    std::vector<Fruit> fruits; // their number depends on the stage
    void keep(SaveRecord& save);
};

class MineralTree : public Node2D, public TileRevealedListener {
    NODE(MineralTree, Node2D)
public:
    TreeRecord record;
    void set(const TreeRecord& next); // replaces the record and shows it
    void show(); // shows the record, with a sound if the tree has grown or a fruit has ripened
    void fall(); // called when the tile below the tree is gone
    void pick(size_t fruit) { record.fruits[fruit] = {}, show(); }
    Vec2 fruitPlace(size_t fruit) const;

    // ---- on the host ----
    void growStem();
    void newCycle(int now, int before);
    int resourceRoots() const;

    void tileRevealed(Vec2i coord) override;
    void onBuilt() override;
    void onReady() override;
    void physicsStep(double dt) override;

private:
    MineralTrees* trees() const;
    void loseRoots();
    void growRoot();
    void takeRoot(Vec2i cell);
    void ripen();
    void assignTypes();
    void progress(TreeRecord::Fruit& fruit, size_t index);
    void dressRoots();

    AnimatedSprite* stem = nullptr;
    std::vector<FruitGrowth*> slots;
    int shownStage = -1; // the stage shown last; -1: none yet
};

// The place of one fruit on the tree, where players pick it.
class FruitGrowth : public Node2D, public UsedByTarrows {
    NODE(FruitGrowth, Node2D)
public:
    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return useHit(tarrow); }

private:
    int what() const; // a number that only this fruit has: see MineralTrees::whatOf
    MineralTrees* trees() const;
};

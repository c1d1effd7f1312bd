// Grows from a seed and sends its roots into the rock around it. After each wave it bears lumps of what they
// have reached; who comes by picks them, and what is left hanging falls by itself. Dug out below, it is a
// seed again.
//   The host grows it; all others see what its record says: see MineralTrees.h.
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
        std::string type; // none while nothing grows there
        int8_t remainingCycles = 0;
        bool wasAutoDropped = false;
        bool isRipe() const { return !type.empty() && remainingCycles <= 0; }
        void keep(SaveRecord& save);
    };
    uint16_t uid = 0; // that of its seed
    std::string teamId;
    std::vector<Vec2i> roots; // the first is the tile below it
    uint8_t stage = 0;        // up to 5, then 10 and 15
    double growthCooldown = 0;
    std::vector<Fruit> fruits; // as many as its stage bears
    void keep(SaveRecord& save);
};

class MineralTree : public Node2D, public TileRevealedListener {
    NODE(MineralTree, Node2D)
public:
    TreeRecord record;
    void set(const TreeRecord& next); // what the host says
    void show();                      // and lets one hear what has grown or ripened since the last time
    void fall();                      // dug out below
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
    int shownStage = -1; // none before it is shown for the first time
};

// Where one fruit hangs.
class FruitGrowth : public Node2D, public UsedByTarrows {
    NODE(FruitGrowth, Node2D)
public:
    bool canFocusUse(Tarrow* tarrow) override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override { return useHit(tarrow); }

private:
    int what() const; // its number among the fruits of all trees
    MineralTrees* trees() const;
};

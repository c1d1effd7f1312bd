// All mineral trees of the mine. Saves contain their records. Peers get them when they join and after each
// change.
#pragma once
#include "content/drop/seed/Seed.h"
#include "content/shared/SharedUse.h"
#include "engine/scene/Node2D.h"
#include "systems/data/SaveRecord.h"

class MineralTree;
struct TreeRecord;

class MineralTrees : public Node2D, public Nursery, public Saveable, public SharedUse {
    NODE(MineralTrees, Node2D)
public:
    // ---- on the host ----
    void plant(int uid, const std::string& teamId, Vec2i cell) override;
    void changed(MineralTree& tree);
    // Called when the tile below the tree is gone: leaves a seed and the ripe fruits.
    void collapse(MineralTree& tree);

    // ---- picking fruits; `what` is the number of a fruit, see whatOf ----
    static constexpr int FRUITS = 3, UIDS = 65536; // as many as drops have: a tree takes that of its seed
    static int whatOf(int uid, size_t fruit) { return uid * FRUITS + int(fruit); }
    int uses() const override { return UIDS * FRUITS; }
    bool canUse(Tarrow* tarrow, int what) const override;
    void used(Tarrow* tarrow, int what) override;

    MineralTree* treeOf(int uid) const;
    std::vector<MineralTree*> all() const;
    void keep(SaveRecord& save) override;

private:
    void place(const TreeRecord& record);
    void tell();
};

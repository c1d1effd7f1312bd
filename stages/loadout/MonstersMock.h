// The few monsters on which a Kolv's weapon can be tried before a run. They come while somebody sits there.
#pragma once
#include "content/kolv/Foes.h"
#include "engine/scene/Node.h"

class Monster;
class MonsterSynchronizer;

class MonstersMock : public Node, public WaveDirector {
    NODE(MonstersMock, Node)
public:
    MonsterSynchronizer* monsterSynchronizer = nullptr;
    void clear(); // here, with all that flies

    Hittable* getMonster(int64_t uid) const override;
    void kolvLostHealth(double) override {}

    void onBuilt() override;
    void frame(double dt) override;

private:
    void spawnOne() const;
    std::vector<Weak<Monster>> present;
    double timeInStation = 0; // since the last one came
};

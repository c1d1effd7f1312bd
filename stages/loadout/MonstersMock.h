// Monsters in the hall, to try the Kolv's weapon. They come while a player is using it.
#pragma once
#include "content/kolv/Foes.h"
#include "engine/scene/Node.h"

class Monster;
class MonsterSynchronizer;

class MonstersMock : public Node, public WaveDirector {
    NODE(MonstersMock, Node)
public:
    MonsterSynchronizer* monsterSynchronizer = nullptr;
    void clear(); // removes monsters and projectiles on this machine

    Hittable* getMonster(int64_t uid) const override;
    void kolvLostHealth(double) override {}

    void onBuilt() override;
    void frame(double dt) override;

private:
    void spawnOne() const;
    std::vector<Weak<Monster>> present;
    double timeInStation = 0; // seconds that a player has been in the seat, counted anew after each monster
};

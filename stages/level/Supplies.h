// Fetches from the disk what will soon be put up, a scene with each frame: otherwise the picture would halt
// when it is. For a level while its Kolv still falls, and in the hall what may be chosen there.
//   auto supplies = add(make<Supplies>());
//   supplies->wantKolv("kolv3");
//   supplies->fetch();
#pragma once
#include "engine/scene/Task.h"

class Supplies : public Node {
    NODE(Supplies, Node)
public:
    void want(const std::string& kind, const std::string& id); // "gadgets", "shield"
    void wantKolv(const std::string& id);                      // with its weapon
    void wantLevel();                                          // all that the loadout names
    Task fetch();                                              // then it is gone

private:
    std::vector<std::string> folders;
};

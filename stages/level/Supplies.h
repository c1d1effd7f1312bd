// Loads scenes before they are needed, one in each frame, as loading them all at once would stop the picture.
// Used for a level while the Kolv is landing, and for the choices in the hall.
//   auto supplies = add(make<Supplies>());
//   supplies->wantKolv("kolv3");
//   supplies->fetch();
#pragma once
#include "engine/scene/Task.h"

class Supplies : public Node {
    NODE(Supplies, Node)
public:
    void want(const std::string& kind, const std::string& id); // such as "gadgets", "shield"
    void wantKolv(const std::string& id);                      // also loads the Kolv's weapon
    void wantLevel();                                          // loads everything in the loadout
    Task fetch();                                              // deletes this node in the end

private:
    std::vector<std::string> folders;
};

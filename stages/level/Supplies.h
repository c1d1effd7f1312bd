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
    void wantKolv(const std::string& id);                      // the Kolv and its weapon
    void wantLevel(); // the loadout's land, Kolvs, gadgets and Tarrows, and the chambers of the mine
    Task fetch();     // loads all that is wanted, then deletes this node

private:
    std::vector<std::string> folders;
};

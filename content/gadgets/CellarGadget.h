// A gadget that stands in the cellar of a Kolv. Saves don't contain its position, as that follows from its
// slot.
#pragma once
#include "content/kolv/Mounted.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class Tarrow;

class CellarGadget : public Node2D, public Owned, public Mounted, public Saveable {
    NODE(CellarGadget, Node2D)
public:
    // Mirrors the gadget and its parts. A part in the group "noflip" keeps its place, and its children stay
    // as they are.
    void flip() override;
    void keep(SaveRecord& save) override { save.as("station", 200); }

protected:
    // Gives the Tarrow a new drop, which starts at the node "Output". If the player has left, the drop stays
    // there. Only the host's copy does anything.
    void handOut(const std::string& type, Tarrow* tarrow) const;
};

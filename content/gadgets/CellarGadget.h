// A gadget that stands in the cellar of a Kolv. It is saved as a station, without its position, which follows
// from its slot.
#pragma once
#include "content/kolv/Mounted.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class Tarrow;

class CellarGadget : public Node2D, public Owned, public Mounted, public Saveable {
    NODE(CellarGadget, Node2D)
public:
    // Mirrors the gadget and its parts. Parts in the group "noflip" stay as they are, with all their
    // children.
    void flip() override;
    void keep(SaveRecord& save) override { save.as("station", 200); }

protected:
    // Gives the Tarrow a new drop, which starts at the node "Output". If the player has left, the drop stays
    // there. Only the host's copy does anything.
    void handOut(const std::string& type, Tarrow* tarrow) const;
};

// A gadget that stands in the cellar of a Kolv. It is saved as a station: where it stands follows from its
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
    // Mirrors it with all its parts. Those in the group "noflip" keep their place and what hangs on them.
    void flip() override;
    void keep(SaveRecord& save) override { save.as("station", 200); }

protected:
    // Into that Tarrow's hands, from the node "Output"; if its player has left, it lies there. The host's
    // copy alone does so.
    void handOut(const std::string& type, Tarrow* tarrow) const;
};

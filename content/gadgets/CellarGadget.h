// A gadget that stands in the cellar of a Kolv. It is saved as a station: where it stands follows from its
// slot.
//   Dict Press::serialize() const {
//       Dict data = CellarGadget::serialize();
//       data.set("load", load);
//       return data;
//   }
#pragma once
#include "content/kolv/Mounted.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "game/Saveable.h"

class CellarGadget : public Node2D, public Owned, public Mounted, public Saveable {
    NODE(CellarGadget, Node2D)
public:
    // Mirrors it with all its parts. Those in the group "noflip" keep their place and what hangs on them.
    void flip() override;
    Dict serialize() const override { return {{"meta.priority", 200}, {"meta.kind", "station"}}; }
    void deserialize(const Dict&) override {}
};

// An eye that a player has left in the mine to come back to.
#pragma once
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/SaveRecord.h"

class TeleporterEye : public Node2D, public Owned, public Saveable {
    NODE(TeleporterEye, Node2D)
public:
    static std::string groupOf(const std::string& playerId) { return playerId + "-onewayteleporter"; }
    void serve(const std::string& player);
    void onUsed(); // shrinks the eye away after its player has come back
    void keep(SaveRecord& save) override;
    void onReady() override;
};

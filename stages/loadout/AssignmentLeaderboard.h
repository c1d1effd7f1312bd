// Shows the badges of the player and of friends, if online services are allowed.
#pragma once
#include "engine/ui/PanelBox.h"

class AssignmentLeaderboard : public PanelBox {
    NODE(AssignmentLeaderboard, PanelBox)
public:
    void start(); // loads the list; only the first call has an effect
    void onReady() override;

private:
    void show(const Dict& board);
    void write(const std::string& message);
    bool done = false;
};

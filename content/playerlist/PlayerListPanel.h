// The list of the other players in this session, updated while it is open.
#pragma once
#include "engine/ui/Container.h"

class PlayerListPanel : public CentreBox {
    NODE(PlayerListPanel, CentreBox)
public:
    Signal<> close; // asks its opener to close it
    // Peer ids of the players found at the last update. The list is updated again once they no longer match
    // those of the Tarrows.
    std::vector<int> currentPlayers;

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    bool isRight() const;
    void refresh();
    Node* list = nullptr;
};

// The list of the other players in this session, updated while it is open.
#pragma once
#include "engine/ui/Container.h"

class PlayerListPanel : public CentreBox {
    NODE(PlayerListPanel, CentreBox)
public:
    Signal<> close; // asks its opener to close it
    // Peer ids of the Tarrows whose players were known at the last update. If the Tarrows have changed since,
    // the list is updated.
    std::vector<int> currentPlayers;

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    bool isRight() const;
    void refresh();
    Node* list = nullptr;
};

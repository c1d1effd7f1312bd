// Who else plays in this session, kept right while it is open.
#pragma once
#include "engine/ui/Container.h"

class PlayerListPanel : public CentreBox {
    NODE(PlayerListPanel, CentreBox)
public:
    Signal<> close;                   // it wants to be
    std::vector<int> current_players; // the peers of all Tarrows that it knows, own ones too

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    bool isRight() const;
    void refresh();
    Node* list = nullptr;
};

// Statistics of the battles: which monsters were killed, which ones damaged the Kolv, and which weapons hit
// them.
#pragma once
#include "engine/ui/Control.h"

class DetailedStats : public Control {
    NODE(DetailedStats, Control)
public:
    void init(const std::string& teamId) { this->teamId = teamId; } // call it before adding the node
    Control* getMonsterContainerWithLabel(const std::string& id, const std::string& txt) const;
    void onReady() override;

private:
    void showKills();
    void showDamageReceived();
    void showDamageDealt();
    Control* weaponTile(const std::string& id, double damage) const;
    void finish(std::string_view panel, std::string_view label, std::string_view title, double total,
                std::string_view property);

    std::string teamId;
};

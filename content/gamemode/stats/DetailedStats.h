// Which monsters fell, which ones hurt the Kolv, and what hurt them.
#pragma once
#include "engine/ui/Control.h"

class DetailedStats : public Control {
    NODE(DetailedStats, Control)
public:
    void init(const std::string& teamId) { this->teamId = teamId; } // before it comes into the tree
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

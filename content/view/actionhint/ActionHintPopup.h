// In a corner of a player's view: the keys that a newcomer looks for. It makes way for what a station shows.
#pragma once
#include "engine/ui/PanelBox.h"
#include "systems/data/Data.h"

class ActionHintPopup : public PanelBox, public PropertyListener {
    NODE(ActionHintPopup, PanelBox)
public:
    void init(const std::string& teamId);
    void addEntry(const std::string& action, const std::string& label);

    void onReady() override;
    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;

private:
    void updateVisibility(bool fade);
    std::string teamId;
    Weak<Tween> fading;
};

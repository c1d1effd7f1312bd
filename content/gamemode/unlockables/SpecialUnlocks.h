// Shows what a won run has unlocked: medals appear one by one on the panel at its end.
#pragma once
#include "engine/ui/LineBox.h"

class SpecialUnlocks : public RowBox {
    NODE(SpecialUnlocks, RowBox)
public:
    void onEnter() override;

private:
    static constexpr double medalScale = 1.8;
    void showIcons(const std::string& panel, const std::vector<std::string>& icons);
    void showLand(const std::string& world);
    void popUp(const std::string& panel, double delay);
};

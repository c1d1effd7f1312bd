// A card for one thing that can be unlocked. The selected one moves and glows; at the end the others are
// turned over.
#pragma once
#include "engine/ui/Button.h"

class UnlockOption : public Button {
    NODE(UnlockOption, Button)
public:
    std::string element;
    void init(const std::string& element);
    void choose(bool chosen);
    void highlight();
    void reject();
    void onBuilt() override;
    void frame(double dt) override;

private:
    void flip(std::function<void()> halfway);
    Control *front = nullptr, *back = nullptr;
    bool isSelected = false;
    double time = 0;
};

// Cooldowns with names. They count down in each frame, except in a pause.
//   cooldowns->setCooldown("rope", 0.3);
//   if (cooldowns->isReady("rope")) ...
#pragma once
#include "engine/scene/Node.h"
#include <map>

class CooldownManager : public Node {
    NODE(CooldownManager, Node)
public:
    void setCooldown(const std::string& name, double seconds); // 0: ready at once, without the signal
    bool isReady(std::string_view name) const { return getRemaining(name) <= 0; }
    double getRemaining(std::string_view name) const;
    Signal<std::string> cooldownReady; // emitted at the end of each cooldown
    void frame(double dt) override;

private:
    std::map<std::string, double, std::less<>> running;
};

// Cooldowns with names. They count down in each frame, except in a pause.
//   cooldowns->set_cooldown("rope", 0.3);
//   if (cooldowns->is_ready("rope")) ...
#pragma once
#include "engine/scene/Node.h"
#include <map>

class CooldownManager : public Node {
    NODE(CooldownManager, Node)
public:
    void set_cooldown(const std::string& name, double seconds); // 0: ready at once, without the signal
    bool is_ready(std::string_view name) const { return get_remaining(name) <= 0; }
    double get_remaining(std::string_view name) const;
    Signal<std::string> cooldown_ready; // emitted at the end of each cooldown
    void frame(double dt) override;

private:
    std::map<std::string, double, std::less<>> running;
};

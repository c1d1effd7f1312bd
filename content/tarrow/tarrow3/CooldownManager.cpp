/*
 * Counts named times down and signals each one when it runs out.
 */
#include "content/tarrow/tarrow3/CooldownManager.h"

REGISTER(CooldownManager, c) {}

void CooldownManager::setCooldown(const std::string& name, double seconds) { running[name] = seconds; }

double CooldownManager::getRemaining(std::string_view name) const {
    auto found = running.find(name);
    return found == running.end() ? 0 : std::max(0.0, found->second);
}

void CooldownManager::frame(double dt) {
    std::vector<std::string> over;
    for (auto& [name, left] : running)
        if (left > 0 && (left -= dt) <= 0) over.push_back(name);
    // Signals only after the loop, so a handler that calls setCooldown doesn't change the map
    // while it is walked.
    for (auto& name : over) cooldownReady(name);
}

/*
 * Flies several jumpers along the same flight, each 0.45 seconds behind the one before, and turns
 * the extra values of an entry into key presses and tools.
 */
#include "content/tarrow/tarrow3/Tarrow3Trial.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "systems/network/Network.h"

REGISTER(Tarrow3Trial, c) { c.field("players", &Tarrow3Trial::players); }

void Tarrow3Trial::onReady() {
    Super::onReady();
    // The first jumper is already counted in `players`, so 1 adds nobody.
    for (int number = 2; number <= players; ++number) {
        Tarrow* next = join("player" + std::to_string(number), Network->peerId(), firstPlace());
        next->setSkin("skin0", "color" + std::to_string((number - 1) % 4));
        followers.emplace_back(next);
    }
}

void Tarrow3Trial::physicsStep(double dt) {
    constexpr double SECONDS_BETWEEN_CLIMBERS = 0.45;
    Super::physicsStep(dt);
    for (size_t i = 0; i < followers.size(); ++i)
        if (followers[i]) fly(*followers[i], time - SECONDS_BETWEEN_CLIMBERS * double(i + 1));
}

void Tarrow3Trial::steer(Tarrow& tarrow, const List& leg) {
    Super::steer(tarrow, leg);
    auto& jumper = static_cast<Tarrow3&>(tarrow);
    bool presses = leg.size() > 3 && leg[3].as<bool>();
    // Only the change from released to held is a press; `|=` keeps one that is still waiting.
    jumper.justPressedUp |= presses && !jumper.pressingUp;
    jumper.pressingUp = presses;
    std::string deed = leg.size() > 4 ? leg[4].text() : "";
    // An entry without a tool resets this, so the same tool can be used again after it.
    if (std::exchange(deeds[tarrow.playerId], deed) == deed) return;
    jumper.showcaseMode = true; // the jumper aims where it is steered
    jumper.autoShoot = false;
    if (deed == "throw") jumper.startAutoShoot();
    if (deed == "star") jumper.throwShuriken();
    if (deed == "send") jumper.deploySingleCarrier();
    if (deed == "hook") jumper.throwHook();
    if (deed == "let go") jumper.releaseHookInput();
}

// The loads of the flying driller, which hang on elastic lines that can break.
#include "content/shared/CarryInfluence.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/carryline/CarryLine.h"
#include "content/tarrow/carryline/CarrylineBreak.h"
#include "content/tarrow/tarrow1/Tarrow1.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/math/Easing.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Content.h"
#include "systems/network/Network.h"
#include <algorithm>

namespace {
constexpr double CREAKING_LENGTH = 0.7 * Tarrow1::maxCarryLineLength;
// A line breaks audibly if it is longer than this when its load is let go.
constexpr double BROKEN_LENGTH = 0.9 * Tarrow1::maxCarryLineLength;
constexpr double SLACK_LENGTH = 12;
constexpr double FIRST_PULL = 0.27, NEXT_PULL_FACTOR = 0.9, LEAST_PULL = 0.005;
constexpr double JERKING_LENGTH = 0.15 * Tarrow1::maxCarryLineLength,
                 JERKING_RANGE = 0.8 * Tarrow1::maxCarryLineLength;
constexpr double STRONGEST_JERK_FACTOR = 10, MOST_IMPULSE = 100;
} // namespace

// ---- taking and letting go ----

bool Tarrow1::dropHit() {
    if (!canAct()) return false;
    Carryable* farthest = nullptr;
    for (auto& each : carriedCarryables)
        if (each && (!farthest || sortByDistance(farthest, each))) farthest = each;
    if (farthest) dropCarry(farthest);
    return farthest;
}
bool Tarrow1::dropHold() {
    if (!canAct() || carriedCarryables.empty() || !carriedCarryables[0]) return false;
    dropCarry(carriedCarryables[0]);
    return true;
}

void Tarrow1::onAttached(Carryable* carryable) {
    carryable->dissolveCarryInfluence();
    // Without friction, as loads would get stuck against the rock at each corner.
    carryable->addPhysicsOverride({.creator = this, .linearDamp = 2, .angularDamp = 2, .friction = 0});
    pickupSound->startSound();
    auto line = makeScene<CarryLine>("content/tarrow/carryline/CarryLine");
    if (!line) return;
    line->connect(this, carryable);
    parent()->insert(index(), line); // drawn behind the Tarrow
    carryLines.emplace_back(line);
    carryLineSound->startIfNotPlaying();
}

// A find that stays behind would otherwise be missed only at home.
void Tarrow1::tellOfLoss() const {
    auto view = Level->viewports ? Level->viewports->getViewportContainer(this) : nullptr;
    if (view && view->getPlayerUICanvas()) view->getPlayerUICanvas()->showEventText("level.event.linebroke");
}

void Tarrow1::onDetached(Carryable* carryable) {
    dropSound->startSound();
    if (globalPosition().distanceTo(carryable->globalPosition()) > BROKEN_LENGTH) {
        carryLineBreak->startSound();
        if (carryable->carryableType != "resource") tellOfLoss();
    }
    for (auto& line : carryLines)
        if (line && line->load() == carryable) line->free();
    updateCarryLines();
    if (auto snap = makeScene<CarrylineBreak>(content::CARRYLINE_BREAK)) {
        snap->target = carryable->globalPosition();
        snap->setPosition(globalPosition());
        parent()->add(snap);
    }
}

// ---- the lines ----

void Tarrow1::updateCarryLines() {
    size_t gone =
        std::erase_if(carryLines, [](auto& line) { return !line || line->isDying() || !line->load(); });
    if (gone > 0 && carryLines.empty()) carryLineSound->stop();
}

// The total weight of all loads. Each further load weighs more than the one before; a load with several
// carriers weighs less for each.
double Tarrow1::carryLoad() const {
    double load = 0;
    for (size_t i = 0; i < carriedCarryables.size(); ++i)
        if (Carryable* each = carriedCarryables[i]) load += double(i + 1) / std::max(1, each->carrierCount());
    return load;
}
double Tarrow1::speedUnderLoad() const {
    double share = 1;
    for (auto& each : carriedCarryables)
        if (each) share *= 1 - each->additionalSlowdown / std::max(1, each->carrierCount());
    return share;
}

void Tarrow1::checkCarryLines() {
    double longest = 0;
    for (size_t i = carriedCarryables.size(); i-- > 0;) { // backwards, as some loads leave the list
        Carryable* each = carriedCarryables[i];
        if (!each) continue;
        if (each->independent) {
            if (isPlayedHere()) dropCarry(each);
            continue;
        }
        double length = globalPosition().distanceTo(each->globalPosition());
        longest = std::max(longest, length);
        if (length > maxCarryLineLength && Network->isServer()) dropCarry(each);
    }
    if (longest <= CREAKING_LENGTH) return carryLineStretch->stopIfPlaying();
    double strain = clamp(inverseLerp(CREAKING_LENGTH, maxCarryLineLength, longest), 0, 1);
    carryLineStretch->setAdditionalPitch(ease(strain, 0.6));
    carryLineStretch->startIfNotPlaying();
}

// Pulls the loads softly along their lines. The farther a load is, the more often it gets a jerk, which frees
// it when it is stuck.
void Tarrow1::pullCarryables() const {
    double strength = FIRST_PULL;
    for (auto& each : carriedCarryables) {
        if (!each) continue;
        Vec2 pull = globalPosition() - each->globalPosition();
        pull = pull.normalized() * std::max(0.0, pull.length() - SLACK_LENGTH);
        if (pull.y < 0) pull.y -= float(2 * std::pow(1 + pull.length() / maxCarryLineLength, 4));
        double jerk = (pull.length() - JERKING_LENGTH) / JERKING_RANGE;
        double factor = jerk > 0 && Program::current->random.chance(jerk) ? STRONGEST_JERK_FACTOR * jerk : 1;
        if (each->isSimulatedHere()) each->impulse((pull * strength * factor).limitLength(MOST_IMPULSE));
        strength = std::max(LEAST_PULL, strength * NEXT_PULL_FACTOR);
    }
}

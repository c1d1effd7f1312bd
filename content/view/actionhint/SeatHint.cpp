/*
 * Each update reads the player's seat and reach, feeds the key habit, then decides whether the
 * hint shows, what it says and where it stands. A free seat in focus has precedence over a taken
 * one, so takenSeat() is asked only if the player can't sit down now. The timer and the habit run
 * before the early return, so they go on while the hint is hidden.
 */
#include "content/view/actionhint/SeatHint.h"
#include "content/kolv/station/KolvStation.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/actionhint/ActionHintEntry.h"
#include "engine/core/Text.h"
#include "engine/render/View.h"
#include "engine/ui/Translations.h"
#include "game/CameraBase.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "systems/input/InputSystem.h"

REGISTER(SeatHint, c) {}

void SeatHint::init(Tarrow* player) {
    tarrow = player;
    auto entry = child<ActionHintEntry>("Entry");
    entry->setup("use", "level.hint.seat");
    entry->child<Action>("Action")->updateGlyphs(); // shows the key of this player's device
}

// A seat in reach in which another player sits.
KolvStation* SeatHint::takenSeat() const {
    // Entries may be empty. If several taken stations are in reach, the first in the list wins.
    for (auto& usable : tarrow->usables)
        if (auto station = usable ? as<KolvStation>(usable->parent()) : nullptr)
            if (Tarrow* guest = station->getTarrowInStation(); guest && guest != tarrow) return station;
    return nullptr;
}

void SeatHint::update(double dt, bool mayShow) {
    constexpr Vec2 OVER_DESK{0, -30}, OVER_DOME{0, -100}; // above the dome, so that it covers no Tarrow
    constexpr double NAME_REACH = 60; // distance within which a long name could touch the hint
    constexpr double READING_SECONDS = 6;
    bool sits = tarrow && tarrow->isInsideStation;
    auto desk = tarrow && tarrow->focussedUsable ? as<Node2D>(tarrow->focussedUsable->parent()) : nullptr;
    bool canSit = as<Seat>(desk) && !sits;
    // True only in the frame in which the player sits down, so a long stay counts as one use.
    habit.follow(canSit, sits && !sat, dt);
    sat = sits;
    auto camera = tarrow ? InputSystem->getCamera(tarrow->playerId) : nullptr;
    KolvStation* taken = tarrow && !sits && !canSit ? takenSeat() : nullptr;
    bool isAttacked = tarrow && bool(Data->ofOr(tarrow->teamId, ".monsters.wavepresent", false));
    // While no taken seat is in reach, the exchange isn't run and the timer stays at 0. At one,
    // the start or end of a wave sets it back to 0, so a name that went after 6 seconds appears
    // for another 6.
    bool isNews = !taken || std::exchange(wasAttacked, isAttacked) != isAttacked;
    takenSeconds = isNews ? 0 : takenSeconds + dt;
    // Cleared only after the timer has advanced: the next call finds the seat again and goes on
    // counting, so the name stays away until there is news.
    if (takenSeconds > READING_SECONDS) taken = nullptr;
    // Past the return below, a camera exists and either `taken` or `desk` is set. The code for
    // text and place relies on that.
    setVisible(mayShow && camera && (taken || (canSit && !habit.isKnown())));
    if (!isVisible()) return;
    bool isNeeded = as<KolvStation>(desk) && KolvStation::needsFighter(tarrow->teamId);
    std::string text = isNeeded ? "level.hint.defend" : "level.hint.seat";
    if (taken) {
        desk = taken;
        text = formatted(translated("level.hint.taken"), taken->getTarrowInStation()->playerName);
    }
    child("Entry")->child<Label>("Label")->setText(text);
    child("Entry")->child<Control>("Action")->setVisible(!taken);
    Vec2 place = desk->globalPosition() + (isNeeded || taken ? OVER_DOME : OVER_DESK);
    for (Tarrow* each : Tarrows->getAll()) // the hint stands above the names of players near the seat
        if (auto name = each->descendant<Control>("NameLabel");
            name && name->isVisibleInTree() && std::abs(each->globalPosition().x - place.x) < NAME_REACH)
            place.y = std::min(place.y, name->globalPosition().y);
    Vec2 inView = camera->view().toView(place); // the canvas uses the same units
    Vec2 here = inView / parent()->as2D()->globalTransform().scale();
    // The position is the upper left corner. For its lower middle to be at (100, 80), a hint of 40
    // by 20 goes to (80, 60).
    setPosition((here - Vec2(size().x / 2, size().y)).floor());
}

#include "content/view/actionhint/SeatHint.h"
#include "content/kolv/station/KolvStation.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/actionhint/ActionHintEntry.h"
#include "engine/render/View.h"
#include "game/CameraBase.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "systems/input/InputSystem.h"

REGISTER(SeatHint, c) {}

void SeatHint::init(Tarrow* player) {
    tarrow = player;
    auto entry = child<ActionHintEntry>("Entry");
    entry->child<Action>("Action")->forceKeyboard = true; // shows the key alone, without a mouse button
    entry->setup("use", "level.hint.seat");
    entry->child<Action>("Action")->updateGlyphs(); // shows the key of this player's device
}

void SeatHint::update(double dt, bool mayShow) {
    constexpr Vec2 OVER_DESK{0, -30}, OVER_DOME{0, -100}; // above the dome, so that it covers no Tarrow
    constexpr double NAME_REACH = 60; // distance within which a long name could touch the hint
    auto desk = tarrow && tarrow->focussedUsable ? as<Node2D>(tarrow->focussedUsable->parent()) : nullptr;
    bool canSit = as<Seat>(desk) && !tarrow->isInsideStation;
    bool sits = tarrow && tarrow->isInsideStation;
    habit.follow(canSit, sits && !sat, dt);
    sat = sits;
    auto camera = tarrow ? InputSystem->getCamera(tarrow->playerId) : nullptr;
    setVisible(canSit && mayShow && camera && !habit.isKnown());
    if (!isVisible()) return;
    bool isNeeded = as<KolvStation>(desk) && KolvStation::needsFighter(tarrow->teamId);
    child("Entry")->child<Label>("Label")->setText(isNeeded ? "level.hint.defend" : "level.hint.seat");
    Vec2 place = desk->globalPosition() + (isNeeded ? OVER_DOME : OVER_DESK);
    for (Tarrow* each : Tarrows->getAll()) // the hint stands above the names of players near the seat
        if (auto name = each->descendant<Control>("NameLabel");
            name && name->isVisibleInTree() && std::abs(each->globalPosition().x - place.x) < NAME_REACH)
            place.y = std::min(place.y, name->globalPosition().y);
    Vec2 inView = camera->view().toView(place); // the canvas uses the same units
    Vec2 here = inView / parent()->as2D()->globalTransform().scale();
    setPosition((here - Vec2(size().x / 2, size().y)).floor());
}

#include "content/view/actionhint/ActionHintPopup.h"
#include "content/drop/Drop.h"
#include "content/kolv/Kolv.h"
#include "content/shared/Usable.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/actionhint/ActionHintEntry.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include <algorithm>

REGISTER(ActionHintPopup, c) {}

struct ActionHintPopup::Line {
    // "_pickup" stands for the action of the Tarrow's kind, such as "tarrow1_pickup", and "use" for the key
    // that uses levers and doors.
    std::string action, text;
    bool (*fits)(const Moment& now); // true if the action is possible now
    bool (*done)(const Moment& was, const Moment& now);
};

const std::vector<ActionHintPopup::Line>& ActionHintPopup::lines() {
    constexpr size_t HEAVY_LOAD = 3; // smaller loads hardly slow a Tarrow down
    static const std::vector<Line> ALL{
        {"ui_down", "level.hint.dig", [](auto& now) { return now.isHome && now.load == 0 && !now.isWave; },
         [](auto& was, auto& now) { return was.isHome && !now.isHome; }},
        // A Tarrow in the hatch counts as home, while its load still hangs in the shaft. So the load has to
        // be delivered, too.
        {"ui_up", "level.hint.home", [](auto& now) { return now.treasures > 0; },
         [](auto& was, auto& now) { return now.isHome && was.treasures > 0 && now.treasures == 0; }},
        {"use", "level.hint.use", [](auto& now) { return now.usable != nullptr; },
         // A lever or vault that was just used is still in reach, but can't be used again.
         [](auto& was, auto& now) {
             return was.usable && !now.usable && std::ranges::count(now.inReach, was.usable) > 0;
         }},
        {"_pickup", "options.keybindings.action.tarrow.pickup",
         [](auto& now) { return !now.isHome && now.isNearOre; },
         [](auto& was, auto& now) { return now.load > was.load; }},
        {"_drop", "options.keybindings.action.tarrow.drop",
         [](auto& now) { return !now.isHome && now.load >= HEAVY_LOAD; },
         [](auto& was, auto& now) { return !now.isHome && now.load < was.load; }}};
    return ALL;
}

void ActionHintPopup::init(Tarrow* player) {
    tarrow = player;
    before = now();
    for (auto& hint : std::exchange(hints, {})) hint.entry->free();
    for (auto& line : lines()) {
        std::string action = line.action.starts_with('_') ? player->techId + line.action : line.action;
        if (action != "use" && !input().hasAction(action)) continue;
        auto entry = makeScene<ActionHintEntry>("content/view/actionhint/action_hint_entry");
        // A Tarrow that can't fly gets no key up or down: it walks to the hatch, and climbs home.
        bool walks = action.starts_with("ui_") && bool(traitOf(player->techId, "stands"));
        entry->setup(action, walks && action == "ui_down" ? "level.hint.hatch" : line.text);
        entry->child<Control>("Action")->setVisible(!walks);
        entry->hide();
        child("Container")->add(entry);
        hints.push_back({&line, entry, {}});
    }
}

ActionHintPopup::Moment ActionHintPopup::now() const {
    auto isLoose = [this](auto& each) {
        return each && !each->isCarried() && each->canFocusCarry(tarrow->teamId);
    };
    Moment now{tarrow->getIsInsideKolv(), tarrow->isInsideStation,
               std::ranges::any_of(tarrow->carryables, isLoose), tarrow->carriedCarryables.size(),
               bool(Data->ofOr(tarrow->teamId, ".monsters.wavepresent", false))};
    Kolv* kolv = Level->getKolv(tarrow->teamId);
    for (auto& each : tarrow->carriedCarryables)
        if (auto drop = as<Drop>(each.get()); drop && kolv && kolv->getDropTarget(drop->type))
            ++now.treasures;
    for (auto& each : tarrow->usables) now.inReach.push_back(each.get());
    Usable* focus = tarrow->focussedUsable.get();
    if (focus && !as<Seat>(focus->parent())) now.usable = focus; // seats have a hint of their own
    return now;
}

void ActionHintPopup::update(double dt, bool mayShow) {
    constexpr double LINGER_SECONDS = 1;
    if (!tarrow) return appear(false);
    Moment is = now();
    bool hasLines = false;
    for (auto& hint : hints) {
        bool fits = !is.isSeated && hint.line->fits(is);
        hint.habit.follow(fits, hint.line->done(before, is), dt);
        hint.lingers = fits ? LINGER_SECONDS : hint.lingers - dt;
        bool shown = hint.lingers > 0 && !hint.habit.isKnown();
        hint.entry->setVisible(shown);
        hasLines |= shown;
    }
    before = is;
    appear(hasLines && mayShow && !is.isSeated);
}

void ActionHintPopup::appear(bool wanted) {
    if (wanted == isVisible()) return;
    if (fading) fading->kill();
    setVisible(wanted);
    setOpacity(0);
    if (wanted) fading = &tween().wait(1).to(this, "opacity", 1.0, 0.3).ease(Easing::Cubic, Way::Out);
}

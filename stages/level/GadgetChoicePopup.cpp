/*
 * Lays out a card for each offer, links them for the focus and sends on one choice or reroll at a
 * time. onOffersGenerated() stores the offers; deal() builds the cards at once, or from onReady()
 * if the popup isn't in the tree yet. select() and reroll() go through only when `animationDone`
 * is true and `choice` accepts a new question, which stays open until chooseAgain() or new offers
 * end it. moveIn(), moveOut() and settle() control `animationDone` and share `isIn`.
 */
#include "stages/level/GadgetChoicePopup.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/Translations.h"
#include "game/Tarrows.h"
#include "stages/level/GadgetChoice.h"
#include "systems/Const.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(GadgetChoicePopup, c) {}

namespace {
constexpr double SLIDE_IN_SECONDS = 0.6, SLIDE_OUT_SECONDS = 0.3, INPUT_PAUSE_SECONDS = 0.4;
constexpr double CARD_WIDTH = 640, NARROW_CARD_WIDTH = 584;
} // namespace

void GadgetChoicePopup::onBuilt() {
    grid = descendant<GridBox>("Gadgets");
    rerollButton = descendant<Button>("RerollButton");
    rerollButton->pressed.connect(this, &GadgetChoicePopup::reroll);
    rerollButton->gotFocus.connect(this, [] { Audio->sound("gui_move"); });
}
void GadgetChoicePopup::onReady() {
    deal();
    // Water pays for rerolls, so each change of the team's stock must update the button.
    Data->follow(this, teamId + ".inventory.water", &GadgetChoicePopup::showReroll);
    Style->init(this);
    setPosition(outside());
}

// Rounds down to whole pixels: 1281 in a width of 1920 leaves 639, half of which is 319.5, so x
// becomes 319.
Vec2 GadgetChoicePopup::shownPlace() const { return ((outerSize() - size()) / 2).floor(); }

// Adapts to the number of views, as players may join or leave.
void GadgetChoicePopup::frame(double) {
    if (isSmall() == isBrief) return;
    // deal() frees the old cards, so the focused offer is remembered by its id and looked up among
    // the new ones.
    auto chosen = focused();
    std::string id = chosen ? chosen->gadgetId : "";
    deal();
    auto same = std::ranges::find(panels, id, &GadgetChoice::gadgetId);
    if (same != panels.end()) InputSystem->grabFocus(*same);
}
bool GadgetChoicePopup::isSmall() const { return Tarrows->isSplitScreen && Tarrows->isLocalMultiplayer(); }

// ---- what is offered ----

void GadgetChoicePopup::onOffersGenerated(const OfferSet& offers) {
    shown = offers;
    // New offers are also the answer to a reroll, so the open question ends here.
    choice.end();
    if (!isInTree()) return; // the layout needs the size of the view
    deal();
    settle(INPUT_PAUSE_SECONDS);
    focus();
}

void GadgetChoicePopup::deal() {
    // The list is emptied before the cards are freed, so that nothing running meanwhile finds a
    // dead card in it.
    for (auto panel : std::exchange(panels, {})) panel->freeNow();
    isBrief = isSmall();
    size_t count = shown.ids.size();
    // Two or four offers stand in 2 columns; three, five or six in 3. Small views have 2 whatever
    // the count.
    grid->setColumns(isBrief || (count % 2 == 0 && count <= 4) ? 2 : 3);
    for (auto& id : shown.ids) {
        auto panel = grid->add(makeScene<GadgetChoice>("stages/level/GadgetChoice"));
        panel->setMinSize({isBrief || grid->columns() == 3 ? NARROW_CARD_WIDTH : CARD_WIDTH, 0});
        panel->fill(shown.type, id, teamId);
        panel->selected.connect(this, [this, panel] { select(panel); });
        panel->gotFocus.connect(this, [this, panel] {
            Audio->sound("gui_move");
            explain(panel);
        });
        panels.push_back(panel);
    }
    bool isCore = shown.type == Const::POWERCORE, isRelic = shown.type == Const::RELIC;
    descendant<Label>("TitleLabel")
        ->setText(isRelic  ? "level.corruptionchoice.title"
                  : isCore ? "level.supplementchoice.title"
                           : "level.gadgetchoice.title");
    // Use the height of the longest description, so that the popup never changes its size.
    auto details = descendant<Control>("Details");
    // Drops the height that was reserved for the former offers before measuring anew.
    details->setMinSize({});
    details->setVisible(isBrief);
    double highest = 0, width = NARROW_CARD_WIDTH * 2;
    // Each text is put into the details in turn and measured at the width of two narrow cards.
    // With large cards the loop gets an empty list and `highest` stays 0. Afterwards the details
    // hold the last offer's text, so the first is put back below.
    for (auto panel : isBrief ? panels : decltype(panels)()) {
        explain(panel);
        highest = std::max(highest, double(details->leastSize(width).y));
        panel->showBriefly();
    }
    details->setMinSize({0, highest});
    if (isBrief && !panels.empty()) explain(panels.front());
    showReroll();
    Style->init(this);
}

void GadgetChoicePopup::explain(const GadgetChoice* panel) {
    auto details = descendant("Details");
    for (auto name : DETAIL_LABELS) {
        auto text = panel->descendant<Label>(name)->text();
        auto label = details->descendant<Label>(name);
        label->setText(text);
        label->setVisible(!text.empty());
    }
}

// Water counts only without free rerolls: with one left, the button works even at 0 water. Ends by
// linking the cards again, as `canReroll` decides whether the focus can go down to the button.
void GadgetChoicePopup::showReroll() {
    rerollButton->setVisible(shown.canReroll);
    bool isFree = shown.freeRerolls > 0;
    rerollButton->setText(
        isFree ? filled(translated("level.supplementchoice.reroll.free"), {{"count", shown.freeRerolls}})
               : translated("level.supplementchoice.reroll"));
    rerollButton->setIcon(isFree ? Shared<Texture>() : Texture::load("content/icons/icon_water"));
    rerollButton->setDisabled(!isFree && Data->getInventory("water", teamId) <= 0);
    linkNeighbours();
}

void GadgetChoicePopup::disableChoicesForSlots(const Ids& available) {
    bool hadFocus = false;
    for (auto panel : panels) {
        if (panel->gadgetId == SAND_OFFER || holds(available, panel->gadgetId)) continue;
        // Must be read before disable(), which makes the card unable to hold the focus.
        hadFocus |= panel->hasFocus();
        panel->disable();
    }
    auto isShown = [this](auto& id) { return holds(shown.ids, id); };
    // Once all available offers are already on cards, a reroll has nothing new to bring. With a, b
    // and c shown and only a and b available, it is switched off. The `&=` never switches it on
    // again.
    shown.canReroll &= !std::ranges::all_of(available, isShown);
    showReroll();
    if (!hadFocus) return;
    settle(INPUT_PAUSE_SECONDS); // for a moment ignores presses, as they were meant for the former offer
    focus();
}

// ---- the focus ----

GadgetChoice* GadgetChoicePopup::focused() const {
    auto found = std::ranges::find_if(panels, [](auto panel) { return panel->hasFocus(); });
    return found == panels.end() ? nullptr : *found;
}
// Prefers the card that had the focus when the popup slid out, unless it was disabled since;
// otherwise takes the first open one. The memory serves once and is then cleared.
void GadgetChoicePopup::focus() {
    auto open = std::ranges::find(panels, false, &GadgetChoice::disabled);
    if (lastFocus && lastFocus->focusable)
        InputSystem->grabFocus(lastFocus);
    else if (open != panels.end())
        InputSystem->grabFocus(*open);
    lastFocus = nullptr;
}

void GadgetChoicePopup::linkNeighbours() {
    int columns = grid->columns(), count = int(panels.size());
    // Walks from `at` in steps, skipping disabled cards, and gives null once it leaves the range
    // from `first` to `last`.
    auto openFrom = [&](int at, int step, int first, int last) -> Control* {
        for (int i = at + step; i >= first && i <= last; i += step)
            if (!panels[size_t(i)]->disabled) return panels[size_t(i)];
        return nullptr;
    };
    Control* lowest = nullptr;
    for (int i = 0; i < count; ++i) {
        GadgetChoice* panel = panels[size_t(i)];
        // With 3 columns and 5 cards, card 4 has its row at 3 and its end at 4: left leads to 3,
        // right stays, and up leads to 1.
        int row = i / columns * columns, end = std::min(row + columns, count) - 1;
        auto orStay = [panel](Control* next) { return next ? next : panel; };
        panel->focusLeft = orStay(openFrom(i, -1, row, end));
        panel->focusRight = orStay(openFrom(i, 1, row, end));
        panel->focusUp = orStay(openFrom(i, -columns, 0, count - 1));
        // In the same grid, card 2 looks for 5, which doesn't exist. The search then runs
        // backwards from 4 to 3 and takes the first open card.
        Control* below = openFrom(i, columns, 0, count - 1);
        // the last row may be shorter: the focus goes to its last panel
        if (!below && end + 1 < count) below = openFrom(count, -1, end + 1, count - 1);
        panel->focusDown = below ? below : shown.canReroll ? rerollButton : static_cast<Control*>(panel);
        // Ends as the last open card, the target for going up from the reroll button.
        if (!panel->disabled) lowest = panel;
    }
    rerollButton->focusUp = lowest;
    rerollButton->focusLeft = rerollButton->focusRight = rerollButton->focusDown = rerollButton;
}

// ---- the choice ----

void GadgetChoicePopup::choose() {
    if (rerollButton->hasFocus())
        reroll();
    else if (auto panel = focused())
        select(panel);
    else
        focus(); // the pointer may have moved the focus away from the offers
}
void GadgetChoicePopup::select(GadgetChoice* panel) {
    // The question is asked last, so that a press during the animation doesn't open one.
    if (!animationDone || !choice.ask(*this)) return;
    panel->showChosen();
    chosen(panel->gadgetId);
}
void GadgetChoicePopup::reroll() {
    if (!animationDone || rerollButton->isDisabled() || !choice.ask(*this)) return;
    Audio->sound("gui_select");
    rerolled();
}

// ---- sliding in and out ----

void GadgetChoicePopup::settle(double seconds) {
    animationDone = false;
    // Takes `isIn` rather than true: if the popup has slid out meanwhile, it stays locked.
    after(seconds, [this] { animationDone = isIn; });
}
void GadgetChoicePopup::moveIn() {
    if (std::exchange(isIn, true)) return;
    slideTo(shownPlace(), SLIDE_IN_SECONDS, Way::Out);
    settle(SLIDE_IN_SECONDS + 0.1);
}
void GadgetChoicePopup::moveOut(bool forGood) {
    if (std::exchange(isIn, false)) {
        animationDone = false;
        // The card must be remembered before it gives up the focus, as focused() can't find it
        // afterwards.
        if (auto panel = focused()) lastFocus = panel, panel->releaseFocus();
        rerollButton->releaseFocus();
        auto& slide = slideTo({position().x, outerSize().y}, SLIDE_OUT_SECONDS, Way::In);
        if (forGood) slide.call([this] { free(); });
    } else if (forGood)
        free();
}

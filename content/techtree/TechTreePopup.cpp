/*
 * Shows the upgrade tree in a popup that slides up from below its parent, with the stock and the
 * details of the focussed upgrade. The ids and ignored roots must be set before `onReady`, which
 * builds the tree and starts to follow the stock. After that `moveIn` opens the popup, and
 * `moveOut` closes and frees it. When the tree reports a focussed panel, `onTechTreeTechFocussed`
 * refills title, description, rows and costs; a change of stock renews the costs and the prices in
 * the tree. `isIn` and `animationDone` decide whether a purchase is let through.
 */
#include "content/techtree/TechTreePopup.h"
#include "content/tarrow/Tarrow.h"
#include "content/techtree/InPlay.h"
#include "content/techtree/TechPanel.h"
#include "content/techtree/TechTexts.h"
#include "content/techtree/TechTree.h"
#include "engine/scene/Tween.h"
#include "engine/ui/RichText.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/style/Style.h"

REGISTER(TechTreePopup, c) {}

namespace {
constexpr double SLIDE_SECONDS = 0.3, KEYS_BUY_AFTER_SECONDS = 0.4, FREE_AFTER_SECONDS = 0.5;
constexpr double SHARE_OF_VIEW = 0.97;
constexpr int64_t MOST_SHOWN_AMOUNT = 999;
const struct {
    std::string id, label;
} RESOURCES[] = {{"iron", "LabelIron"}, {"water", "LabelWater"}, {"sand", "LabelSand"}};
const std::string COMMON = "content/techtree/common/",
                  HIGHLIGHTED = "gui/fontsettings/NormalFontSettingsHighlighted";

void setFontColour(Label* label, const Colour& colour) {
    auto font = label->look("font").font();
    // This is called for each resource whenever the stock changes; an equal colour leaves the look
    // untouched.
    if (font->colour == colour) return;
    font.own().colour = colour;
    label->setLook("font", font);
}
} // namespace

void TechTreePopup::onBuilt() {
    join("locale");
    join("techtree");
    join("gamepadListeners");
    techTree = descendant<TechTree>("TechTree");
    bonusSection = descendant("BonusSection");
    techTree->techFocussed.connect(this, &TechTreePopup::onTechTreeTechFocussed);
    techTree->refused.connect(this, &TechTreePopup::flashMissing);
    hide();
}

// The y at which the popup lies just below the view; its open place is this minus its own height.
// In a view 1000 high, a popup with its least height of 970 rests at 1000 when closed and at 30
// when open.
double TechTreePopup::hiddenHeight() const {
    auto place = as<Control>(parent());
    return place ? place->size().y : size().y;
}

// Adapts to the size of its view, which grows when another player leaves.
void TechTreePopup::fit() {
    setMinSize({0, hiddenHeight() * SHARE_OF_VIEW});
    // During the slide the tween sets the position, so it is corrected only once the popup is in
    // place.
    if (animationDone && isIn) setPosition({position().x, hiddenHeight() - size().y});
}

void TechTreePopup::onReady() {
    fit();
    resized.connect(this, &TechTreePopup::fit);
    if (auto place = as<Control>(parent())) place->resized.connect(this, &TechTreePopup::fit);
    setPosition({position().x, hiddenHeight()});
    techTree->build(teamId, playerId, rootsToIgnore);
    Style->init(this);
    // Read after `Style->init`, so that it is the styled colour, and before the stock is followed,
    // since `showStock` leads to `updateCostLabels`, which paints with it.
    defaultFontColor = descendant<Label>("LabelIronCost")->look("font").font()->colour;
    for (auto& [id, label] : RESOURCES)
        Data->follow(this, teamId + ".inventory." + id, &TechTreePopup::showStock, label);
    Data->follow(this, teamId + ".monsters.wavepresent", &TechTreePopup::showAlarm);
    onInputMethodChanged();
}

void TechTreePopup::onInputMethodChanged() {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    bool hasMouse = tarrow && !Options->useGamepad(tarrow->deviceId) && Options->useMouseMenus;
    descendant<Control>("Click")->setVisible(hasMouse);
}

// The tree covers the whole view, so it has to tell of a wave itself.
void TechTreePopup::showAlarm(bool isAttacked) {
    descendant<Control>("Alarm")->setVisible(isAttacked);
    for (auto part : {"Title", "Keys"}) descendant<Control>(part)->setVisible(!isAttacked);
}

void TechTreePopup::showStock(std::string label, int64_t amount) {
    // The limits apply to the display only: a stock of 1200 reads 999, while costs are compared
    // with the real amount.
    descendant<Label>(label)->setText(std::to_string(std::clamp<int64_t>(amount, 0, MOST_SHOWN_AMOUNT)));
    updateCostLabels();
    techTree->updatePrices();
}

// Lets the stock of the missing resources flash.
void TechTreePopup::flashMissing(TechPanel* panel) {
    constexpr double FLASH_SECONDS = 0.9;
    auto found = GameWorld->upgrades.find(panel->techId);
    for (auto& [id, name] : RESOURCES) {
        int* cost = found ? (*found)->costOf(id) : nullptr;
        if (!cost || Data->getInventory(id, teamId) >= *cost) continue;
        auto label = descendant<Label>(name);
        // The names run in parallel: "LabelIron" becomes "IconIron".
        auto icon = descendant<Picture>("Icon" + name.substr(std::string("Label").size()));
        setFontColour(label, Style->FONT_COLOR_WARNING);
        icon->tween()
            .fromTo(icon, "scale", Vec2::ONE * 1.8, Vec2::ONE, FLASH_SECONDS)
            .ease(Easing::Elastic, Way::Out);
        label->tween().wait(FLASH_SECONDS).call([this, label] { setFontColour(label, defaultFontColor); });
    }
}

// ---- opening and closing ----

void TechTreePopup::moveIn() {
    // A second call while the popup is open changes nothing, so the slide isn't started twice.
    if (std::exchange(isIn, true)) return;
    show();
    animationDone = false;
    tween().to(this, "position:y", hiddenHeight() - size().y, SLIDE_SECONDS).ease(Easing::Cubic, Way::Out);
    // The wait of 0.4 seconds is longer than the slide of 0.3, so buying and `fit` start after the
    // popup has arrived.
    after(KEYS_BUY_AFTER_SECONDS, [this] { animationDone = true; });
}
void TechTreePopup::moveOut() {
    // Does nothing unless the popup is open, so one that was never opened isn't freed here.
    // Clearing `isIn` at once also stops purchases and updates of the details during the slide;
    // the popup is freed after 0.5 seconds, when the slide of 0.3 is over.
    if (!std::exchange(isIn, false)) return;
    Data->localEvent(playerId + ".kolv.potentialrepair", 0, 0);
    tween().to(this, "position:y", hiddenHeight(), SLIDE_SECONDS).ease(Easing::Cubic, Way::In);
    after(FREE_AFTER_SECONDS, [this] { free(); });
    if (focussedPanel) focussedPanel->releaseFocus();
    focussedPanel = nullptr;
}
void TechTreePopup::focus() { techTree->focus(); }
void TechTreePopup::setFocussedTechPanel(TechPanel* panel) { focussedPanel = panel; }

// ---- the chosen upgrade ----

void TechTreePopup::buyUpgrade() {
    if (!animationDone || !isIn) return;
    techTree->buyCurrentUpgrade();
    updateCostLabels();
}

void TechTreePopup::onTechTreeTechFocussed(TechPanel* panel) {
    // A focus reported while the popup is closed is dropped, so `moveIn` has to come before
    // `focus` for the details to be filled.
    if (!isIn) return;
    auto upgrade = GameWorld->upgrades.find(panel->techId);
    descendant<Label>("TechTitle")->setText(upgrade ? panel->title() : "");
    descendant<Label>("TechDescription")->setText(upgrade ? inPlay(panel->explanationBb(), **upgrade) : "");
    while (!bonusSection->children().empty()) bonusSection->children()[0]->freeNow();
    for (auto& row : TechTexts(panel->track->techs, teamId, playerId).rowsOf(panel->techId)) addRow(row);
    // Must be set before the costs are updated, as `updateCostLabels` reads the upgrade from it.
    // It also lets `onLocaleChanged` fill in the same details again.
    focussedPanel = panel;
    updateCostLabels();
}

void TechTreePopup::onLocaleChanged() {
    if (focussedPanel) onTechTreeTechFocussed(focussedPanel);
}

// Adds a row with a marker, the text, the value before, an arrow, and the value after.
void TechTreePopup::addRow(const PropertyRow& row) {
    auto picture = [&](const std::string& name) {
        auto made = make<Picture>();
        if (!name.empty()) made->setPicture(Texture::load(COMMON + name));
        made->setZoom(1);
        made->setAlign(Align::Centre);
        return made;
    };
    auto label = [&](Label* made, const std::string& text, Align align) {
        // The text is already translated and must not be looked up a second time.
        made->setTranslates(false);
        made->setText(text);
        made->setTextAlign(align);
        if (row.isNew) made->setLook("font", Value(HIGHLIGHTED));
        return made;
    };
    auto text = label(make<RichText>(), GameWorld->iconify(row.text), Align::Begin);
    text->setWraps(true);
    text->setExpand({1, 0});
    // A row adds five cells in any case: without a value before, the label and the arrow picture
    // are empty, so the number of cells per row stays the same.
    for (Control* cell : std::initializer_list<Control*>{
             picture(row.isNew ? "star" : "dot"), text, label(make<Label>(), row.before, Align::End),
             picture(row.before.empty() ? "" : "change-icon"), label(make<Label>(), row.after, Align::End)}) {
        bonusSection->add(cell);
        Style->init(cell);
    }
}

void TechTreePopup::updateCostLabels() {
    // With no panel or no record, the costs are emptied and their icons hidden.
    auto found = focussedPanel ? GameWorld->upgrades.find(focussedPanel->techId) : nullptr;
    for (auto& [id, name] : RESOURCES) {
        auto label = descendant<Label>(name + "Cost");
        int* cost = found ? (*found)->costOf(id) : nullptr;
        label->setText(cost ? std::to_string(*cost) : "");
        descendant<Control>(name + "CostIcon")->setVisible(cost);
        // An upgrade that can't be bought again keeps the normal colour, however low the stock is.
        // For the others, a stock equal to the cost is enough.
        bool isDone = found && holds(GameWorld->boughtUpgrades, (*found)->id) && !isRepeatable(**found);
        bool isTooDear = cost && !isDone && Data->getInventory(id, teamId) < *cost;
        setFontColour(label, isTooDear ? Style->FONT_COLOR_WARNING : defaultFontColor);
    }
}

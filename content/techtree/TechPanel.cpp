/*
 * Shows an upgrade as icon, frame and price, and keeps them in step with what the team owns and
 * can pay. `build` sets the ids, the icon and the empty price labels, then calls `updateState`,
 * which works out `state` from the game world and derives frame and price from it. That method has
 * to run again after changes to upgrades, while `updatePrice` is enough for a changed stock.
 * Focus, purchase and refusal only play effects, and the warning about locks changes the look but
 * not `state`.
 */
#include "content/techtree/TechPanel.h"
#include "content/techtree/TechTexts.h"
#include "content/techtree/techtrack/TechTrack.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Timeline.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/loadout/LoadoutTarrow.h"
#include "systems/audio/Audio.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/style/Style.h"

REGISTER(TechPanel, c) {}

namespace {
const std::string PANELS = "content/techtree/panels/";
constexpr float ROOT_ICON_SIZE = 72;
constexpr double SHAKE_DISTANCE = 8;
// A focussed panel grows to 1.3 times its size, so it has to be drawn over its neighbours.
constexpr int OVER_LINES = 2, OVER_NEIGHBOURS = 3;
} // namespace

void TechPanel::onBuilt() {
    icon = child<Picture>("Icon");
    selected = child<Picture>("SelectedPanel");
    lockIcon = child<Picture>("lockIcon");
    iconUnlock = child<Picture>("IconUnlock");
    shine = child<Picture>("Shine");
    costs = child<Control>("Costs");
    repetitions = child<Label>("RepetitionCountLabel");
    animation = child<Timeline>("AnimationPlayer");
    gotFocus.connect(this, &TechPanel::focusEntered);
    lostFocus.connect(this, &TechPanel::focusLost);
    // Pointing at a panel gives it the focus, so mouse and keys share `focusEntered`.
    pointerEntered.connect(this, [this] { InputSystem->grabFocus(this); });
}

// Looked up anew on each call, and null if the id is unknown.
const Upgrade* TechPanel::record() const {
    auto found = GameWorld->upgrades.find(techId);
    return found ? found->get() : nullptr;
}

// Needs a known `techId`, as the record isn't tested here; the same goes for `title` and
// `explanationBb`. An empty field counts as missing.
std::string TechPanel::fieldOr(const char* name, const std::string& otherwise) const {
    std::string text = record()->more.get(name).text();
    return text.empty() ? otherwise : text;
}
std::string TechPanel::title() const {
    return translated(fieldOr("overwriteTitleKey", "upgrades." + visualTechId + ".title"));
}
std::string TechPanel::explanationBb() const {
    // The description can come from another upgrade than the title and icon. A text with a key of
    // its own replaces it and doesn't pass through `iconify`.
    std::string described(plainOf(fieldOr("shadowing-desc", visualTechId))),
        own = fieldOr("overwriteDescKey", "");
    return own.empty() ? GameWorld->iconify(translated("upgrades." + described + ".desc")) : translated(own);
}

void TechPanel::build(const std::string& id, int tier) {
    techId = id;
    auto record = this->record();
    if (!record) return;
    // Has to come before the icon and `wearColour`, which both build their paths from it.
    visualTechId = plainOf(fieldOr("shadowing", id));
    icon->setPicture(Data->loadIconOrFallback("content/icons/" + visualTechId));
    if (record->type == "tarrow") wearColour();
    if (tier == 1) {
        state = INITIAL;
        icon->setMinSize(Vec2::ONE * ROOT_ICON_SIZE);
        icon->setAlign(Align::Centre);
        icon->setMargins({});
        costs->hide();
        showAs("big", "big_focus");
    } else
        showCosts(*record);
    updateState();
    focusLost();
}

// Gives the icon of a Tarrow the colour that its player sees in the mine.
void TechPanel::wearColour() {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (!tarrow || !tarrow->tarrowSprite || !tarrow->tarrowSprite->frames()) return;
    const std::string& look = tarrow->tarrowSprite->frames()->texture->path(); // "...-skin0-color2"
    // A look that ends in "-skin0-color2" yields "color2", so the icon is the one with "_color2"
    // after its id. If there is none, the usual icon stays.
    std::string coloured = "content/icons/" + visualTechId + "_" + look.substr(look.rfind('-') + 1);
    if (Texture::exists(coloured)) icon->setPicture(Texture::load(coloured));
}

void TechPanel::showCosts(const Upgrade& record) {
    for (auto& [resource, amount] : record.cost) {
        auto label = costs->add(make<Label>());
        label->setTranslates(false);
        label->setLook("font", Value("gui/fontsettings/NumbersFontSettings"));
        label->setTextAlign(Align::End);
        label->setExpand({1, 0});
        // The label is still empty. `updateState` has to fill in the amount before `updatePrice`
        // reads it as a number.
        costLabels[resource] = label;
        auto sign = costs->add(make<Picture>());
        sign->setPicture(Texture::load("content/icons/icon_" + resource));
        sign->setZoom(2);
        sign->setAlign(Align::Centre);
    }
}

// ---- the state of the upgrade ----

// True if the team has bought it, or if any player has fitted this supplement.
bool TechPanel::isBought() const {
    if (holds(GameWorld->boughtUpgrades, techId)) return true;
    auto record = this->record();
    return record && record->type == "supplement" && Level->loadout &&
           std::ranges::any_of(Level->loadout->tarrows, [&](auto& tarrow) {
               // A fitted supplement is listed under the player's id, a dot and the plain id, so
               // each player in the loadout is tried.
               return holds(GameWorld->boughtUpgrades, tarrow->playerId + "." + std::string(plainOf(techId)));
           });
}
TechPanel::State TechPanel::currentState() const {
    auto record = this->record();
    // The order of the tests matters. The first panel of a row stays INITIAL for good, a lock
    // outranks a purchase, and a repeatable upgrade that was bought goes on to the last test, so
    // that it can be offered again.
    if (state == INITIAL) return INITIAL;
    if (holds(GameWorld->lockedUpgrades, techId)) return LOCKED;
    if (isBought() && !(record && isRepeatable(*record))) return BOUGHT;
    return record && GameWorld->isUpgradeAddable(techId) ? AVAILABLE : UNAVAILABLE;
}

void TechPanel::updateState() {
    auto record = this->record();
    int left = record && !record->repeatable.empty() ? repetitionsLeft(*record) : 0;
    repetitions->setText(std::to_string(left));
    repetitions->setVisible(left > 0);
    // The amounts are read from the record on every update, so a changed price shows up. Resources
    // without a label are passed over.
    if (record)
        for (auto& [resource, amount] : record->cost)
            if (auto label = costLabels.find(resource); label != costLabels.end())
                label->second->setText(std::to_string(amount));
    state = currentState();
    if (state == INITIAL) return;
    if (!hasFocus()) focusLost();
    if (state == LOCKED) endWarning(); // a locked upgrade shows no warning
    bool hasPrice = state == UNAVAILABLE || state == AVAILABLE;
    costs->setVisible(hasPrice);
    icon->setAlign(hasPrice ? Align::Begin : Align::Centre, Align::Centre);
    std::string name = pictureName(record);
    // The focus rim depends only on the part before the first underscore: "one_reload_extra_dark"
    // gets "one_focus".
    showAs(name, name.substr(0, name.find('_')) + "_focus");
    updatePrice();
}

void TechPanel::updatePrice() {
    bool canPay = state == AVAILABLE;
    for (auto& [resource, label] : costLabels) {
        // Compares the stock with the number on the label, so each text in `costLabels` has to be
        // a whole number.
        bool isShort = Data->getInventory(resource, teamId) < std::stoi(label->text());
        isShort ? label->setLook("colour", Value("#CB4548")) : label->clearLook("colour");
        // One missing resource is enough to turn off the shine. The loop still goes on, as each
        // label needs its own colour.
        canPay &= !isShort;
    }
    shine->setVisible(canPay);
}

std::string TechPanel::pictureName(const Upgrade* record) const {
    if (state == BOUGHT || state == LOCKED) {
        bool isSupplement = Data->supplements.find(techId) || Data->supplements.find(plainOf(techId));
        return std::string(isSupplement ? "square" : "zero") + (state == BOUGHT ? "_bright" : "_dark");
    }
    // Only a price in exactly one resource gives "one". Everything else, even no price at all,
    // gives "two".
    std::string name = record && record->cost.size() == 1 ? "one" : "two";
    if (record && isRepeatable(*record)) name += repetitionsLeft(*record) > 0 ? "_reload_extra" : "_reload";
    return name + (state == AVAILABLE ? "_bright" : "_dark");
}
void TechPanel::showAs(const std::string& name, const std::string& focusName) {
    // `exchange` stores the new name and returns the old one, so an unchanged frame loads nothing.
    // The rims are skipped as well, so a name must always come with the same `focusName`.
    if (std::exchange(shownName, name) == name) return;
    setPicture(Texture::load(PANELS + name));
    for (auto rim : {selected, shine}) rim->setPicture(Texture::load(PANELS + focusName));
}

// ---- the focus ----

void TechPanel::focusEntered() {
    Audio->sound("tech_hover");
    // A tween that still runs would fight the new one over the scale.
    if (growth) growth->kill();
    growth = &tween()
                  .fromTo(this, "scale", Vec2::ONE, Vec2::ONE * RECT_SCALE_ON_HOVER, 0.2)
                  .ease(Easing::Sine, Way::Out);
    setDrawOrder(OVER_NEIGHBOURS);
    selected->show();
    Data->localEvent(playerId + ".kolv.potentialrepair", 0, repairOf());
}
void TechPanel::focusLost() {
    Audio->ignoreNextHover();
    if (growth) growth->kill();
    // The killed tween may have stopped halfway, so the scale is set back directly.
    setScale(Vec2::ONE);
    setDrawOrder(OVER_LINES);
    selected->hide();
}

double TechPanel::repairOf() const {
    double sum = 0;
    if (auto record = this->record())
        for (auto& change : record->propertychanges) {
            if (change.key.find("kolv.baserepair") != change.key.npos) sum += change.value.real();
            if (change.key.find("kolv.healthfractionrepair") != change.key.npos)
                sum += change.value.real() * Data->real(teamId, ".kolv.maxhealth");
        }
    return sum;
}

// ---- animations and warnings ----

void TechPanel::upgrade() {
    // Copied at the moment of the purchase, so that it also has the player's colour if the icon
    // wears one.
    iconUnlock->setPicture(icon->picture());
    // `iconUnlock` is a copy of the icon that grows and fades. It starts at the icon's place.
    iconUnlock->setAlign(costs->isVisible() ? Align::Begin : Align::Centre, Align::Centre);
    iconUnlock->show();
    iconUnlock->tween()
        .fromTo(iconUnlock, "opacity", 1.0, 0.0, 2.3)
        .ease(Easing::Expo, Way::Out)
        .withIt()
        .fromTo(iconUnlock, "scale", Vec2::ONE, Vec2::ONE * 3.5, 2.3)
        .ease(Easing::Expo, Way::Out)
        .call([this] { iconUnlock->hide(); });
}

void TechPanel::error() {
    Audio->sound("gui_err");
    // The resting place is stored only when no shake is running. During a shake `position()` is
    // off the mark, and storing it would let the panel drift with each refusal.
    if (shake && !shake->isOver())
        shake->kill();
    else
        restingPosition = position();
    Vec2 aside = position() - Vec2(SHAKE_DISTANCE, 0);
    shake = &tween().fromTo(this, "position", aside, restingPosition, 0.5).ease(Easing::Elastic, Way::Out);
}

void TechPanel::showLockGroup() {
    lockIcon->show();
    animation->play("afraid");
    icon->hide();
    // Only the plain bright frames turn dark; those of repeatable upgrades stay. `state` is
    // untouched, so `updateState` can bring back the right frame afterwards.
    for (std::string kind : {"two", "one"})
        if (shownName == kind + "_bright") showAs(kind + "_dark", kind + "_focus");
}
void TechPanel::hideLockGroup() {
    endWarning();
    updateState();
}
void TechPanel::endWarning() {
    // `updateState` calls this for each locked panel, so without a warning on show nothing may
    // happen, or "calm" would play each time.
    if (!lockIcon->isVisible()) return;
    icon->show();
    lockIcon->hide();
    animation->play("calm");
}

void TechPanel::setAnalytics(int count) {
    while (!costs->children().empty()) costs->children()[0]->freeNow();
    // The labels were freed with the other children. Their pointers have to go too, before
    // `updateState` or `updatePrice` walks through the map again.
    costLabels.clear();
    lockIcon->hide();
    auto label = costs->add(make<Label>());
    label->join("unstyled");
    label->setTranslates(false);
    label->setText(std::to_string(count));
}

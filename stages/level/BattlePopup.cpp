#include "stages/level/BattlePopup.h"
#include "content/hud/Hud.h"
#include "content/kolv/Battle.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/scene/Tween.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "game/Tarrows.h"
#include "gui/buttons/Action.h"
#include "systems/data/Data.h"
#include "systems/style/Style.h"

REGISTER(BattlePopup, c) {}

void BattlePopup::onBuilt() { join("gamepadListeners"); }

void BattlePopup::init(const std::string& kolvId, const std::string& team, int device) {
    for (auto glyph : {"ActionSpecial", "ActionShoot"}) descendant<Action>(glyph)->kolvId = kolvId;
    auto kolv = Data->find(Data->gadgets, kolvId);
    primaryWeaponId = kolv ? kolv->more.get("primaryweapon", "") : "";
    teamId = team;
    deviceId = device;
}

void BattlePopup::onReady() {
    onInputMethodChanged();
    showMoveHints();
    Data->follow(this, teamId + ".monsters.wavepresent", &BattlePopup::followWave);
    if (auto view = as<Control>(parent())) view->resized.connect(this, &BattlePopup::placeHints);
    // The popup may become wider later, when a hint shows a key beside its mouse button.
    resized.connect(this, &BattlePopup::placeHints);
    Style->init(this);
}

// ---- the hints ----

// Hides the keys for aiming if the player aims with the mouse, or if the weapon aims by itself.
void BattlePopup::onInputMethodChanged() {
    bool byMouse = Options->useMouseKolvGameplay && !Options->useGamepad(deviceId) &&
                   (primaryWeaponId != "sword" || Options->swordSliceWithMouse);
    descendant<Control>("MoveContainer")->setVisible(!byMouse && primaryWeaponId != "turrets");
}

void BattlePopup::showMoveHints() {
    bool sideways =
        primaryWeaponId == "laser" || primaryWeaponId == "sword" || primaryWeaponId == "artillery";
    auto setVisible = [this](auto name, bool visible) { descendant<Control>(name)->setVisible(visible); };
    for (auto name : {"ActionWeaponMoveUp", "ActionWeaponMoveDown"}) setVisible(name, !sideways);
    for (auto name : {"ActionWeaponMoveLeft", "ActionWeaponMoveRight"})
        setVisible(name, sideways || primaryWeaponId == "tesla");
}

void BattlePopup::showHint(std::string_view container, std::string_view label, const std::string& text) {
    auto row = descendant<Control>(container);
    row->setVisible(!text.empty());
    row->child<Label>(label)->setText(text);
}

// One key may trigger several abilities: "Rocket + Shockwave".
std::string BattlePopup::abilities(const std::string& number) const {
    std::string names;
    tree().each<BattleAbility>(teamId + "-kolv_ability" + number, [&](BattleAbility& each) {
        std::string name = each.getBattleAbilityName();
        if (names.empty())
            names = name;
        else if (!name.empty())
            names = translated(names) + " + " + translated(name);
    });
    return names;
}

void BattlePopup::showActions() {
    for (std::string number : {"1", "2"})
        showHint("Battle" + number + "Container", "Label", abilities(number));
    auto weapon = tree().first<PrimaryWeapon>(teamId + "-primaryweapon");
    showHint("FireContainer", "UpLabel", weapon ? weapon->getFireName() : "");
    std::string special = weapon ? weapon->getSpecialName() : "";
    showHint("SpecialContainer", "SpecialLabel", special);
    // The mouse button for leaving may also trigger the special ability: then only the key for leaving is
    // shown.
    auto leave = descendant<Control>("ExitContainer")->child<Action>();
    leave->forceKeyboard = Options->useMouseKolvGameplay && !special.empty();
    leave->updateGlyphs();
}

double BattlePopup::hudWidth() const {
    constexpr double GAP = 8;
    auto hud = parent() ? parent()->child<Hud>() : nullptr;
    return hud ? hud->width() + GAP : 0;
}
Vec2 BattlePopup::shownPlace() const {
    Vec2 middle = Super::shownPlace();
    double right = outerSize().x - size().x;
    return {std::max<double>(middle.x, std::min(hudWidth(), right)), middle.y};
}
// Arranges the hints in one row, or in several if the view is narrow.
void BattlePopup::placeHints() {
    auto grid = descendant<GridBox>("Hints");
    for (int columns : {6, 3, 2}) {
        grid->setColumns(columns);
        placeSeparators(*grid);
        if (hudWidth() + leastSize().x <= outerSize().x) break;
    }
}
// Shows a line between hints, but not after the last one in a row.
void BattlePopup::placeSeparators(const GridBox& hints) {
    std::vector<Node*> shown;
    for (auto& hint : hints.children())
        if (hint->as2D()->isVisible()) shown.push_back(hint.get());
    for (size_t number = 1; number <= shown.size(); ++number)
        if (auto separator = shown[number - 1]->descendant<Control>("VSeparator"))
            separator->setVisible(number != shown.size() && number % size_t(hints.columns()) != 0);
}

// Shows how to leave the weapon once the wave is over. In a small view the hints cover the foot of the Kolv, and
// the monsters there. So they fade during the wave, when the player has read them.
void BattlePopup::followWave(bool isPresent) {
    constexpr double READING_SECONDS = 10;
    if (fading) fading->kill();
    setOpacity(1);
    if (!isPresent)
        showExitHints();
    else if (Tarrows->local.getCount() > 2)
        fading = &tween().wait(READING_SECONDS).to(this, "opacity", 0.0, 1);
}
void BattlePopup::showExitHints() {
    descendant<Control>("ExitContainer")->show();
    placeHints();
}

// ---- sliding in and out ----

void BattlePopup::moveIn(bool delay) {
    if (std::exchange(isIn, true)) return;
    showActions();
    placeHints();
    setPosition({-size().x, shownPlace().y});
    slideTo(shownPlace(), 0.3, Way::Out, delay ? 0.3 : 0);
}

void BattlePopup::moveOut(int dir) {
    if (!std::exchange(isIn, false)) return;
    Vec2 goal = position();
    if (dir == 0) goal.y = outerSize().y;
    if (dir < 0) goal.x = -size().x;
    if (dir > 0) goal.x = outerSize().x;
    double seconds = dir == 0 ? 0.3 : 0.45;
    slideTo(goal, seconds, Way::In).wait(0.5 - seconds).call([this] { free(); });
}

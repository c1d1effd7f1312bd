/*
 * Shows one choice as a panel and turns its use into the signal `select`. Tarrows come through
 * `canFocusUse` and `useHit`; mouse clicks come through `onInput`, which looks for a user and then
 * calls the same `useHit`. Each frame turns focus or pointing into a glow from 0 to 1, which also
 * brightens the text. `onBuilt` must run first, as the other methods use the child nodes it finds.
 */
#include "stages/loadout/LoadoutChoice.h"
#include "content/tarrow/Tarrow.h"
#include "engine/input/InputEvent.h"
#include "engine/net/Net.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/Tarrows.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(LoadoutChoice, c) {
    c.field("team_exclusive", &LoadoutChoice::teamExclusive).field("hostOnly", &LoadoutChoice::hostOnly);
}

void LoadoutChoice::onBuilt() {
    usable = child<Usable>("Usable");
    picture = descendant<Picture>("Icon");
    title = descendant<Label>("LabelTitle");
    description = descendant<Label>("LabelDesc");
    flash = child<Control>("SelectedPanel");
    lock = descendant<Control>("LockIcon");
    for (Label* text : {title, description}) text->setDrawOrder(12); // in front of Tarrows and their names
    flash->setOpacity(0);
    mouse = Mouse::Pass;
    pointerLeft.connect(this, [this] { isPointedAt = false; });
    resized.connect(this, &LoadoutChoice::fitUsable);
}
void LoadoutChoice::fitUsable() {
    // Runs when the panel is ready and after each resize, so that the usable area keeps matching
    // the panel.
    usable->setPosition(size() / 2);
    usable->child<Shape>()->setSize(size());
}

void LoadoutChoice::setChoice(const std::string& titleKey, const std::string& newId,
                              const Shared<Texture>& icon, const std::string& hint) {
    id = newId;
    title->setText(titleKey);
    title->setVisible(!titleKey.empty());
    setDescription(hint);
    picture->setPicture(icon);
    picture->setVisible(bool(icon));
}
void LoadoutChoice::setChoiceNoTr(const std::string& name, const std::string& hint) {
    // Nothing here turns translation on again, so later texts of this panel stay untranslated too.
    // Its id and picture aren't touched.
    title->setTranslates(false), description->setTranslates(false);
    title->setText(name);
    title->show();
    setDescription(hint);
}
void LoadoutChoice::setDescription(const std::string& hint) {
    description->setText(hint);
    description->setVisible(!hint.empty());
}

void LoadoutChoice::setEnabled(bool enable) {
    constexpr double DISABLED_OPACITY = 0.5;
    disabled = !enable;
    setOpacity(enable ? 1 : DISABLED_OPACITY);
    lock->setVisible(!enable);
    picture->setMaterial(enable ? Style->controlMaterial : Style->styledGrayscaleMat);
    // Comes after `disabled` has changed, since `canFocusUse` reads it.
    Usable::update(*this);
}

// ---- using the panel ----

bool LoadoutChoice::canFocusUse(Tarrow* tarrow) {
    return !disabled && isVisibleInTree() && (teamExclusive.empty() || teamExclusive == tarrow->teamId) &&
           (!hostOnly || tarrow->peerId == HOST);
}
bool LoadoutChoice::useHit(Tarrow* tarrow) {
    constexpr double FLASH_SECONDS = 0.3, FADE_SECONDS = 0.3;
    if (disabled) return false;
    // A press during the reading time counts as used but sends no signal, so a quick second press
    // doesn't undo the first.
    if (toggleable && !reading.isOver()) return true;
    reading.begin();
    // There is no flash when the press switches a selected panel off.
    if (!toggleable || !selected) {
        flash->setOpacity(1);
        tween().to(flash, "opacity", 0, FADE_SECONDS).delay(FLASH_SECONDS);
    }
    select(tarrow);
    return true;
}

Tarrow* LoadoutChoice::mouseUser() {
    Tarrow* user = Tarrows->getLocalMouseUser();
    return user && canFocusUse(user) ? user : nullptr;
}
void LoadoutChoice::onInput(InputEvent& event) {
    isPointedAt |= event.kind == InputEvent::Kind::MouseMotion;
    bool isClick = event.kind == InputEvent::Kind::MouseButton && event.button == MOUSE_LEFT && event.pressed;
    if (!isClick || !isPointedAt) return;
    // Set before the user is checked, so a click on a panel that refuses it is used up too.
    event.handled = true;
    // Without a permitted mouse user, the click still counts if no team owns the panel and, for a
    // host-only one, this is the server. `useHit` then passes nullptr on to `select`.
    bool isForAll = teamExclusive.empty() && (!hostOnly || Network->isServer());
    if (Tarrow* user = mouseUser(); user || isForAll) useHit(user);
}

// ---- appearance ----

void LoadoutChoice::frame(double dt) {
    constexpr double GLOWING_PER_SECOND = 4, GLOWING_BY_MOUSE_PER_SECOND = 6, FADING_PER_SECOND = 6,
                     FULL_GLOW = 1;
    if (!isVisible()) return;
    bool isLitByMouse = isPointedAt && mouseUser(), isLit = isLitByMouse || (usable->focussed && !disabled);
    // From dark, focus needs 1/4 s to fill the glow and the mouse 1/6 s. The clamp lets it end at
    // exactly 1.
    filling = clamp(filling + (isLitByMouse ? GLOWING_BY_MOUSE_PER_SECOND
                               : isLit      ? GLOWING_PER_SECOND
                                            : -FADING_PER_SECOND) *
                                  dt,
                    0, 1);
    float glow = float(1 + FULL_GLOW * filling);
    for (Control* text : {static_cast<Control*>(title), static_cast<Control*>(description)})
        text->setTint({glow, glow, glow});
    std::string_view style = disabled   ? "gui/buttons/button_disabled"
                             : selected ? "gui/panels/panel_inside_dark_selected"
                             : isLit    ? "gui/panels/panel_inside"
                                        : "gui/panels/panel_inside_dark";
    // `shownStyle` starts empty, so the first visible frame sets a look; after that only a change
    // does.
    if (std::exchange(shownStyle, style) != style) setLook("panel", Value(style));
}

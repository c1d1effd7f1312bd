/*
 * Compares the Tarrows inside the area with those needed, and lets a run start when both counts
 * agree. `frame` moves `filling` towards the share inside and derives the bar, hint and keys from
 * it. Both ways to start, using the area and clicking on it, end in `useHit`, which emits `select`
 * or shakes the bar.
 */
#include "stages/loadout/StartRunArea.h"
#include "content/tarrow/Tarrow.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/Text.h"
#include "engine/input/InputEvent.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Tween.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/network/Network.h"

REGISTER(StartRunArea, c) {}

void StartRunArea::onBuilt() {
    usable = child<Usable>("Usable");
    title = descendant<Label>("LabelTitle");
    note = descendant<Label>("LabelNote");
    hint = descendant<Label>("LabelHint");
    keys = descendant<Control>("Keys");
    bar = descendant<ColourRect>("ProgressBar");
    allReadySound = child<SoundPlayer>("AllReadySound");
    mouse = Mouse::Take;
    resized.connect(this, &StartRunArea::fitUsable);
}
void StartRunArea::fitUsable() {
    constexpr double BORDER_WIDTH = 16;
    usable->setPosition(size() / 2);
    // Takes 16 off each dimension, which leaves a margin of 8 on every side.
    usable->child<Shape>()->setSize(size() - Vec2(BORDER_WIDTH, BORDER_WIDTH));
}

void StartRunArea::setChoice(const std::string& titleKey) {
    title->setText(titleKey);
    title->setVisible(!titleKey.empty());
}
void StartRunArea::setNote(const std::string& text) {
    note->setText(text);
    note->setVisible(!text.empty());
}
void StartRunArea::setEnabled(bool enable) {
    constexpr double DISABLED_OPACITY = 0.5;
    disabled = !enable;
    setOpacity(enable ? 1 : DISABLED_OPACITY);
    usable->updateFocus();
}

// ---- who is inside ----

size_t StartRunArea::needed() const {
    if (clientOnlyMode)
        return size_t(std::ranges::count(Tarrows->local.getAll(), false, &Tarrow::isMovementDummy));
    // A machine without a Tarrow counts as one player who is missing. If the host has 2 Tarrows
    // and its only client none, 3 are needed, so the run can't start before the client has joined.
    auto isMissing = [](int peer) { return Tarrows->getPeer(peer).getCount() == 0; };
    return Tarrows->getAll().size() + size_t(isMissing(Network->peerId())) +
           size_t(std::ranges::count_if(Network->clients,
                                        [&](auto& client) { return isMissing(client->peerId); }));
}
size_t StartRunArea::inside() const {
    auto bodies = usable->bodies();
    return size_t(std::ranges::count_if(bodies, [](Body* body) { return as<Tarrow>(body); }));
}
bool StartRunArea::isAnyPeerOutsideStartButton() const { return inside() != needed(); }

bool StartRunArea::useHit(Tarrow*) {
    // The bar needs time to sink, so it may still be full just after someone has left; the count
    // is therefore taken again.
    if (filling >= 100 && !isAnyPeerOutsideStartButton())
        select();
    else
        shakeBar();
    return true;
}
void StartRunArea::onInput(InputEvent& event) {
    bool isClick = event.kind == InputEvent::Kind::MouseButton && event.button == MOUSE_LEFT && event.pressed;
    Tarrow* user = isClick && !disabled ? Tarrows->getLocalMouseUser() : nullptr;
    if (user) useHit(user);
}
void StartRunArea::shakeBar() {
    constexpr double SHAKE_SECONDS = 0.5;
    Audio->sound("loadout_cannot_start");
    tween()
        .feed(1, 0, SHAKE_SECONDS, [this](double amount) { shake(*bar, amount); })
        .ease(Easing::Cubic, Way::Out);
}
void StartRunArea::shake(Control& bar, double amount) {
    constexpr double MOST_GROWTH = 0.2, MOST_TURN = 20 * PI / 180;
    // At an amount of 0, size and turn are exactly 1 and 0, so a shake that fades to 0 leaves the
    // bar straight.
    double size = 1 + amount * Program::current->random.real(0, MOST_GROWTH);
    bar.setPivot({0.5, 0.5});
    bar.setScale({size, size});
    bar.setRotation(amount * Program::current->random.real(-MOST_TURN, MOST_TURN));
}

void StartRunArea::frame(double dt) {
    size_t all = needed(), here = inside();
    double goal = disabled || all == 0 ? 0 : 100.0 * double(here) / double(all), way = goal - filling;
    bool wasFull = filling >= 100;
    // With 50 to go, the speed is 2 * 50 + 10 = 110 a second. The constant 10 lets the bar arrive
    // instead of creeping ever slower, and the clamp stops it at exactly 100, which the tests for
    // a full bar rely on.
    filling = disabled ? 0 : clamp(filling + (2 * way + 10 * sign(way)) * dt, 0, 100);
    if (filling >= 100 && !wasFull) allReadySound->play();
    bool isReady = filling >= 100 && here == all;
    hint->setText(here == 0    ? translated("loadout.hint.gather")
                  : here < all ? formatted(translated("loadout.hint.missing"), here, all)
                               : "");
    hint->setVisible(!disabled && !isReady);
    keys->setVisible(!disabled && isReady);
    double height = size().y * filling / 100;
    // `y` points down, so the bar is moved as well as stretched to grow from the bottom.
    bar->setPosition({0, size().y - height});
    bar->setSize({size().x, height});
}

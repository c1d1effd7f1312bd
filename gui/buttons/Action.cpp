/*
 * Shows the picture of the key, mouse button or pad button bound to an action. updateGlyphs() is
 * the centre: it drops the old copy, lets findMode() settle the device and the Tarrow, and chooses
 * a picture that put() then shows. concreteAction() turns general names such as "pickup" into
 * bound ones before bindings are looked up. For a mouse button GameWorld is asked for a copy, and
 * showKeyBeside() adds one with the key for the same action. A key without its own picture carries
 * its name as text, and contentSize() and draw() widen the blank key to fit.
 */
#include "gui/buttons/Action.h"
#include "engine/input/Input.h"
#include "engine/render/Canvas.h"
#include "engine/render/View.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "systems/options/KeyNames.h"
#include "systems/options/TarrowInputSettings.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(Action, c) {
    c.field("action", &Action::action, &Action::setAction)
        .field("mode", &Action::mode)
        .field("forceMode", &Action::forceMode)
        .field("forceCategory", &Action::forceCategory)
        .field("kolvId", &Action::kolvId)
        .field("tarrowId", &Action::tarrowId)
        .field("forceMouse", &Action::forceMouse)
        .field("forceKeyboard", &Action::forceKeyboard);
}

namespace {
constexpr double ICON_ZOOM = 4;
constexpr double KEY_RIM_PIXELS = 4, KEY_FRONT_PIXELS = 3; // beside and below the face of a painted key
const std::string ICON_FOLDER = "gui/icons/";
} // namespace

void Action::onBuilt() {
    join("gamepadListeners");
    join("keybindingListeners");
    setZoom(ICON_ZOOM);
    label = add(make<Label>());
    label->setTranslates(false);
    label->setAlign(Align::Centre);
    // Lifts the text by the painted front side, 3 * 4 = 12, so that it is centred on the face of
    // the key.
    label->setMargins({0, 0, 0, KEY_FRONT_PIXELS * ICON_ZOOM});
    label->setLook("font", FontSettings::load("gui/fontsettings/KeyFontSettings"));
    for (auto [mark, name] : {std::pair(&tap, "tap"), {&hold, "hold"}}) {
        *mark = add(make<Picture>());
        (*mark)->setName(name);
        (*mark)->setPicture(Texture::load(ICON_FOLDER + name));
        (*mark)->setZoom(2);
        (*mark)->setAlign(Align::End);
        (*mark)->hide();
    }
}

void Action::setAction(const std::string& action) {
    // Outside the tree only the name is kept; onEnter() does the update then.
    if (std::exchange(shownAction, action) != action && isInTree()) updateGlyphs();
}
void Action::setModifier(Modifier mod) {
    tap->setVisible(mod == Modifier::Tap);
    hold->setVisible(mod == Modifier::Hold);
}

// ---- finding the device and the action ----

void Action::findMode() {
    Tarrow* player = nullptr;
    player = Tarrows->getTarrow(View::of(this).mark("playerId").text());
    auto menu = ancestor<MenuOfDevice>();
    // Without a menu around it, or in one for any device, the sign follows the pause menu.
    if (!menu || menu->deviceId == ANY_DEVICE) menu = tree().first<MenuOfDevice>("pauseMenu");
    if (!player && menu && menu->deviceId > ANY_DEVICE)
        player = Tarrows->getLocalTarrowByDeviceId(menu->deviceId);
    if (!player) player = Tarrows->first();
    // Set before the return for forceMode, as concreteAction() needs it in each mode.
    if (player) tarrowId = player->techId;
    // A device id above 0 is a pad. For a keyboard player the last used pad is taken instead,
    // where an id of 0 becomes 1.
    padDevice = player && player->deviceId > 0 ? player->deviceId : Options->lastGamepadDeviceId + 1;
    if (forceMode) return;
    mode = View::of(this).mark("deviceType").text();
    int device = player ? player->deviceId : ANY_DEVICE;
    // The view's mark comes first; without it a negative id gives "adaptive", 0 "keyboard" and 2,
    // say, "gamepad".
    if (mode.empty()) mode = device < 0 ? "adaptive" : device == 0 ? "keyboard" : "gamepad";
}

std::string Action::actionOf(const std::string& kindId, const std::string& general) {
    std::string own = traitOf(kindId, general).text();
    return own.empty() ? kindId + "_" + general : own;
}
std::string Action::concreteAction() const {
    if (shownAction == "pickup" || shownAction == "drop") return actionOf(tarrowId, shownAction);
    if (shownAction == "use") {
        std::string own = traitOf(tarrowId, shownAction).text();
        return own.empty() ? "ui_select" : own;
    }
    if (shownAction != "kolv_fire" && shownAction != "kolv_special") return shownAction;
    // A Kolv without a fire action of its own is shown as kolv1.
    std::string kolv = input().hasAction(kolvId + "_fire") ? kolvId : "kolv1", special = kolv + "_special";
    if (shownAction == "kolv_fire" || !input().hasAction(special)) return kolv + "_fire";
    std::string needed = traitOf(kolv, "specialneeds").text();
    if (needed.empty()) return special;
    Tarrow* player = Tarrows->getTarrow(View::of(this).mark("playerId").text());
    std::string team = !teamId.empty() || !player ? teamId : player->teamId;
    // The special action is shown only if there is a player and the needed entry is true for the
    // team; otherwise the sign names the fire action.
    return player && Data->ofOr(team + ".", needed, false) ? special : kolv + "_fire";
}

std::vector<Binding> Action::bindings() const {
    std::string concrete = concreteAction();
    if (!input().hasAction(concrete)) return {}; // this Tarrow has no such action
    return input().bindings(concrete);
}

bool Action::wantsMouse() const {
    // The order settles conflicts: forceMouse beats forceKeyboard, and both beat the options.
    if (forceMouse) return true;
    if (forceKeyboard) return false;
    std::string action = concreteAction();
    // An action can count for two categories, the one its name starts with and forceCategory. The
    // default "none" equals none of those asked for below.
    auto isOf = [&](std::string_view category) {
        return action.starts_with(category) || forceCategory == category;
    };
    if (isOf("ui") && Options->useMouseMenus) return true;
    if (isOf("kolv") && Options->useMouseKolvGameplay) return true;
    Tarrow* player = isOf("tarrow") ? Tarrows->getLocalMouseUser() : nullptr;
    return player && Options->getInputSettingsForTarrow(*player, true)->useMouse;
}

// ---- choosing the picture or text ----

void Action::updateGlyphs() {
    if (clone) clone->slash->free(), clone->free();
    clone = nullptr;
    // Cleared first, so that showKeyBeside() adds nothing if the request is answered after a
    // change to a pad or key.
    showsMouse = false;
    findMode();
    bool showsPad = mode == "gamepad" || (mode == "adaptive" && Options->singleplayerUseGamepad);
    setStandsAlone(false);
    if (showsPad && isAmongDirections()) {
        // "ui_right" carries the stick for the whole row; the other directions get no picture.
        put(shownAction == "ui_right" ? ICON_FOLDER + "gamepad_stick" : "");
        return setStandsAlone(!picture()); // without a picture it takes no place in its row
    }
    if (showsPad) {
        std::string found = padPicture();
        return put(found.empty() ? ICON_FOLDER + "blank_button" : found);
    }
    std::string button = wantsMouse() ? mousePicture() : "";
    if (button.empty()) return showKey();
    put(button);
    showsMouse = true;
    if (!forceMouse) GameWorld->requestActionClone(this);
}

// In a row of signs for several directions, a pad's player sees one stick, in place of that for "right".
bool Action::isAmongDirections() const {
    auto isDirection = [](const std::string& action) {
        return action == "ui_up" || action == "ui_down" || action == "ui_left" || action == "ui_right";
    };
    // A second sign for the same direction does not count, so a lone direction keeps its own
    // picture.
    return isDirection(shownAction) && std::ranges::any_of(parent()->children(), [&](auto& node) {
               auto sign = as<Action>(node.get());
               return sign && sign->shownAction != shownAction && isDirection(sign->shownAction);
           });
}
std::string Action::padPicture() const {
    std::string family = Options->getGamepadName(padDevice);
    auto all = bindings();
    // The part after "_" names the stick picture: "ui_left" gives "gamepad_stick_left". Where no
    // such picture exists, the bindings decide.
    if (std::string stick = ICON_FOLDER + "gamepad_stick_" + shownAction.substr(shownAction.find('_') + 1);
        !all.empty() && shownAction.starts_with("ui_") && Texture::exists(stick))
        return stick;
    for (auto& binding : all) {
        if (!binding.isPad()) continue;
        // Axis and button numbers overlap: code 4 becomes "axis4" for an axis and "4" for a
        // button.
        std::string key =
            (binding.kind == Binding::Kind::PadAxis ? "axis" : "") + std::to_string(binding.code);
        std::string picture = OptionsService::GamepadButtonAxisToIcon(key, family);
        if (!picture.empty()) return picture;
    }
    return "";
}

std::string Action::mousePicture() const {
    static constexpr std::pair<int, const char*> PICTURES[] = {{MOUSE_LEFT, "mouse_lmb"},
                                                               {MOUSE_RIGHT, "mouse_rmb"},
                                                               {MOUSE_MIDDLE, "mouse_mmb"},
                                                               {MOUSE_BACK, "mouse_x1"},
                                                               {MOUSE_FORWARD, "mouse_x2"}};
    for (auto& binding : bindings())
        for (auto [button, picture] : PICTURES)
            if (binding.kind == Binding::Kind::MouseButton && binding.code == button)
                return ICON_FOLDER + picture;
    return "";
}

void Action::showKey() {
    static constexpr std::pair<Key, const char*> PICTURES[] = {
        {Key::Left, "key_links"},  {Key::Right, "key_rechts"},    {Key::Up, "key_oben"},
        {Key::Down, "key_unten"},  {Key::Space, "key_leer"},      {Key::Backspace, "key_back"},
        {Key::Enter, "key_enter"}, {Key::Tab, "key_tab"},         {Key::Escape, "key_esc"},
        {Key::Shift, "key_shift"}, {Key::Control, "key_control"}, {Key::CapsLock, "key_capslock"}};
    auto all = bindings();
    auto first = std::ranges::find_if(all, &Binding::isKey);
    if (first == all.end()) return put(ICON_FOLDER + "blank_key");
    // A physical binding names a place on the keyboard, so it is turned into the key found there
    // in the current layout.
    Key key = first->kind == Binding::Kind::Physical ? input().inLayout(Key(first->code)) : Key(first->code);
    for (auto [known, picture] : PICTURES)
        if (known == key) return put(ICON_FOLDER + picture);
    put(ICON_FOLDER + "blank_key", nameOfKey(key));
}

void Action::put(const std::string& picture, const std::string& text) {
    setPicture(picture.empty() ? Shared<Texture>() : Texture::load(picture));
    // labelText is kept as well, since contentSize() and draw() tell by it whether to stretch the
    // key.
    label->setText(labelText = text);
    contentChanged();
}

// ---- the key beside a mouse button ----

void Action::showKeyBeside() {
    if (clone || !showsMouse) return; // the player has changed to a pad
    clone = addAlternative(mode);
    // The copy always shows a key. If devices or keys change, this action makes a new copy.
    for (auto group : {"gamepadListeners", "keybindingListeners"}) clone->quit(group);
}
// Fills in the copy before it enters the tree, as onEnter() picks the sign from these fields.
// forceKeyboard keeps it from showing a mouse button and so from asking for a copy of its own.
Action* Action::addAlternative(const std::string& deviceMode) {
    auto other = make<Action>();
    other->forceKeyboard = true;
    other->shownAction = shownAction;
    other->kolvId = kolvId, other->teamId = teamId;
    other->mode = deviceMode, other->forceMode = true;
    auto between = make<Label>();
    between->setTranslates(false);
    between->setText("/");
    between->setAlign(Align::Centre);
    other->slash = between;
    other->setVisible(isVisible());
    // Both are put directly after this sign, so the one added later comes first: sign, slash,
    // copy.
    parent()->addAfter(this, other);
    parent()->addAfter(this, between);
    Style->init(between);
    Style->init(other);
    return other;
}
void Action::onVisibleSet() {
    Super::onVisibleSet();
    if (clone) clone->setVisible(isVisible());
    if (slash) slash->setVisible(isVisible());
}

// ---- drawing ----

// A key is as wide as its name.
Vec2 Action::contentSize(double width) const {
    Vec2 least = Super::contentSize(width);
    // A name 40 wide needs 40 + 2 * 4 * 4 = 72.
    if (!labelText.empty())
        least.x = std::max<float>(least.x, float(label->leastSize().x + 2 * KEY_RIM_PIXELS * ICON_ZOOM));
    return least;
}
void Action::draw(Canvas& canvas) const {
    Vec2 whole(picture() ? picture()->size() : Vec2i()), drawn(size().x, whole.y * ICON_ZOOM);
    if (labelText.empty()) return Super::draw(canvas);
    double top = std::floor((size().y - drawn.y) / 2), rim = KEY_RIM_PIXELS * ICON_ZOOM;
    // Cuts a range of columns out of the key and draws it at full height. The rims keep their size
    // and only the middle stretches: blank_key, 13 wide, shown at 72, gets rims of 16 and spreads
    // its 5 middle columns over 40.
    auto slice = [&](double from, double wide, double to, double shown) {
        canvas.picture(picture(), {to, top, shown, drawn.y}, {from, 0, wide, whole.y}, colour);
    };
    slice(0, KEY_RIM_PIXELS, 0, rim);
    slice(KEY_RIM_PIXELS, whole.x - 2 * KEY_RIM_PIXELS, rim, drawn.x - 2 * rim);
    slice(whole.x - KEY_RIM_PIXELS, KEY_RIM_PIXELS, drawn.x - rim, rim);
}

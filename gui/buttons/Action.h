// Shows the key or button that triggers an action, as bound by the player and for the device that the player
// uses now.
//   Exit:   { class: Action, action: ui_cancel }
//   Pickup: { class: Action, action: pickup }   # like drop and use: the key depends on the Tarrow
#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "systems/options/Options.h"

class Tarrow;
struct Binding;

// Ability of a menu opened by one player: Actions in it show that player's device.
struct MenuOfDevice {
    virtual ~MenuOfDevice() = default;
    int deviceId = -1; // -1: any
};

class Action : public Picture, public GamepadListener, public KeybindingListener {
    NODE(Action, Picture)
public:
    const std::string& action() const { return shownAction; }
    void setAction(const std::string& action);

    std::string mode = "adaptive"; // "adaptive", "keyboard" or "gamepad"
    bool forceMode = false;        // the mode never changes
    // The category whose option decides whether mouse buttons are shown: "ui", "kolv" or "tarrow". "none":
    // the one in the action's name.
    std::string forceCategory = "none";
    // The action of a Tarrow or Kolv: "pickup" becomes "tarrow1_pickup", or what its record says.
    static std::string actionOf(const std::string& kindId, const std::string& general);
    std::string kolvId, tarrowId; // the Kolv or Tarrow for general actions such as "pickup"
    std::string teamId;           // "": the team of the player whose view it is in
    bool forceMouse = false, forceKeyboard = false;
    Weak<Action> clone;    // shown beside a mouse button: the key for the same action
    std::string labelText; // text on a key without a picture of its own

    enum class Modifier : uint8_t { None, Tap, Hold };
    void setModifier(Modifier mod);
    void updateGlyphs();
    void display() { show(); }
    void conceal() { hide(); }
    void showKeyBeside(); // adds `clone`
    // Adds a sign for another device beside this one, with a "/" between them: either can be pressed.
    Action* addAlternative(const std::string& deviceMode);

    void onBuilt() override;
    void onEnter() override { updateGlyphs(); }
    void onInputMethodChanged() override { updateGlyphs(); }
    void onKeyBindingChanged() override { updateGlyphs(); }
    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;
    void onVisibleSet() override;

private:
    void findMode();
    std::string concreteAction() const;
    std::vector<Binding> bindings() const;
    bool wantsMouse() const, isAmongDirections() const;
    std::string mousePicture() const, padPicture() const;
    void showKey();
    void put(const std::string& picture, const std::string& text = "");

    std::string shownAction;
    int padDevice = 1; // the pad whose buttons it shows
    bool showsMouse = false;
    Weak<Label> slash; // before this sign if it is an alternative
    Label* label = nullptr;
    Picture *tap = nullptr, *hold = nullptr;
};

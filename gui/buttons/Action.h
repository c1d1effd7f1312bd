// Shows which key, mouse or pad button triggers an action, as its player has bound it and on the device that
// this player has in hand.
//   Exit:   { class: Action, action: ui_cancel }
//   Pickup: { class: Action, action: pickup }   # or drop, or use: whatever does it for this player's Tarrow
#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "systems/options/Options.h"

class Tarrow;
struct Binding;

// A menu that one player has opened: its glyphs are that player's.
struct MenuOfDevice {
    virtual ~MenuOfDevice() = default;
    int deviceId = -1; // -1: any
};

class Action : public Picture, public GamepadListener, public KeybindingListener {
    NODE(Action, Picture)
public:
    const std::string& action() const { return shownAction; }
    void setAction(const std::string& action);

    std::string mode = "adaptive"; // or "keyboard", "gamepad"
    bool forceMode = false;        // it keeps that mode
    // "ui", "kolv" or "tarrow": is it one of those that the mouse triggers?
    std::string forceCategory = "none";
    // What "pickup" is for that kind: "tarrow1_pickup", unless its record says otherwise.
    static std::string actionOf(const std::string& kindId, const std::string& general);
    std::string kolvId, tarrowId; // whose "kolv_fire" or "pickup" is meant
    std::string teamId;           // else that of the player whose canvas it stands on
    bool forceMouse = false, forceKeyboard = false;
    Weak<Action> clone;     // beside a mouse button: the key that does the same
    std::string label_text; // on a key that has no picture of its own

    enum class Modifier : uint8_t { None, Tap, Hold };
    void setModifier(Modifier mod);
    void updateGlyphs();
    void display() { show(); }
    void conceal() { hide(); }
    void showKeyBeside(); // the clone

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
    bool wantsMouse() const;
    std::string mousePicture() const, padPicture() const;
    void showKey();
    void put(const std::string& picture, const std::string& text = "");

    std::string shownAction;
    int padDevice = 1;       // whose buttons it shows
    bool showsMouse = false; // and may have a key beside it
    Label* label = nullptr;
    Picture *tap = nullptr, *hold = nullptr;
};

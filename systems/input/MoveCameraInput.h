// A free camera for tools: the right button drags the picture, the wheel zooms, the arrows pan.
#pragma once
#include "systems/input/InputProcessor.h"

class Camera;

class MoveCameraInput : public InputProcessor {
    NODE(MoveCameraInput, InputProcessor)
public:
    Weak<Camera> camera;

    // ---- what the tool does with the mouse: true if it used the click ----
    virtual bool left_click(const InputEvent&) { return false; }
    virtual bool left_click_released(const InputEvent&) { return false; }
    virtual bool right_click(const InputEvent&) { return false; }

    void changeZoom(double factor); // what lies under the pointer stays there

    void becameLeaf() override {}
    bool handle(const InputEvent& event) override;
    bool buttonEvent(const InputEvent&) override { return false; }
    void frame(double dt) override;

private:
    bool mouseButton(const InputEvent& event);
    bool drag_right(const InputEvent& event);
    Vec2 pointerFromMiddle() const; // in the view's units

    bool rightDown = false;
    std::optional<Vec2> dragStart;
};

// Moves the camera of developers' tools: the right mouse button drags, the wheel zooms, the arrows pan.
#pragma once
#include "systems/input/InputProcessor.h"

class Camera;

class MoveCameraInput : public InputProcessor {
    NODE(MoveCameraInput, InputProcessor)
public:
    Weak<Camera> camera;

    // ---- clicks for the tool: return true if the click was used ----
    virtual bool leftClick(const InputEvent&) { return false; }
    virtual bool leftClickReleased(const InputEvent&) { return false; }
    virtual bool rightClick(const InputEvent&) { return false; }

    void changeZoom(double factor); // the point under the pointer stays in place

    void becameLeaf() override {}
    bool handle(const InputEvent& event) override;
    bool buttonEvent(const InputEvent&) override { return false; }
    void frame(double dt) override;

private:
    bool mouseButton(const InputEvent& event);
    bool dragRight(const InputEvent& event);
    Vec2 pointerFromMiddle() const; // from the middle of the view to the pointer

    bool rightDown = false;
    std::optional<Vec2> dragStart;
};

// The pointer: an arrow or a crosshair, in the colours of the world. Its size follows the screen's.
#pragma once
#include "engine/render/Image.h"
#include "engine/scene/Node.h"
#include "systems/style/Style.h"

class MouseCursorLookController : public Node, public PaletteListener {
    NODE(MouseCursorLookController, Node)
public:
    void setCursor(const std::string& name); // "default" or "crosshairs"
    void useSystemCursor(bool use);          // replaces only the arrow: the crosshair is always the game's
    void updateCursorSize();
    void updateStyleColor() override;

    int cursorSize = 1; // the picture is enlarged `cursorSize` + 2 times
    std::string cursor = "default";
    Vec2 hotspot; // the pixel of the enlarged picture that points

    void onReady() override;

private:
    void install();
    static Image enlarged(const Image& painted, int times);
};

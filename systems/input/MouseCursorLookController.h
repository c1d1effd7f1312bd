// The look of the pointer: an arrow or a crosshair in the colours of the world, as large as the screen wants
// it.
#pragma once
#include "engine/render/Image.h"
#include "engine/scene/Node.h"
#include "systems/style/Style.h"

class MouseCursorLookController : public Node, public PaletteListener {
    NODE(MouseCursorLookController, Node)
public:
    void setCursor(const std::string& name); // "default" or "crosshairs"
    void useSystemCursor(bool use);          // the player has chosen; to aim there is always the crosshair
    void updateCursorSize();
    void updateStyleColor() override;

    int cursorSize = 1; // 0 to 2: two to four times as large as it is painted
    std::string cursor = "default";
    Vec2 hotspot; // where it points, in pixels of the picture as installed

    void onReady() override;

private:
    void install();
    static Image enlarged(const Image& painted, int times);
};

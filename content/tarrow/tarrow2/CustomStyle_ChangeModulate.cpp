// Tints itself and its children in one colour of the world's palette.
#include "engine/scene/Node2D.h"
#include "systems/style/Style.h"

class CustomStyle_ChangeModulate : public Node2D, public PaletteListener {
    NODE(CustomStyle_ChangeModulate, Node2D)
public:
    bool selfInit = false; // true: takes its colour on entering the tree; false: waits for Style->init
    Colour styleColor = Colour::fromHex("208928");

    void onEnter() override {
        join("customStyle");
        if (selfInit) Style->init(this);
    }
    void updateStyleColor() override { setTint(Style->mapColor(styleColor)); }
};
REGISTER(CustomStyle_ChangeModulate, c) {
    c.field("self_init", &CustomStyle_ChangeModulate::selfInit)
        .field("styleColor", &CustomStyle_ChangeModulate::styleColor);
}

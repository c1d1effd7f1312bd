/*
 * Gives the sprite A the material of the chosen mode and the opacity of the slider.
 */
#include "sandbox/blendmode/BlendModeSandbox.h"
#include "engine/render/Sprite.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

REGISTER(BlendModeSandbox, c) {}

void BlendModeSandbox::choose(BlendMode mode) {
    // In the order of BlendMode, as are the names in the list below, since the index of an item is
    // cast to the mode. The empty name stands for no material.
    constexpr const char* MATERIALS[] = {"", "overlay_material", "colordodge_material"};
    std::string name = MATERIALS[mode];
    descendant<Sprite>("A")->setMaterial(name.empty() ? Shared<Material>()
                                                      : Material::load("systems/style/materials/" + name));
}

void BlendModeSandbox::onBuilt() {
    Super::onBuilt();
    auto modes = descendant<ItemList>("BlendModeButton");
    for (auto name : {"normal", "overlay", "colour dodge"}) modes->addItem(name);
    // Only marks the item; onReady applies the mode.
    modes->item(NORMAL)->setOnSilently(true);
    modes->chosen.connect(this, [this](size_t item) { choose(BlendMode(item)); });
    auto opacity = descendant<Slider>("fgopacity");
    opacity->changed.connect(this, [this, opacity](double value) {
        // A slider at 25 of 100 gives an opacity of 0.25.
        descendant<Sprite>("A")->setOpacity(value / opacity->highest);
    });
}
void BlendModeSandbox::onReady() {
    Super::onReady();
    choose(NORMAL);
}

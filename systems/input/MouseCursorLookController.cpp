/*
 * Builds the pointer's picture and hands it to the input. A new look, screen size or palette and
 * the switch to the system's arrow all end in install(), which makes the picture afresh from the
 * present state. Look and screen size pass through updateCursorSize() first, as the hotspot
 * depends on both.
 */
#include "systems/input/MouseCursorLookController.h"
#include "engine/input/Input.h"
#include "engine/render/Pixels.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "systems/options/Options.h"

REGISTER(MouseCursorLookController, c) {}

void MouseCursorLookController::onReady() {
    join("customStyle");
    Style->init(this);
    Program::current->room<Window>().sizeChanged.connect(this, &MouseCursorLookController::updateCursorSize);
    updateCursorSize();
}

void MouseCursorLookController::updateCursorSize() {
    constexpr int TALL_SCREEN_PIXELS = 1200;
    constexpr Vec2 MIDDLE_OF_CROSSHAIRS{11, 18};
    cursorSize = Program::current->room<Window>().screenSize().y > TALL_SCREEN_PIXELS ? 2 : 1;
    // The middle is counted in pixels of the picture enlarged twice, so the factor is half of
    // `cursorSize` + 2: size 1 gives 1.5 and (16.5, 27), size 2 gives 2 and (22, 36).
    hotspot = (cursor == "default" ? Vec2() : MIDDLE_OF_CROSSHAIRS) * (1 + cursorSize * 0.5);
    install();
}

void MouseCursorLookController::setCursor(const std::string& name) {
    if (name == cursor) return; // called often without a change
    cursor = name;
    updateCursorSize();
}
void MouseCursorLookController::useSystemCursor(bool use) {
    Options->useSystemCursor = use;
    install();
}
// The colours are part of the finished picture, so a new palette needs a new one.
void MouseCursorLookController::updateStyleColor() { install(); }

void MouseCursorLookController::install() {
    if (!Program::current->settings.window) return;
    bool aims = cursor == "crosshairs";
    if (Options->useSystemCursor && !aims) return input().setPointerPicture();
    Image image = enlarged(pixelsOf(*Texture::load(aims ? "gui/cursor/crosshairs" : "gui/cursor/arrow")),
                           cursorSize + 2);
    auto pixels = static_cast<const uint8_t*>(image.pixels());
    input().setPointerPicture(image.size(), {pixels, size_t(image.width() * image.height() * 4)}, hotspot);
}

// Applies the palette to the picture, as the system draws the pointer without our shaders.
Image MouseCursorLookController::enlarged(const Image& painted, int times) {
    Image large(painted.width() * times, painted.height() * times);
    // Each painted pixel becomes a square: with `times` 3, pixel (2, 1) fills 3 by 3 pixels from
    // (6, 3).
    for (int y = 0; y < painted.height(); ++y)
        for (int x = 0; x < painted.width(); ++x)
            large.fill({x * times, y * times, times, times}, Style->mapColor(painted.pixel(x, y)));
    return large;
}

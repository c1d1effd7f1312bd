/*
 * Turns a label into something that can be clicked or triggered by ui_accept. Both ways end in
 * press(), which does nothing while the button is disabled and otherwise calls act(), the step
 * that derived classes can replace. The icon is no separate drawing: it is put as a span before
 * those of the label.
 */
#include "engine/ui/Button.h"
#include "engine/input/Input.h"

REGISTER(Button, c) {
    c.field("disabled", &Button::isDisabled, &Button::setDisabled)
        .field("icon", &Button::icon, &Button::setIcon)
        .field("iconScale", &Button::iconScale, &Button::setIconScale);
}

Button::Button() {
    focusable = true;
    mouse = Mouse::Take;
    setTextAlign(Align::Centre);
}

void Button::press() {
    if (!disabled) act();
}

void Button::setIcon(const Shared<Texture>& icon) {
    picture = icon;
    contentChanged();
}
void Button::setIconScale(double scale) {
    enlarged = scale;
    contentChanged();
}

void Button::onInput(InputEvent& event) {
    if (event.kind == InputEvent::Kind::MouseButton && event.button == MOUSE_LEFT) {
        // A click is a release that follows a press seen here, so each left button event replaces
        // pointerDown. A release outside the area clears it without a click.
        bool clicked = std::exchange(pointerDown, event.pressed) && !event.pressed;
        // A disabled button takes the event too, since only press() looks at `disabled`.
        event.handled = true;
        if (clicked && area().contains(event.position)) press();
    } else if (!event.isMouse() && input().begins(event, "ui_accept")) {
        event.handled = true;
        press();
    }
}

std::vector<TextSpan> Button::spans() const {
    auto spans = Super::spans();
    if (picture) {
        TextSpan icon{.settings = look("font").font(), .picture = picture};
        icon.pictureSize = Vec2(picture->size()) * enlarged;
        // Two spaces keep the icon apart from the text. An icon without text needs none.
        if (!text().empty()) spans.front().text.insert(0, "  ");
        spans.insert(spans.begin(), icon);
    }
    return spans;
}

Sides Button::padding() const { return look("normal").padding(); }

void Button::draw(Canvas& canvas) const {
    auto state = disabled ? "disabled" : isDown() ? "pressed" : isHovered() ? "hover" : "normal";
    look(state).drawBox(canvas, area());
    if (hasFocus()) look("focus").drawBox(canvas, area());
    Super::draw(canvas);
}

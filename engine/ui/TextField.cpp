#include "engine/ui/TextField.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenKeyboard.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/Translations.h"

REGISTER(TextField, c) {
    c.field("text", &TextField::text, &TextField::setText)
        .field("longest", &TextField::longest)
        .field("takesSpaces", &TextField::takesSpaces)
        .field("hint", &TextField::hint);
}

constexpr int64_t BLINK_MILLISECONDS = 500;
constexpr double HINT_OPACITY = 0.5;

TextField::TextField() {
    focusable = true;
    mouse = Mouse::Take;
    lostFocus.connect(this, [] { closeScreenKeyboard(); });
}

std::string TextField::text() const { return textOf(letters); }
void TextField::setText(std::string text) {
    letters = characters(text);
    at = letters.size();
    madeFor = 0;
}

void TextField::insert(std::string_view text) {
    std::u32string added = characters(text);
    std::erase_if(added, [this](char32_t letter) { return letter < ' ' || (letter == ' ' && !takesSpaces); });
    if (longest > 0) added.resize(std::min(added.size(), size_t(std::max(0, longest - int(letters.size())))));
    if (added.empty()) return;
    letters.insert(at, added);
    at += added.size();
    edited();
}
void TextField::eraseBefore() {
    if (at == 0) return;
    letters.erase(--at, 1);
    edited();
}
void TextField::eraseBehind() {
    if (at == letters.size()) return;
    letters.erase(at, 1);
    edited();
}
void TextField::edited() {
    madeFor = 0;
    changed(text());
}

void TextField::onInput(InputEvent& event) {
    if (event.kind == InputEvent::Kind::Text) {
        insert(event.text);
        event.handled = true;
    } else if (event.kind == InputEvent::Kind::MouseButton && event.pressed && event.button == MOUSE_LEFT) {
        // `setCaret` limits the place: the layout of an empty field is that of its hint.
        setCaret(layout().letterAt(event.position.x - padding().left + shift));
        openScreenKeyboard(shownArea()); // handhelds with touch screens need it
        event.handled = true;
    } else if (event.isPad() && input().begins(event, "ui_accept")) {
        openScreenKeyboard(shownArea());
        event.handled = true;
    }
    if (event.kind != InputEvent::Kind::Key) return;
    // Keys that move the caret may not move the focus as well.
    constexpr Key MOVERS[] = {Key::Left, Key::Right, Key::Home, Key::End, Key::KeypadEnter};
    bool writes = event.key < Key(UNPRINTED) && event.key != Key::Escape && event.key != Key::Tab;
    event.handled = writes || std::ranges::find(MOVERS, event.key) != std::end(MOVERS);
    if (!event.pressed) return;
    if (writes && !isTextHeard()) openScreenKeyboard(shownArea());
    switch (event.key) {
    case Key::Backspace: return eraseBefore();
    case Key::Delete: return eraseBehind();
    case Key::Left: return setCaret(at - (at > 0));
    case Key::Right: return setCaret(at + 1);
    case Key::Home: return setCaret(0);
    case Key::End: return setCaret(letters.size());
    case Key::Enter:
    case Key::KeypadEnter:
        if (!event.repeat) confirmed(text());
        return;
    default:
        if (event.command && event.key == Key('v')) insert(input().clipboard());
        if (event.command && event.key == Key('c')) input().setClipboard(text());
    }
}

const TextLayout& TextField::layout() const {
    if (std::exchange(madeFor, fonts().changes()) == fonts().changes()) return made;
    TextSpan all{.text = text(), .settings = look("font").font()};
    if (letters.empty()) all.text = translated(hint);
    made.set({all});
    return made;
}

Sides TextField::padding() const { return look("normal").padding(); }
Vec2 TextField::contentSize(double) const { return Vec2(0, layout().size().y) + padding().sum(); }

void TextField::draw(Canvas& canvas) const {
    bool active = hasFocus() || looksFocused;
    look(active ? "focus" : "normal").drawBox(canvas, area());
    auto& text = layout();
    Rect inside = within(area(), padding());
    double caret = letters.empty() ? 0 : text.caretAt(at);
    shift = clamp(shift, caret - inside.size.x + 2, caret); // keeps the caret visible
    shift = std::max(0.0, std::min(shift, text.size().x - inside.size.x + 2.0));
    canvas.beginClip({inside.position.x, 0, inside.size.x, size().y});
    auto settings = look("font").font();
    Colour colour = settings ? settings->colour : Colour();
    text.draw(canvas, {.at = inside.position - Vec2(shift, 0)},
              {1, 1, 1, letters.empty() ? HINT_OPACITY : 1.0});
    if (active && Program::current->milliseconds() / BLINK_MILLISECONDS % 2 == 0)
        canvas.rect({inside.position.x + caret - shift, inside.position.y, 2, inside.size.y}, colour);
    canvas.endClip();
}

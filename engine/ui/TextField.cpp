/*
 * Keeps the text as one array of characters with a caret index into it, and turns input events
 * into edits of both. Insertions and deletions end in `edited`, which marks the layout as stale
 * and then sends `changed`; `setText` only does the first. The layout is made again when `layout`
 * is next asked for it. `draw` works out how far a long text is shifted, and a later click uses
 * that same shift to find its letter.
 */
#include "engine/ui/TextField.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/input/ScreenKeyboard.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Fonts.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Translations.h"

REGISTER(TextField, c) {
    c.field("text", &TextField::text, &TextField::setText)
        .field("longest", &TextField::longest)
        .field("hint", &TextField::hint)
        .choice("takes", &TextField::takes, {"text", "address", "digits"});
}

constexpr int64_t BLINK_MILLISECONDS = 500;
constexpr double HINT_OPACITY = 0.5;

TextField::TextField() {
    focusable = true;
    mouse = Mouse::Take;
    gotFocus.connect(this, [this] {
        // The key that moved the focus here may still send its letter afterwards. Remembering the
        // key lets `onInput` drop that text.
        arrivedBy = input().newestKey();
        isNew = true;
    });
    lostFocus.connect(this, [] { closeScreenKeyboard(); });
}

std::string TextField::text() const { return textOf(letters); }
void TextField::setText(std::string text) {
    letters = characters(text);
    at = letters.size();
    madeFor = 0;
}

bool TextField::takesLetter(char32_t letter) const {
    if (takes == Takes::Digits) return letter >= '0' && letter <= '9';
    // Line breaks and tabs have lower codes than the space and are refused, so pasted text stays
    // on one line.
    return letter > ' ' || (letter == ' ' && takes == Takes::Text);
}
void TextField::insert(std::string_view text) {
    std::u32string added = characters(text);
    std::erase_if(added, [this](char32_t letter) { return !takesLetter(letter); });
    // With `longest` 8 and 6 letters present, 5 added ones are cut to 2. A text from `setText` may
    // already be longer than `longest`; the room is then 0, not negative.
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

// Players without a keyboard type with keys on the screen: those of the system, or else the game's own.
void TextField::showKeys(bool alsoOwn) {
    if (!openScreenKeyboard(shownArea()) && alsoOwn && ui().showKeys) ui().showKeys(*this);
}

void TextField::onInput(InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (event.kind == Kind::Text) {
        if (arrivedBy == Key::None || arrivedBy != input().newestKey()) insert(event.text);
        event.handled = true;
    } else if (event.kind == Kind::MouseButton && event.button == MOUSE_LEFT && event.pressed) {
        // `setCaret` limits the place: the layout of an empty field is that of its hint.
        setCaret(layout().letterAt(event.position.x - padding().left + shift));
        showKeys(!std::exchange(isNew, false) && takes != Takes::Text); // own keys: with the second click
        event.handled = true;
    } else if (event.kind == Kind::MouseButton && event.button == MOUSE_RIGHT) {
        if (event.pressed) grabFocus(), insert(input().clipboard());
        event.handled = true;
    } else if (event.isPad() && input().begins(event, "ui_accept")) {
        showKeys(true);
        event.handled = true;
    }
    if (event.kind != Kind::Key) return;
    // A new press ends the wait, even one of the same key, so its letter counts. Repeats don't, so
    // a key still held since it moved the focus types nothing.
    if (event.pressed && !event.repeat) arrivedBy = Key::None;
    // Keys that move the caret may not move the focus as well, except at the ends of the text.
    constexpr Key MOVERS[] = {Key::Left, Key::Right, Key::Home, Key::End, Key::KeypadEnter};
    bool writes = event.key < Key(UNPRINTED) && event.key != Key::Escape && event.key != Key::Tab;
    // Tested before the caret moves: Left at 1 goes to 0 and is used up, and only the next press
    // at 0 may move the focus. Repeats stay here, so a held key stops at the end.
    bool isAtEnd = event.key == Key::Left ? at == 0 : event.key == Key::Right && at == letters.size();
    event.handled =
        writes || (std::ranges::find(MOVERS, event.key) != std::end(MOVERS) && (!isAtEnd || event.repeat));
    if (!event.pressed) return;
    if (writes && !isTextHeard()) openScreenKeyboard(shownArea());
    switch (event.key) {
    case Key::Backspace: return eraseBefore();
    case Key::Delete: return eraseBehind();
    // `at` is unsigned: 0 - 1 would wrap to a huge number, which `setCaret` would turn into the
    // end of the text.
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
    // With 100 pixels inside and the caret at 150, the shift is at least 52, which leaves room for
    // the caret's own 2 pixels.
    shift = clamp(shift, caret - inside.size.x + 2, caret); // keeps the caret visible
    // After deletions this pulls the text back, so no gap stays at the right: a text of 120 in 100
    // pixels is shifted by 22 at most. A text that fits gets 0.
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

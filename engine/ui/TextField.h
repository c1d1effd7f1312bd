// A field to type one line of text.
#pragma once
#include "engine/ui/Control.h"
#include "engine/ui/TextLayout.h"

class TextField : public Control {
    NODE(TextField, Control)
public:
    TextField();
    std::string text() const;
    void setText(std::string text); // doesn't send `changed`; the caret goes to the end
    size_t caret() const { return at; }
    void setCaret(size_t character) { at = std::min(character, letters.size()); }

    void insert(std::string_view text); // inserts at the caret, up to `longest`
    void eraseBefore();                 // deletes the character before the caret
    void eraseBehind();

    int longest = 0;                                      // most characters; 0: no limit
    enum class Takes : uint8_t { Text, Address, Digits }; // an address has no spaces
    Takes takes = Takes::Text;
    std::string hint;              // a text or its key, shown while the field is empty
    bool looksFocused = false;     // true: drawn as focused, for example while on-screen buttons type in it
    Signal<std::string> changed;   // sent after changes by the player, insert and erase
    Signal<std::string> confirmed; // sent when the player presses Enter

    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;
    void contentChanged() override {
        madeFor = 0;
        Super::contentChanged();
    }
    void onInput(InputEvent& event) override;

private:
    bool takesLetter(char32_t letter) const;
    void showKeys(bool alsoOwn);
    void edited();
    const TextLayout& layout() const;
    Sides padding() const;

    std::u32string letters;
    Key arrivedBy = Key::None; // the key that led here: its text isn't meant for this field
    bool isNew = false;        // no click yet since it got the focus
    size_t at = 0;
    mutable TextLayout made;
    mutable uint32_t madeFor = 0;
    mutable double shift = 0; // pixels that a text longer than the field is moved to the left
};

// One line to write in.
#pragma once
#include "engine/ui/Control.h"
#include "engine/ui/TextLayout.h"

class TextField : public Control {
    NODE(TextField, Control)
public:
    TextField();
    std::string text() const;
    void setText(std::string text); // silently; the caret goes to its end
    size_t caret() const { return at; }
    void setCaret(size_t character) { at = std::min(character, letters.size()); }

    void insert(std::string_view text); // at the caret, as much as there is room for
    void eraseBefore();                 // the caret
    void eraseBehind();

    int longest = 0;               // in characters; 0: any length
    std::string hint;              // a text or key, shown while it is empty
    bool looksFocused = false;     // a pad of buttons writes in it, say
    Signal<std::string> changed;   // by the player or by the operations above
    Signal<std::string> confirmed; // with Enter

    void draw(Canvas& canvas) const override;

protected:
    Vec2 contentSize(double width) const override;
    void contentChanged() override {
        madeFor = 0;
        Super::contentChanged();
    }
    void onInput(InputEvent& event) override;

private:
    void edited();
    const TextLayout& layout() const;
    Sides padding() const;

    std::u32string letters;
    size_t at = 0;
    mutable TextLayout made;
    mutable uint32_t madeFor = 0;
    mutable double shift = 0; // of a text that is longer than the field
};

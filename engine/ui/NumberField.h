// A field for a number, with buttons to lower and raise it.
//   Repeats: { class: NumberField, title: repeats, highest: 100 }
#pragma once
#include "engine/ui/LineBox.h"

class Label;
class TextField;

class NumberField : public RowBox {
    NODE(NumberField, RowBox)
public:
    double lowest = 0, highest = 100, step = 1;
    std::string title() const; // text before the field, not translated
    void setTitle(const std::string& title);

    double value() const { return now; }
    void setValue(double value); // takes the nearest allowed value; doesn't send `changed`
    Signal<double> changed;      // sent when the player changes it
    // Sent with a typed text that is no number. The field then shows the number from before.
    Signal<std::string> refused;

    NumberField();

private:
    void take(double value);
    void leave();
    std::optional<double> written() const;

    double now = 0, kept = 0; // kept: the value before the player began to write
    Label* label;
    TextField* field;
};

// A number to write, with a step down and up beside it.
//   Repeats: { class: NumberField, title: repeats, highest: 100 }
#pragma once
#include "engine/ui/LineBox.h"

class Label;
class TextField;

class NumberField : public RowBox {
    NODE(NumberField, RowBox)
public:
    double lowest = 0, highest = 100, step = 1;
    std::string title() const; // before it, as it is
    void setTitle(const std::string& title);

    double value() const { return now; }
    void setValue(double value); // the nearest that it may have; silently
    Signal<double> changed;      // by the player
    Signal<std::string> refused; // what was written there and is no number: the last one is back

    NumberField();

private:
    void take(double value);
    void leave();
    std::optional<double> written() const;

    double now = 0, kept = 0; // the second before somebody writes
    Label* label;
    TextField* field;
};

/*
 * Gives `CountWatcher` the team of the parent converter and, as its value, 1 while that converter
 * is OPENING and 0 in its other states.
 */
#include "content/achievements/CountWatcher.h"
#include "content/gadgets/converter/Converter.h"

// Achievement: a team's converter has finished ten conversions.
class ConverterWatcher : public CountWatcher {
    NODE(ConverterWatcher, CountWatcher)
    const std::string& teamId() const override { return as<Converter>(parent())->teamId; }
    int value() const override { return as<Converter>(parent())->state == Converter::State::OPENING; }
};
REGISTER(ConverterWatcher, c) {}

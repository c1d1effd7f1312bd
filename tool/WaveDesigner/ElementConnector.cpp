/*
 * Draws a line between two cards and lets a slider choose the pause between them. `init` works out
 * both ends once from the cards' positions, so it must run after they are placed and again when
 * they move. A change of the slider updates `timeIndex`, then the text, and is then passed on by
 * `timeIndexChanged`.
 */
#include "tool/WaveDesigner/ElementConnector.h"
#include "engine/core/Text.h"
#include "engine/render/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "systems/style/Style.h"
#include "tool/WaveDesigner/WaveElement.h"

REGISTER(ElementConnector, c) {}

constexpr float LINE_Y = 60, LINE_WIDTH = 4;

static List pauses() { return gamePropertyList("monsters.timebetweenmonsters"); }

void ElementConnector::onBuilt() {
    auto slider = descendant<Slider>("Time");
    slider->lowest = NO_PAUSE;
    // With five pauses the slider runs from -1, for no pause, to 4.
    slider->highest = double(pauses().size()) - 1;
    slider->changed.connect(this, [this](double index) {
        timeIndex = int(index);
        showTime();
        timeIndexChanged(timeIndex);
    });
}

void ElementConnector::init(WaveElement* first, WaveElement* second, int index) {
    from = first, to = second, timeIndex = index;
    auto anchor = [](const WaveElement* card) {
        return card->position() + Vec2(card->leastSize().x / 2, LINE_Y);
    };
    start = anchor(first), end = anchor(second);
    auto plate = child<Control>("Plate");
    // Centres the plate on the line: ends at x 100 and 300 and a plate 80 wide put its left edge
    // at 160.
    plate->setPosition(((start + end) / 2 - plate->leastSize() / 2).round());
    descendant<Slider>("Time")->setValueSilently(index);
    showTime();
}

void ElementConnector::showTime() {
    List all = pauses();
    // The test for negative numbers comes first, since -1 as a size_t would be huge. An index that
    // fits no pause is shown as a bare number, so the text never reads beyond the list.
    bool isPause = timeIndex >= 0 && size_t(timeIndex) < all.size();
    descendant<Label>("Pause")->setText(
        isPause                 ? formatted("%s: %s s", timeIndex, decimal(all[size_t(timeIndex)].real()))
        : timeIndex == NO_PAUSE ? "together"
                                : std::to_string(timeIndex));
}

void ElementConnector::draw(Canvas& canvas) const { canvas.line(start, end, LINE_WIDTH, Style->LIVE); }

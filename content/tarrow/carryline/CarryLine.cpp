/*
 * Draws a line between two nodes that it holds weakly, and frees itself in the first frame in
 * which either is gone. So connect() has to be called before the first frame.
 */
#include "content/tarrow/carryline/CarryLine.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Seat.h"
#include "content/tarrow/Tarrow.h"
#include "systems/style/Style.h"

REGISTER(CarryLine, c) {}

void CarryLine::connect(Node2D* from, Carryable* to) {
    carrier = from;
    towed = to;
    points = {from->globalPosition(), to->globalPosition()};
}
void CarryLine::onReady() { Style->init(this); }

// Updates both ends to where their nodes are drawn, which is between their positions in two physics steps.
void CarryLine::frame(double) {
    if (!carrier || !towed) return free();
    setVisible(towed->isVisible());
    points = {toLocal(hook()),
              toLocal(towed->shownGlobalTransform(Program::current->shareOfStep()).position)};
}

Vec2 CarryLine::hook() const {
    auto tarrow = as<Tarrow>(carrier);
    // In a seat that offers an end for the line, the line starts there instead of at the carrier.
    if (Seat* seat = tarrow ? tarrow->getStation() : nullptr)
        if (auto end = seat->carryLineEnd()) return *end;
    return carrier->shownGlobalTransform(Program::current->shareOfStep()).position;
}

// The keys of a seated player. They end when the player gets up, when the seat closes or when the Tarrow
// disappears, whatever comes first.
#pragma once
#include "systems/input/InputProcessor.h"

class SeatInputProcessor : public InputProcessor {
    NODE(SeatInputProcessor, InputProcessor)
public:
    SeatInputProcessor() { stopSuccessors = false; }
    void leave(); // gives up the seat at once, not with the next frame
    void handleStop() override;

protected:
    virtual void giveUpSeat() = 0;
    bool hasLeft() const { return left; }

private:
    bool left = false;
};

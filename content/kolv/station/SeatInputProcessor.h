// The keys of somebody who has sat down. They end once, whichever way out comes first: that player gets up,
// the seat closes, or its Tarrow goes.
#pragma once
#include "systems/input/InputProcessor.h"

class SeatInputProcessor : public InputProcessor {
    NODE(SeatInputProcessor, InputProcessor)
public:
    SeatInputProcessor() { stopSuccessors = false; }
    void leave(); // at once, not with the next frame
    void handleStop() override;

protected:
    virtual void giveUpSeat() = 0;
    bool hasLeft() const { return left; }

private:
    bool left = false;
};

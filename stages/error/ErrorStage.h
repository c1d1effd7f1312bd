// Shows an error message with a button to the title.
#pragma once
#include "game/stage/Stage.h"

class ErrorStage : public Stage {
    NODE(ErrorStage, Stage)
public:
    void onBuilt() override;
    void beforeStart() override;

protected:
    virtual void goOn();
};

#include "stages/level/LevelCanvas.h"
#include "engine/ui/Control.h"
#include "systems/style/Style.h"

REGISTER(LevelCanvas, c) {}

void LevelCanvas::onBuilt() { areaLimiter = child<Control>("AreaLimiter"); }
void LevelCanvas::onReady() { Style->init(this); }
void LevelCanvas::add_popup(Node* popup) { areaLimiter->add(popup); }

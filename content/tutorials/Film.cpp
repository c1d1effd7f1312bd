#include "content/tutorials/Film.h"
#include "engine/render/View.h"
#include "engine/scene/Timeline.h"
#include "engine/ui/Picture.h"

REGISTER(Film, c) {}

void Film::onBuilt() {
    view = child<View>("View");
    child<Picture>("Screen")->setPicture(view->texture());
}
void Film::play() {
    view->setResting(false);
    auto timeline = view->child<Timeline>("Timeline");
    timeline->play("film");
    timeline->seek(0); // puts everything into its place, even if the film is halted at once
}
void Film::pause() { view->setResting(true); }
bool Film::isPlaying() const { return !view->isResting(); }

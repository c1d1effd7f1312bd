/*
 * Spreads one text of the tutorial panel over two labels.
 */
#include "content/weapons/tesla/tutorial/TeslaTutorial.h"

REGISTER(TeslaTutorial, c) {}

void TeslaTutorial::onReady() {
    Super::onReady();
    splitTutorialText("level.tutorial.tesla.panel2content1", "LabelDesc1_1", "LabelDesc1_2");
}

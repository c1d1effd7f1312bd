/*
 * Hands one text key and two label names to splitTutorialText once the base class is ready.
 */
#include "content/weapons/sword/tutorial/SwordTutorial.h"

REGISTER(SwordTutorial, c) {}

void SwordTutorial::onReady() {
    Super::onReady();
    splitTutorialText("level.tutorial.sword.panel2content1", "LabelDesc2_1", "LabelDesc2_2");
}

/*
 * Once the base class is ready, spreads the texts of two panels over two labels each.
 */
#include "content/weapons/artillery/tutorial/ArtilleryTutorial.h"

REGISTER(ArtilleryTutorial, c) {}

void ArtilleryTutorial::onReady() {
    Super::onReady();
    splitTutorialText("level.tutorial.artillery.panel1content1", "LabelDesc1_1", "LabelDesc1_2");
    splitTutorialText("level.tutorial.artillery.panel2content1", "LabelDesc2_1", "LabelDesc2_2");
}

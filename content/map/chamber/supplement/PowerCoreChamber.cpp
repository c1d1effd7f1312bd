/*
 * Makes a gadget chamber wait for water after it has been dug out. The grabber stays off until
 * then; its catch is sent through the synchronizer, and each copy of the chamber that gets the
 * call opens itself. The grabber's `spent` is both its own state and the saved mark that the water
 * is here.
 */
#include "content/map/chamber/supplement/PowerCoreChamber.h"
#include "content/shared/ResourceGrabber.h"
#include "engine/render/AnimatedSprite.h"
#include "systems/network/Network.h"

REGISTER(PowerCoreChamber, c) {
    c.field("synchronizer", &PowerCoreChamber::synchronizer)
        .remote("_powerCoreChamberOpen", &PowerCoreChamber::powerCoreChamberOpen, FromHost);
}

void PowerCoreChamber::onBuilt() {
    Super::onBuilt();
    grabber = child<ResourceGrabber>("ResourceGrabber");
    // Otherwise it could catch water while the chamber is still in the rock.
    grabber->disable();
    grabber->grabbedResource.connect(this, &PowerCoreChamber::openForAll);
    child<Node2D>("Resource")->hide();
    child<Node2D>("WaterShineSprite")->hide();
}

void PowerCoreChamber::onExcavated() {
    // If the run was saved while the water was flying here, the chamber already has its water, and opens.
    if (grabber->spent && Network->isServer()) return openForAll();
    grabber->enable();
    shine();
}
Task PowerCoreChamber::shine() {
    auto glint = child<AnimatedSprite>("WaterShineSprite");
    glint->setVisible(true);
    // Runs beside the game and ends by itself: after each pause of 2 to 3.5 seconds it looks
    // whether the chamber still waits.
    while (currentState == REVEALED) {
        glint->restart();
        co_await seconds(Program::current->random.real(2, 3.5));
    }
}

void PowerCoreChamber::openForAll() {
    synchronizer->networkRpc(remote(this, &PowerCoreChamber::powerCoreChamberOpen), HERE_TOO);
}
void PowerCoreChamber::powerCoreChamberOpen() {
    tileRevealed(coord);
    open();
}
void PowerCoreChamber::onOpening() {
    // Set here too, so that it also holds on peers whose own grabber caught nothing.
    grabber->spent = true;
    Super::onOpening();
    // Brings out the power core, which stays hidden before OPENING.
    showState();
}

void PowerCoreChamber::showState() {
    Super::showState();
    child<Node2D>("Resource")->setVisible(currentState == OPENING || currentState == OPEN);
    if (currentState > REVEALED) child<Node2D>("WaterShineSprite")->hide();
}

void PowerCoreChamber::keep(SaveRecord& save) {
    save("spent", grabber->spent);
    Super::keep(save);
}

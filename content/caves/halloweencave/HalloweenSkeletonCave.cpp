/*
 * Using the skeleton claims it, pulls the Tarrow over and, after a short hold, plays an explosion.
 * The bones vanish and the skin is given at the frame of the explosion that covers them. taker is
 * set from the claim until that frame, and keep relies on this to recognise an unfinished
 * exchange.
 */
#include "content/caves/halloweencave/HalloweenSkeletonCave.h"
#include "content/map/chamber/gift/GiftChamber.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Tween.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"

REGISTER(HalloweenSkeletonCave, c) {}

namespace {
constexpr double PULL_SECONDS = 0.2, HOLD_SECONDS = 0.5;
constexpr int FULL_FLASH_FRAME = 2; // frame of the explosion that hides how the bones vanish
constexpr const char* SKIN_ID = "skin3";
} // namespace

void HalloweenSkeletonCave::onBuilt() {
    Super::onBuilt();
    explosion = child<AnimatedSprite>("Explosion");
    explosion->hide();
    explosion->frameShown.connect(this, &HalloweenSkeletonCave::frameShown);
    explosion->finished.connect(this, [this] { explosion->hide(); });
}
void HalloweenSkeletonCave::onRevealed() {
    Super::onRevealed();
    sound("DiscoverySound");
}

bool HalloweenSkeletonCave::canUse(Tarrow* tarrow, int) const {
    return hasFind && !traitOf(tarrow->techId, "halloweencave").isNone();
}

void HalloweenSkeletonCave::used(Tarrow* tarrow, int) {
    if (!hasFind || !tarrow) return;
    // Claims the find at once, but showState waits for the flash, so the bones stay visible until
    // then.
    hasFind = false;
    taker = tarrow;
    // Only the machine that this Tarrow belongs to moves it.
    if (tarrow->peerId == Network->peerId()) {
        tarrow->externallyMoved = true;
        tarrow->moveDirectionInput = {};
        explosion->tween()
            .to(tarrow, "position",
                tarrow->position() + child<Node2D>("Usable")->globalPosition() - tarrow->globalPosition(),
                PULL_SECONDS)
            .ease(Easing::Cubic);
    }
    // The hold of 0.5 seconds outlasts the pull of 0.2, so the Tarrow has arrived before letGo
    // gives control back.
    explosion->after(HOLD_SECONDS, [this] { takeSkeleton(); });
}
void HalloweenSkeletonCave::letGo() {
    if (taker) taker->externallyMoved = false;
}
void HalloweenSkeletonCave::takeSkeleton() {
    letGo();
    sound("ActivatedSound");
    explosion->show();
    explosion->restart();
}
void HalloweenSkeletonCave::frameShown(int frame) {
    // While hasFind is set nobody has used the skeleton, and the frame means nothing.
    if (hasFind || frame != FULL_FLASH_FRAME) return;
    showState();
    if (taker) GiftChamber::giveSkin(SKIN_ID, *taker);
    taker = nullptr;
}

// A Tarrow that takes the skeleton wears its suit only a moment later. If the run is saved before that, the
// skeleton still lies there in the save.
void HalloweenSkeletonCave::keep(SaveRecord& save) {
    bool isSaved = !save.isReading() && !save.isForPeers(), isThere = hasFind;
    if (isSaved && taker) hasFind = true;
    Super::keep(save);
    // The changed value was meant for the record alone; the running game goes on with the skeleton
    // taken.
    if (isSaved) hasFind = isThere;
}

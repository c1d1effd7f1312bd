/*
 * Lets players pluck the pieces of a cave one at a time. A piece passes a press on to its cave
 * together with its index. The cave then marks the piece as asked for, and either refused or used
 * clears that mark. Only the server counts down the regrowth, and it announces a piece that has
 * grown back through changed().
 */
#include "content/caves/PickUpCave.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(PickUp, c) {}
REGISTER(PickUpCave, c) { c.field("gives", &PickUpCave::gives).field("regrowth", &PickUpCave::regrowth); }

// A piece has to be a direct child of a node that is a SharedUse, as its callers use the result at
// once.
SharedUse* PickUp::cave() const { return as<SharedUse>(parent()); }
bool PickUp::canFocusUse(Tarrow* tarrow) { return !isAsked && cave()->canUse(tarrow, index); }
bool PickUp::useHit(Tarrow* tarrow) { return cave()->use(tarrow, index); }

void PickUpCave::onBuilt() {
    Super::onBuilt();
    for (auto& node : children())
        if (auto piece = as<PickUp>(node.get())) {
            // Taken before the push, the index equals the piece's position in the vector, by which
            // canUse, pressed, refused and used find it.
            piece->index = int(pieces.size());
            pieces.push_back(piece);
        }
}

// A piece disappears as soon as it is asked for, before the answer is known; refused brings it
// back.
void PickUpCave::showPiece(PickUp& piece) const {
    piece.setVisible(!piece.taken && !piece.isAsked);
    Usable::update(piece);
}
void PickUpCave::pressed(Tarrow*, int what) {
    pieces[size_t(what)]->isAsked = true;
    showPiece(*pieces[size_t(what)]);
}
void PickUpCave::refused(Tarrow*, int what) {
    pieces[size_t(what)]->isAsked = false;
    showPiece(*pieces[size_t(what)]);
}

void PickUpCave::used(Tarrow* tarrow, int what) {
    PickUp& piece = *pieces[size_t(what)];
    piece.isAsked = false;
    // The request has ended by now, but a piece that is already taken must not hand out a second
    // drop.
    if (piece.taken) return;
    constexpr double LONGEST_STREAK = 2;
    piece.taken = true;
    showPiece(piece);
    sound("TakenSound");
    Level->drops->handOut(gives, piece.globalPosition(), tarrow);
    // With a regrowth of [0.2, 2.1] and 100 seconds between waves, the piece returns after 20 to
    // 210 seconds. Without a player, the wave time of "team1" counts.
    if (growsBack() && Network->isServer())
        piece.regrowCooldown =
            GameWorld->getTimeBetweenWaves(tarrow ? tarrow->teamId : "team1") *
            Data->stabilizedRandomFloat(regrowth.x, regrowth.y, gives + "cave", LONGEST_STREAK);
}

void PickUpCave::frame(double dt) {
    if (!growsBack() || !Network->isServer()) return;
    for (PickUp* piece : pieces) {
        // The cooldown runs only for taken pieces, because the first condition skips the
        // subtraction for all others.
        if (!piece->taken || (piece->regrowCooldown -= dt) > 0) continue;
        piece->taken = false;
        showPiece(*piece);
        changed();
    }
}

void PickUpCave::keep(SaveRecord& save) {
    Super::keep(save);
    for (PickUp* piece : pieces) {
        // Pieces that never grow back are saved with the opposite meaning: "iron1" is true while
        // Iron1 is still there.
        bool isThere = !piece->taken;
        if (growsBack())
            save(piece->name() + "_taken", piece->taken)(piece->name() + "_regrowCooldown",
                                                         piece->regrowCooldown);
        else if (save(lowerCase(piece->name()), isThere); save.isReading())
            piece->taken = !isThere;
        if (save.isReading()) showPiece(*piece);
    }
}

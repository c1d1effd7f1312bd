/*
 * Carries a chamber through its states, from hidden in the rock to used up. The mine drives the
 * first half: tileRevealed() shows the chamber, and tileDestroyed() takes cells off the cover
 * until onExcavated() tells the derived class, which may then call open(). The derived class
 * itself moves the state from OPENING to OPEN, and used() ends in EMPTY. Cells of the cover are
 * relative to coord, while the mine reports its own cells. restore() sets up the same picture from
 * stored data and needs coord and tileCoords to be known first.
 */
#include "content/map/chamber/Chamber.h"
#include "content/map/drops/Drops.h"
#include "engine/core/TextForm.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/TilePicture.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/audio/Audio.h"
#include "systems/audio/Sound.h"
#include "systems/logger/Logger.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"

REGISTER(Chamber, c) {
    c.field("drop_type", &Chamber::dropType)
        .field("type", &Chamber::type)
        .field("coverCells", &Chamber::coverCells);
}

namespace {
constexpr int COVER_SOURCE = 2; // number in content/map/rocks/rocks.yaml: the picture of medium-hard rock
constexpr double AUDIBLE_DISTANCE = 8 * TILE_SIZE;
} // namespace

void Chamber::onBuilt() {
    ambience = descendant<AmbienceFade>("ChamberAmb");
    // Kept as a value because derived classes may free the Usable part, while getCenter() is still
    // asked for the place afterwards.
    if (auto usable = child<Node2D>("Usable")) usePoint = usable->position();
    tileCover = child<TilePicture>("TileCover");
    look = Shared<Material>(*Material::load("content/map/chamber/buried"));
    wear(*this, look); // until all cells are dug out, only the parts in open cells are visible
    // Without a cover, isExcavated() is true from the start, and `dark` stays null, which
    // takeLight() allows for.
    if (!tileCover) return showWhole();
    dark = Shared<Material>(*Material::load("content/map/chamber/cover"));
    tileCover->setMaterial(dark);
    // Neighbouring cells get neighbouring parts of the rock's picture.
    for (Vec2i cell : coverCells) tileCover->layers.set(0, cell, {COVER_SOURCE, cell});
}

void Chamber::showWhole() { look->set("buried", 0.0); }
void Chamber::takeLight() {
    for (auto& material : {look, dark})
        if (material && map()) map()->showIn(*material);
}

void Chamber::place(Vec2i at) {
    tileCoords = coverCells;
    Super::place(at);
}

void Chamber::onEnter() {
    Style->init(this);
    if (tileCover) tileCover->setTint(Style->TILE_COVER_MODULATE);
    trimCover();
    // Done later, as a new mine makes the pictures that its shaders read (MapPictures) only after its
    // chambers.
    later([this] { takeLight(); });
}

void Chamber::frame(double) {
    if (!ambience) return;
    // A hidden chamber gets no nearest Tarrow, so it stays silent even with a player beside it.
    Tarrow* nearest = isRevealed() ? Tarrows->local.getClosest(globalPosition()) : nullptr;
    if (nearest && nearest->globalPosition().distanceTo(globalPosition()) < AUDIBLE_DISTANCE)
        ambience->start();
    else
        ambience->stop();
}

// ---- dug out ----

Chamber::Cover Chamber::cover() const {
    Cover cells;
    if (tileCover)
        for (Vec2i cell : tileCover->layers.cells(0)) cells[cell] = tileCover->layers.at(0, cell).source;
    return cells;
}
bool Chamber::isExcavated() const { return !tileCover || tileCover->layers.count(0) == 0; }

// Takes the cover off wherever the mine is already open. It neither shows the whole chamber nor
// calls onExcavated(); callers that need this do it themselves.
void Chamber::trimCover() {
    Map* mine = map();
    if (!mine || !tileCover) return;
    for (Vec2i cell : tileCover->layers.cells(0))
        if (mine->isTileEmpty(coord + cell)) tileCover->layers.erase(0, cell);
}

// One revealed cell is enough for the whole chamber, so it does not matter which one it was. In
// any later state the call does nothing.
void Chamber::tileRevealed(Vec2i) {
    if (currentState != HIDDEN) return;
    currentState = REVEALED;
    show();
    onRevealed();
    report("revealed");
}

void Chamber::tileDestroyed(Vec2i cell) {
    if (!tileCover || !tileCover->layers.has(0, cell - coord)) return; // broken tiles may be reported twice
    // The mine's cell becomes one relative to the chamber: with coord (10, 5), cell (11, 6) is (1,
    // 1) in the cover.
    tileCover->layers.erase(0, cell - coord);
    if (!isExcavated()) return;
    showWhole();
    if (currentState == REVEALED) onExcavated();
}

void Chamber::open() {
    if (currentState != REVEALED) return;
    currentState = OPENING;
    if (tileCover) tileCover->free();
    // Cleared at once, so that cover() is empty and isExcavated() is true for what follows, such
    // as onOpening().
    tileCover = nullptr;
    showWhole();
    if (Map* mine = map())
        for (Vec2i cell : tileCoords) mine->removeTileDestroyedListener(this, coord + cell);
    onOpening();
    report("opened");
}

// ---- use ----

void Chamber::used(Tarrow* tarrow, int) {
    if (currentState == EMPTY) return;
    tileRevealed(coord); // reveals the chamber first, as this peer may not have found it yet
    // Does nothing if the chamber is already opening or open. For a hidden one, the state has gone
    // from HIDDEN to REVEALED in the line before, and now goes to OPENING and below to EMPTY, all
    // within this call.
    open();
    // Must come before onUsed(), in which a derived class may free GizmoSpawn.
    if (auto spawn = child<Node2D>("GizmoSpawn"); spawn && !dropType.empty())
        Level->drops->handOut(dropType, spawn->globalPosition(), tarrow);
    currentState = EMPTY;
    onUsed();
    report("used");
}

void Chamber::report(const char* status) const {
    Backend->event("chamber", {{"status", status}, {"coord", tileCoords}, {"type", type}});
}

// ---- saves and late joiners ----

// Only saves contain the chamber's place and type: peers get them with the mine.
void Chamber::keep(SaveRecord& save) {
    std::string scene = scenePath();
    // When saving, this is what gets written. When reading, the record's cover takes its place
    // before restore() applies it.
    Cover rock = cover();
    save.as("chamber", 100)
        .forSaves("coord", coord)
        .forSaves("tileCoords", tileCoords)
        .forSaves("type", type);
    save.forSaves("meta.scenepath", scene)("currentState", currentState, EMPTY)("tileCover", rock);
    if (save.isReading()) restore(rock);
}

void Chamber::restore(const Cover& rock) {
    auto isFound = [this](Vec2i cell) { return map() && map()->isRevealed(coord + cell); };
    if (currentState == HIDDEN && std::ranges::any_of(tileCoords, isFound)) {
        Logger->error("chamber was hidden but should have been revealed", "Chamber.deserialize",
                      Dict{{"coord", coord}});
        currentState = REVEALED;
    }
    // An opening is not continued after loading: the chamber counts as open, and showState() shows
    // the end of it.
    if (currentState == OPENING) currentState = OPEN;
    if (tileCover) {
        tileCover->layers.clear();
        for (auto& [cell, source] : rock)
            if (std::ranges::find(tileCoords, cell) != tileCoords.end())
                tileCover->layers.set(0, cell, {source, cell});
    }
    trimCover();
    // What is left of the cover decides: with tileCoords (0, 0) and (0, 1) and rock on (0, 1)
    // only, the mine is told that the tile at coord + (0, 0) is gone.
    if (Map* mine = map())
        for (Vec2i cell : tileCoords)
            if (!tileCover || !tileCover->layers.has(0, cell)) mine->onTileRemoved(coord + cell);
    // Relies on the order of State, in which OPEN and EMPTY come last.
    if (currentState >= OPEN && tileCover) tileCover->free();
    if (isExcavated()) showWhole();
    setVisible(isRevealed());
    showState();
    // Covers a chamber that was stored after its last cell was dug out but before it opened. No
    // further tileDestroyed() would start its opening.
    if (currentState == REVEALED && isExcavated()) onExcavated();
}

// ---- for derived classes ----

void Chamber::playSound(const char* name) {
    if (auto sound = child<Sound>(name)) sound->startSound();
}
void Chamber::stinger(const std::string& name) {
    // The id is appended directly, so the caller's name has to bring its own separator, such as a
    // trailing underscore.
    Audio->stinger(name + Audio->getClosestTarrowIdOrMusicOverride(globalPosition()), globalPosition());
}
void Chamber::showLastFrame(AnimatedSprite& sprite, const char* animation) {
    // Frames count from 0: of 12 frames, the last is number 11.
    sprite.restore({.animation = animation, .frame = sprite.frameCount(animation) - 1});
}

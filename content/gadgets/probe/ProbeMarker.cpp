/*
 * Keeps one marker for each cell and team, found through a group named after the team. put either
 * prolongs the marker that is there or places a new one. A new marker stays hidden until its delay
 * has run out, then answers with picture and sound, and counts down timeLeft until it frees
 * itself. If the tile is revealed, the marker ends early.
 */
#include "content/gadgets/probe/ProbeMarker.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tree.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(ProbeMarker, c) {}

namespace {
constexpr double ANSWER_SECONDS = 0.6;
struct Echo {
    int code;
    const char* picture;
    double pitch, volume;
};
constexpr Echo ECHOES[] = {{TILE_IRON, "iron", 1.69, 0},
                           {TILE_WATER, "water", 1.98, 0},
                           {TILE_SAND, "sand", 2.52, 0},
                           {TILE_GADGET, "chamber", 1.1, -4}};
constexpr Echo OTHERS{TILE_EMPTY, "chamber", 1, 0};

std::string groupOf(const std::string& teamId) { return teamId + "-probe_markers"; }
} // namespace

std::vector<ProbeMarker*> ProbeMarker::allOf(const std::string& teamId) {
    std::vector<ProbeMarker*> markers;
    // A marker that is being freed can still be in the group. If it counted, put would prolong it
    // and add no new one.
    for (Node* node : tree().group(groupOf(teamId)))
        if (!node->isDying()) markers.push_back(as<ProbeMarker>(node));
    return markers;
}

void ProbeMarker::put(const std::string& teamId, Vec2i cell, double delay, double duration) {
    auto all = allOf(teamId);
    auto present = std::ranges::find(all, cell, &ProbeMarker::tileCoord);
    // A longer time left is kept, and the delay stays as it is: a marker that has already answered
    // does not ping again.
    if (present != all.end()) {
        (*present)->timeLeft = std::max((*present)->timeLeft, duration);
        return;
    }
    auto marker = makeScene<ProbeMarker>("content/gadgets/probe/ProbeMarker");
    // onReady reads these values, so they are set before the marker is added to the map.
    marker->teamId = teamId, marker->tileCoord = cell;
    marker->delay = delay, marker->timeLeft = duration;
    Level->map->addTileOverlayEffect(marker);
    marker->setGlobalPosition(Level->map->getTilePos(cell));
}

void ProbeMarker::onReady() {
    join(groupOf(teamId));
    int code = Level->map->getTileData().getResourcev(tileCoord);
    auto found = std::ranges::find(ECHOES, code, &Echo::code);
    const Echo& echo = found == std::end(ECHOES) ? OTHERS : *found;
    child<AnimatedSprite>("Sprite")->setAnimation(echo.picture);
    auto sound = child<Sound>("EchoSound");
    // The table holds whole pitches, but the sound takes the difference from 1: iron's 1.69
    // becomes 0.69.
    sound->setAdditionalPitch(echo.pitch - 1);
    sound->setAdditionalVolume(echo.volume);
    Style->init(this);
    Level->map->addTileRevealedListener(this, tileCoord);
    hide();
    if (delay <= 0) light(); // a loaded or received marker has already answered
}

void ProbeMarker::light() {
    delay = 0, answering = ANSWER_SECONDS;
    show();
    child<AnimatedSprite>("Sprite")->restart();
}
void ProbeMarker::ping() {
    light();
    child<Sound>("EchoSound")->startSound();
}

// Called when the marked tile becomes visible. The marker ends; if the probe's ring is still on its way, the
// marker answers first.
void ProbeMarker::tileRevealed(Vec2i) {
    if (delay > 0) ping();
    // After a ping just now, 0.6 s remain for the animation. If the answer was long ago, answering
    // is 0 and the marker goes in the next step.
    timeLeft = std::min(timeLeft, answering);
}

void ProbeMarker::physicsStep(double dt) {
    if (delay > 0) {
        if ((delay -= dt) <= 0) ping();
        return;
    }
    answering = std::max(answering - dt, 0.0);
    if ((timeLeft -= dt) > 0) return;
    // The sound outlasts the marker.
    if (auto sound = as<Sound>(child("EchoSound")); sound && sound->shouldPlay) sound->giveTo(parent());
    free();
}

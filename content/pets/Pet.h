// A pet that lives at a Kolv. It sits somewhere, does something now and then, and greets players who come
// home. `Pets` decides which pets there are and where they sit.
//
// Its animations are named after the place and the action: "pos2_idle", "pos2_action_hop". The sound for that
// action is a child with the same name: Pos2ActionHop.
#pragma once
#include "engine/math/Random.h"
#include "engine/scene/Node2D.h"
#include "game/Owned.h"
#include "systems/data/Data.h"

class AnimatedSprite;
class Sound;

class Pet : public Node2D, public Owned, public PropertyListener {
    NODE(Pet, Node2D)
public:
    std::string id;           // "pet1"
    bool looksLeft = false;   // its pictures look to the left
    bool randomAction = true; // true: one random action at a time; false: all actions of a place in a row
    int offsetXWhenFlipped = 0;
    std::vector<std::string> sleepingPositions; // places where it sleeps and greets no player
    Dict emotePositionByAnimationPos;           // places of the speech bubble: "pos2": [4, -22]
    // Drawing order: "kolv1": {pos2: 7}. Without an entry the pet gets the drawing order of its place.
    Dict zIndexByKolv;

    bool hatchedThisRun = false;
    std::string currentPos; // "pos3"

    static std::string posOf(const Node2D& place);
    bool supports(std::string_view pos) const;
    // `seed` decides what the pet does at that place.
    void setPlace(const Node2D& place, bool isMirrored, int64_t seed);
    void emote();

    void propertyChanged(const std::string& key, const Value& before, const Value& now) override;
    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;

private:
    int drawOrderAt(const Node2D& place) const;
    std::vector<std::string> actions() const; // possible actions at its present place
    void goOn();                              // called when an animation has ended
    void start(const std::string& animation);
    AnimatedSprite* body = nullptr;
    Node2D* bubble = nullptr;
    Sound* heard = nullptr;
    Vec2 overHead; // position of the speech bubble, as in its scene
    Random dice;
    double greets = 0; // seconds left of a greeting
};

// Lives at a Kolv: sits somewhere, idles, now and then does something, and greets who comes home. Which there
// are and where they sit, `Pets` says.
//
// Its pictures name what it does where: "pos2_idle", "pos2_action_hop". A child named after one,
// Pos2ActionHop, is the sound to it.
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
    bool looksLeft = false;   // in its pictures
    bool randomAction = true; // one at a time; else all of a place in a row
    int offsetXWhenFlipped = 0;
    std::vector<std::string> sleepingPositions; // there it greets nobody
    Dict emotePositionByAnimationPos;           // "pos2": [4, -22]
    Dict zIndexByKolv;                          // "kolv1": {pos2: 7}; else as the place has it

    bool hatchedThisRun = false;
    std::string currentPos; // "pos3"

    static std::string posOf(const Node2D& place);
    bool supports(std::string_view pos) const;
    void setPlace(const Node2D& place, bool isMirrored, int64_t seed); // and how it will pass its time there
    void emote();

    void propertyChanged(const std::string& key, const Value& before, const Value& now) override;
    void onBuilt() override;
    void onEnter() override;
    void frame(double dt) override;

private:
    int drawOrderAt(const Node2D& place) const;
    std::vector<std::string> actions() const; // where it sits
    void goOn();                              // an animation is over
    void start(const std::string& animation);
    AnimatedSprite* body = nullptr;
    Node2D* bubble = nullptr;
    Sound* heard = nullptr;
    Vec2 overHead; // of the bubble, where its scene has it
    Random dice;
    double greets = 0; // seconds
};

// The mother of all robots. She sleeps, snores, and opens an eye when a Tarrow comes near. Given water she
// eats and has two children, which serve the team that fed her; then she sleeps, longer each time.
#pragma once
#include "content/caves/Cave.h"

class AnimatedSprite;
class ResourceGrabber;

class VovidededCave : public Cave {
    NODE(VovidededCave, Cave)
public:
    enum class Mood : uint8_t { Sleeping, Looking, Awake, Eating };
    Mood mood = Mood::Sleeping;
    double cooldown = 0;      // seconds for which the mother sleeps after a meal, whatever comes near
    uint8_t triggerCount = 0; // meals so far

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void frame(double dt) override;

protected:
    void startVoice() override { snore(true); }

private:
    void fed();
    void eat();
    void turn(const char* animation, const char* noise);
    void animationEnded();
    void frameShown(int frame);
    void spawnDrillbot();
    void digest();
    void snore(bool on);

    bool transitioning = false; // the animation between two moods is playing
    AnimatedSprite* mother = nullptr;
    ResourceGrabber* grabber = nullptr;
    Node2D* wanted = nullptr; // shows what she eats
};

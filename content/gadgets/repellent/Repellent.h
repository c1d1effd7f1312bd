// A still, a small distillery in the Kolv's hall. Between the waves it brews a fluid that holds back the next
// wave once a player releases it. For battles a team can buy one of two abilities: a sour mist that weakens
// monsters, or a cold one that slows them. A unit of water makes the ability last longer for one wave.
#pragma once
#include "content/gadgets/PrimaryGadget.h"
#include "game/Listeners.h"
#include "systems/data/SaveRecord.h"
#include <set>

class AnimatedSprite;

class Repellent : public PrimaryGadget, public Saveable, public LossListener {
    NODE(Repellent, PrimaryGadget)
public:
    // What a press at the gadget is for: to release the fluid, or to pay for an overcharge. The player's
    // machine tells the host, which can't infer it: by then the fluid may be gone.
    enum Press { RELEASE, OVERCHARGE };
    enum class Mode : uint8_t { NOTHING, HEALTH_REDUCTION, SLOWDOWN };
    Mode mode = Mode::NOTHING; // the first ability that the team gets, for the whole run
    bool repellentReady = false, producing = false;
    bool emitting = false; // the fluid is being sprayed, and holds the wave back

    int uses() const override { return 2; }
    bool canOvercharge() const override;
    bool canFocusUse(Tarrow*) override { return (repellentReady && !isNight()) || canOvercharge(); }
    bool canUse(Tarrow* tarrow, int what) const override;
    bool useHit(Tarrow* tarrow) override;
    bool useHold(Tarrow* tarrow) override;
    void pressed(Tarrow*, int) override { play("PressSound"); }
    void used(Tarrow* tarrow, int what) override;
    void refused(Tarrow* tarrow, int what) override;

    bool executeBattle1() override;
    void remoteExecuteBattle1() override;
    std::string getBattleAbilityName() const override;
    double getBattleAbilityDuration() const;
    void remove() override;
    void onGameLost() override;

    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void onLeave() override;
    void frame(double dt) override;

private:
    void changed(); // on the host: shows its state and sends it to all peers
    void brew(double dt);
    void holdBack() const;

    void choose(Mode wanted, double bought);
    void setUses(int uses, int before);
    void changeWave(bool isPresent, bool wasPresent);
    void run();
    void treatMonsters();
    void weaken(double more);
    void deactivate();

    void show();
    void play(std::string_view sound) const;

    double grownAfter = 0;              // seconds that the fluid takes to brew
    double remaining = 0;               // seconds left of the ability
    double vulnerabilityChange = 0;     // what the ability has added to the damage that monsters take
    std::set<int64_t> affectedMonsters; // UIDs of monsters that the mist has already affected
    bool wasReady = false;
    AnimatedSprite* still = nullptr;
    Weak<Node2D> air; // the mist over the land around the Kolv
};

// A tree in a tub in the Kolv's hall. By day it grows a fruit. The player who eats it flies and drills
// faster, until moving and digging have used up the effect. For the night a team can buy one of two
// abilities: roots that catch and hold monsters in front of the Kolv, or shields on the hull that take shots.
// A unit of water makes the ability stronger for one wave, and gives it one more use.
#pragma once
#include "content/gadgets/PrimaryGadget.h"
#include "content/gadgets/orchard/OrchardRoot.h"
#include "content/gadgets/orchard/OrchardShield.h"
#include "game/Listeners.h"
#include "systems/data/SaveRecord.h"
#include <map>

class AnimatedSprite;

class Orchard : public PrimaryGadget, public Saveable, public TarrowsChangedListener {
    NODE(Orchard, PrimaryGadget)
public:
    // What a press on the tree means. It is sent with the press, as the fruit may be gone when the host hears
    // of it.
    enum Press { EAT, OVERCHARGE };
    enum class Mode : uint8_t { NOTHING, ROOTS, SHIELD };
    bool plantReady = false, producing = false; // a fruit is ripe; a fruit is growing
    Mode mode() const;

    int uses() const override { return 2; }
    bool canOvercharge() const override;
    bool canFocusUse(Tarrow*) override { return plantReady || canOvercharge(); }
    bool canUse(Tarrow* tarrow, int what) const override;
    bool useHit(Tarrow* tarrow) override { return use(tarrow, plantReady ? EAT : OVERCHARGE); }
    bool useHold(Tarrow* tarrow) override {
        return canOvercharge() ? use(tarrow, OVERCHARGE) : useHit(tarrow);
    }
    void used(Tarrow* tarrow, int what) override;
    void refused(Tarrow* tarrow, int what) override;
    void overcharge() override;
    // Uses up a part of a fruit's effect. Each peer reports to the host what its own players have dug.
    void wearOff(std::string playerId, double amount);

    bool executeBattle1() override;
    std::string getBattleAbilityName() const override;
    void remove() override;

    void keep(SaveRecord& save) override;
    void tarrowsChanged() override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    int strengthened(double amount) const; // the amount with the bonus of an overcharge
    void changed();                        // on the host: sends its state to all peers

    void grow(double dt);
    void eat(const Tarrow& eater);
    void wearByFlying(double dt);
    void onTarrowMined(double amount, Tarrow* tarrow);
    void removeBuff(const std::string& playerId);

    void learn(int bought);
    void setUses(int uses, int before);
    void changeWave(bool isPresent, bool wasPresent);
    bool explodeRoots();
    std::vector<OrchardRoot*> liveRoots() const;
    std::vector<OrchardShield*> liveShields() const;
    void explodeRoot(int64_t uid, int index, double strength); // called on every peer
    void spawnRoots();
    void spawnShields();
    void spawnRow(int count, double first, double width, bool outer);
    void take(const RootRecord& record);
    void take(const ShieldRecord& record);

    void show();
    void play(std::string_view sound) const;
    // Lets leaves trail behind a player who is under the fruit's effect.
    void showPower(std::string playerId, double left);

    std::map<std::string, double> addedBuffs; // bonus of the last fruit for each property
    std::vector<Weak<OrchardRoot>> roots;
    std::vector<Weak<OrchardShield>> shields;
    double grownAfter = 0;                  // seconds that a fruit takes to grow
    double untilShine = 0, untilRustle = 0; // seconds until the ripe fruit shines or rustles, to be noticed
    bool wasReady = false;
    AnimatedSprite *plant = nullptr, *fruit = nullptr;
};

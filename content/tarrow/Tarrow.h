// A player's miner: what all kinds have in common. Each kind adds its own way to move, to dig and to carry.
//
// It stands on every peer. The one that plays it moves it and tells the others through its synchroniser; on
// those it runs the same steps from the input that arrives, and is put where the player's peer has it.
#pragma once
#include "content/shared/Carrier.h"
#include "engine/physics/MovedBody.h"
#include "game/CameraTarget.h"
#include "game/Listeners.h"
#include "game/loadout/TemporaryBuff.h"

class AnimatedSprite;
class Area;
class Carryable;
class Particles;
class RayNode;
class Sound;
class TarrowLight;
class TarrowSynchronizer;
class Tween;
class Usable;
struct Seat;
struct TarrowInputSettings;

class Tarrow : public MovedBody, public Carrier, public CameraTarget, public TarrowsChangedListener {
    NODE(Tarrow, MovedBody)
public:
    // ---- who it is: told before init(). Player and team stand in CameraTarget ----
    std::string techId, skinId, colorId, playerName;
    int peerId = 1;
    int deviceId = 0;              // -1 any, 0 keyboard and mouse, from 1 on the pads
    bool hasMouseGameplay = false; // its kind aims with the mouse
    bool pullsLoads = false;       // with gravity, instead of lines
    double throwReach = 0;         // from how far off it can throw what lies there; 0: not at all
    bool remapColorIdPerPalette = false, tutorialsActive = false;
    void setTeam(const std::string& teamId); // whose barriers stop it
    // Only looks that are painted; any other leaves it as it is.
    virtual void setSkin(const std::string& skinId, const std::string& colorId);
    void setSkin(const std::string& skinId) { setSkin(skinId, colorId); }
    void updatePlayerName(const std::string& name);
    void updateShowPlayerName();

    // ---- its life ----
    virtual void init(); // on every peer, once it has its player, and again whenever that changes
    virtual void kill();
    void remove();     // from sight: its player has left, or the run is over
    void onGameLost(); // by its team, while others play on
    // An unseen body that only moves, for a device that nobody has taken yet.
    virtual void as_movement_dummy();
    bool initialized = false, killed = false, isMovementDummy = false;
    Signal<> before_killed;
    void addAddition(Node* addition); // what it wears: a child that serves its team and player
    virtual Dict serialize() const;
    virtual void deserialize(const Dict& data);

    // ---- input, from its player or the network ----
    Vec2 moveDirectionInput, aimDirectionInput; // at most 1 long
    bool disabled = false;     // by somebody who moves it; it neither uses, carries nor flies
    Weak<Node> disable_source; // see Disabler.h
    bool showcaseMode = false; // in menus: it looks where it goes
    std::shared_ptr<const TarrowInputSettings> input_settings;
    void onInputMethodChanged();
    virtual void onShowTarrowAimIndicatorChanged() {}
    // For "aim1_snap", "aim2_snap" or "rope_snap" turned onto the axes as that setting wants, and 1 long.
    virtual Vec2 getAimDirection(std::string_view aim_id = "") const;

    // ---- movement ----
    Vec2 move;                             // the velocity that its kind wants
    bool externallyMoved = false;          // by a lift or gadget
    void move_and_slide_custom(double dt); // by its velocity, on the peer that plays it
    bool isPlayedHere() const;
    virtual Node2D* getChainSpawnNode() const { return nullptr; }
    Signal<double> mined; // how much, by the measure of its kind

    // ---- what is in reach, in the order in which it came, and what a press would act on ----
    std::vector<Weak<Usable>> usables;
    std::vector<Weak<Carryable>> carryables;
    Weak<Usable> focussedUsable;
    Weak<Carryable> focussedCarryable;
    void updateInteractables(); // on the peer that plays it
    void updateUsables();
    void updateCarryables();                                     // see TarrowCarrying.cpp
    bool sortByDistance(const Node2D* a, const Node2D* b) const; // is the first one nearer?
    virtual bool useHit();                                       // true: something was used
    virtual bool useHold();
    void useTryCancelDisable();

    // ---- carrying: the registry of drops grants it, and then every peer calls the Internal ones ----
    std::vector<Weak<Carryable>> carriedCarryables; // in the order in which it took them
    std::string pickupType; // while a pick-up is held it goes on with these; empty: any
    virtual void attachCarry(Carryable* carryable);
    void dropCarry(Carryable* carryable);
    void _attachCarryInternal(Carryable* carryable);
    void _dropCarryInternal(Carryable* carryable) override;
    std::string carryingTeam() const override { return teamId; }
    virtual bool pickupHit(); // what has the focus; true: the host was asked for it
    virtual bool pickupHold();
    virtual void pickupHoldStopped() { pickupType.clear(); }
    virtual bool dropHit() { return false; }
    virtual bool dropHold() { return false; }

    // ---- the Kolv and its stations: see TarrowStation.cpp ----
    bool isInsideStation = false;
    bool virtuallyIsInsideKolv = false; // it steers the Kolv from afar
    void setIsVirtuallyInsideKolv(bool inside);
    bool getIsInsideKolv() const override;
    virtual void enterStation(Seat* station, bool dropResources = true);
    virtual void exitStation();
    Seat* getStation() const { return station; }
    virtual bool canEnterRemoteStation() const { return true; }
    Vec2 get_sound_listener_global_position() const;
    void registerCamera(CameraBase* camera) override;

    // ---- buffs: see TarrowBuffs.cpp ----
    std::vector<TemporaryBuff> temporaryBuffs;
    void addTemporaryBuff(const std::string& property, double amount, double duration,
                          const std::string& origin);
    TemporaryBuff* getTemporaryBuff(std::string_view property, std::string_view origin);

    // ---- a teleporter calls these in turn: see TarrowTeleport.cpp ----
    virtual void startTeleportation(Node* source, double duration, Vec2 fromPos, Vec2 goalPos,
                                    bool allowCarryableTeleportation,
                                    bool allowLargeDropTeleportation = false);
    virtual void teleportComplete();              // the end of the way out
    void grow(double duration, double delay = 0); // the way in
    void teleport(Vec2 pos);                      // at once
    void teleportArrive();

    // ---- parts of its scene ----
    AnimatedSprite* tarrow_sprite = nullptr;
    TarrowLight* tarrow_light = nullptr;
    Particles* trail_particles = nullptr;
    TarrowSynchronizer* synchronizer = nullptr;
    std::string animationSuffix; // behind the name of each animation

    void tarrows_changed() override { updateShowPlayerName(); }
    void onBuilt() override;
    void onEnter() override;
    void physicsStep(double dt) override;

protected:
    // What its kind takes at all, and how far it reaches within its carry area.
    virtual bool canCarry(const Carryable&) const { return true; }
    virtual double carryReach() const { return INFINITY; }
    virtual bool hasFreeHands() const { return true; }
    // What its kind does beside taking hold and letting go: lines, sounds, another weight.
    virtual void onAttached(Carryable*) {}
    virtual void onDetached(Carryable*) {}
    // Its jets, particles and idle sounds.
    virtual void disableEffects() {}
    virtual void enableEffects() {}
    bool canAct() const { return !isInsideStation && !disabled; }
    void unfocusCarryable();
    void unfocusUsable();

    Node2D* buffedSprite = nullptr;
    Area *useArea = nullptr, *carryArea = nullptr;
    RayNode* drillHitTestRay = nullptr;

private:
    void countDistance();
    Tween& newTeleportation(); // in place of the one that runs
    void pulseBuff();
    void watchKolv();
    void ageBuffs(double dt);
    void placeNameTag();
    void handOver(Carryable& carryable);
    bool canTake(Carryable& carryable) const;
    Carryable* takeFocussed();
    void tellTeam(std::string_view event, const Value& oldValue = {}, const Value& newValue = {}) const;

    // Without a mouse nobody moves the pointer: until it has moved in this run, its player aims by steering.
    bool hasMouseMoved = false;
    Vec2 pointerBefore;
    std::vector<Weak<Carryable>> askedFor; // of the host, whose answer is still under way
    Vec2 prevPosition;
    double travelled = 0; // since it was last counted
    Weak<Seat> station;
    Weak<CameraBase> camera;
    Node2D* nameTagPositioner = nullptr;
    Weak<Tween> teleportation; // on its way out or in
    Sound *teleportInit = nullptr, *teleportDone = nullptr;
};

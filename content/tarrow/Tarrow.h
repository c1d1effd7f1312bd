// A player's miner: the base of all kinds of Tarrows. Each kind adds its own way to move, to dig and to
// carry.
//
// Every peer has a copy. The player's machine moves it, and sends the player's input and the position to the
// others. Their copies run the same steps with that input, and are then moved to the position that arrived.
#pragma once
#include "content/shared/Carrier.h"
#include "engine/net/Questions.h"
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
    // ---- identity: set before init(). Player and team are in CameraTarget ----
    std::string techId, skinId, colorId, playerName;
    int peerId = 1;
    int deviceId = 0;              // -1: any; 0: keyboard and mouse; 1 and higher: gamepads
    bool hasMouseGameplay = false; // this kind aims with the mouse
    bool pullsLoads = false;       // carries drops by a pull, without lines
    double throwReach = 0;         // largest distance to a drop that it can throw; 0: it can't throw
    bool remapColorIdPerPalette = false, tutorialsActive = false;
    void setTeam(const std::string& teamId); // also chooses which team's barriers stop it
    // Does nothing if there is no picture of this look.
    virtual void setSkin(const std::string& skinId, const std::string& colorId);
    void setSkin(const std::string& skinId) { setSkin(skinId, colorId); }
    void updatePlayerName(const std::string& name);
    void updateShowPlayerName();

    // ---- creation and end ----
    virtual void init(); // called on every peer once its player is known
    virtual void kill();
    void remove();     // hides it: its player has left, or the run was lost while it was at home
    void onGameLost(); // called when its team has lost, while others may play on
    // Turns it into an invisible body that only moves, for a device whose player has no Tarrow yet.
    virtual void asMovementDummy();
    bool initialized = false, killed = false, isMovementDummy = false;
    Signal<> beforeKilled;
    void addAddition(Node* addition); // adds a gadget that it wears, as a child with the same team and player
    virtual Dict serialize() const;
    virtual void deserialize(const Dict& data);

    // ---- input, from its player or from the network ----
    Vec2 moveDirectionInput, aimDirectionInput; // length: at most 1
    bool disabled = false;     // something else holds and moves it: it can't use, carry or fly
    Weak<Node> disableSource;  // see Disabler.h
    bool showcaseMode = false; // for trials: it aims where it is steered, whatever the mouse does
    // True after a throw by a mouse button. After one by a key, the Tarrow aims where it is steered: there may
    // be no mouse, or a hand may have touched it.
    bool aimsAtPointer = false;
    std::shared_ptr<const TarrowInputSettings> inputSettings;
    void onInputMethodChanged();
    virtual void onShowTarrowAimIndicatorChanged() {}
    // The direction in which the player aims; zero if there is none. With the id "aim1_snap", "aim2_snap" or
    // "rope_snap" a mouse's or gamepad's direction snaps to the axes, as far as the player's setting of that
    // name says.
    virtual Vec2 getAimDirection(std::string_view aimId = "") const;

    // ---- movement ----
    Vec2 move;                          // wanted velocity, in a unit that depends on the kind
    bool externallyMoved = false;       // a station or cave moves it, and its player can't steer
    void moveAndSlideCustom(double dt); // lets it slide along rock
    bool isPlayedHere() const;
    virtual Node2D* getChainSpawnNode() const { return nullptr; }
    Signal<double> mined; // how much the Tarrow has dug; each kind has a measure of its own

    // ---- things in reach, in the order in which they came; a press acts on those in focus ----
    std::vector<Weak<Usable>> usables;
    std::vector<Weak<Carryable>> carryables;
    Weak<Usable> focussedUsable;
    Weak<Carryable> focussedCarryable;
    void updateInteractables(); // does nothing on other players' peers
    void updateUsables();
    void updateCarryables();                                     // see TarrowCarrying.cpp
    bool sortByDistance(const Node2D* a, const Node2D* b) const; // true if the first one is nearer
    virtual bool useHit();                                       // true if something was used
    virtual bool useHold();
    void useTryCancelDisable();

    // ---- carrying ----
    // The host decides who gets a drop. Every peer then calls the functions with "Internal" in their names.
    std::vector<Weak<Carryable>> carriedCarryables; // the oldest first, unless the kind sorts them
    std::string pickupType; // while the pick-up key is held, only this `carryableType` is taken; empty: any
    void attachCarry(Carryable* carryable);
    void dropCarry(Carryable* carryable);
    void attachCarryInternal(Carryable* carryable);
    void dropCarryInternal(Carryable* carryable) override;
    std::string carryingTeam() const override { return teamId; }
    virtual bool pickupHit(); // takes the drop in focus; true if the host was asked for it
    virtual bool pickupHold();
    virtual void pickupHoldStopped() { pickupType.clear(); }
    virtual bool dropHit() { return false; }
    virtual bool dropHold() { return false; }

    // ---- the Kolv and its stations: see TarrowStation.cpp ----
    bool isInsideStation = false;
    bool virtuallyIsInsideKolv = false; // its player looks at a Kolv from afar, which counts as inside
    void setIsVirtuallyInsideKolv(bool inside);
    bool getIsInsideKolv() const override;
    virtual void enterStation(Seat* station, bool dropResources = true);
    virtual void exitStation();
    Seat* getStation() const { return station; }
    virtual bool canEnterRemoteStation() const { return true; }
    Vec2 getSoundListenerGlobalPosition() const;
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
    virtual void teleportComplete();              // hides the Tarrow, which has shrunk away by now
    void grow(double duration, double delay = 0); // makes the Tarrow appear again
    void teleport(Vec2 pos);                      // moves it at once
    void teleportArrive();                        // called by `grow`: shows the Tarrow, with a flash

    // ---- parts of its scene ----
    AnimatedSprite* tarrowSprite = nullptr;
    TarrowLight* tarrowLight = nullptr;
    Particles* trailParticles = nullptr;
    TarrowSynchronizer* synchronizer = nullptr;
    std::string animationSuffix; // added to the name of each animation that it plays

    void tarrowsChanged() override { updateShowPlayerName(); }
    void onBuilt() override;
    void onEnter() override;
    void physicsStep(double dt) override;

protected:
    // Which drops this kind takes, and how far it reaches. The child "CarryArea" limits its reach, too.
    virtual bool canCarry(const Carryable&) const { return true; }
    virtual double carryReach() const { return INFINITY; }
    virtual bool hasFreeHands() const { return true; }
    // What happens to this kind when it takes or drops something: lines, sounds, weight.
    virtual void onAttached(Carryable*) {}
    virtual void onDetached(Carryable*) {}
    // Switches off jets, particles and idle sounds.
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
    Tween& newTeleportation(); // replaces the running animation
    void pulseBuff();
    void watchKolv();
    void ageBuffs(double dt);
    void placeNameTag();
    void handOver(Carryable& carryable);
    bool canTake(Carryable& carryable) const;
    Carryable* takeFocussed();
    void tellTeam(std::string_view event, const Value& oldValue = {}, const Value& newValue = {}) const;

    Questions<int> askedFor{0.5}; // UIDs of drops. The host doesn't answer requests that it refuses
    Vec2 prevPosition;
    double travelled = 0; // pixels that the statistics don't contain yet
    Weak<Seat> station;
    Weak<CameraBase> camera;
    Node2D* nameTagPositioner = nullptr;
    Weak<Tween> teleportation; // the running animation of a disappearance or arrival
    Sound *teleportInit = nullptr, *teleportDone = nullptr;
};

// The fortified base of a team. All monsters attack it, and the Tarrows bring home everything that they find.
// Each kind of Kolv has a scene that derives from content/kolv/Kolv.yaml.
//
//   kolv->teamId = "team1";  // before it enters the tree
//   world->add(kolv);
//   kolv->init();            // once it is in its place
//
// Every peer has a copy. The Kolv's health is a property of its team; `Data->changeKolvHealth` changes it.
#pragma once
#include "content/drop/DropTarget.h"
#include "engine/scene/Node2D.h"
#include "game/Listeners.h"
#include "systems/data/Data.h"

class CracksOverlay;
class KolvStation;
class Path;
class PrimaryWeapon;
class SoundPlayer;
struct Attacker;
struct Guard;

class Kolv : public Node2D, public PropertyListener, public LossListener {
    NODE(Kolv, Node2D)
public:
    std::string teamId, techId;
    void init();
    void unlisten();                // call this before another Kolv replaces this one
    Vec2 getTarrowPosition() const; // a place inside the Kolv, in the world
    SoundPlayer* ambience() const;

    // ---- hits, see KolvDamage.cpp; raw damage is that before any protection ----
    void requestEnvironmentalDamage(int rawDamage, const std::string& source, Vec2 position = {});
    void requestProjectileDamage(int rawDamage, Vec2 position, Attacker* requester);
    void requestMeleeDamage(int rawDamage, Vec2 position, Attacker* requester);
    void requestBeamDamage(int rawDamage, Vec2 position, Attacker* requester);
    void trackDamage(const std::string& source, double value);
    void handleSustainedDamage(double damage);
    void autoheal(); // only shows the healing

    double damageOnWave = 0, autohealOnWave = 0; // sums since the beginning of the last wave
    double autoRepairAmount = 0;                 // health that the running auto-heal still has to restore
    int64_t remainingHeals = 0;                  // auto-heals that may still happen before the next wave

    // ---- positions for aiming, flying and standing ----
    DropTarget* getDropTarget(const std::string& type) const; // nullptr if no drop of this type can enter
    Node* getProjectileTargetProvider() const { return child("ProjectileTargets"); }
    // `side` is "left", "right" or "top"; the path's points are in the world
    Path* getMeleeTarget(std::string_view side) const;
    Vec2 getFrontAttackPosition(std::string_view side) const;
    struct Spot {
        Vec2 position;
        double angle;
    };
    Spot getCupolaPosition(double share) const; // `share` of the way over its surface, 0 to 1
    Vec2 getCupolaClosestPos(Vec2 position) const;
    double getCupolaLength() const;

    // ---- gadgets on the Kolv ----
    // `slot` is "primarygadget", "cellar", "kolvsurface" or "kolvbackside". The owner's id may stand before
    // it: "team1.cellar".
    void addGadget(Node* gadget, const std::string& ownerId, const std::string& slot);
    // Chooses a room without a seat if there is one. Of two such rooms, takes the left one, unless it already
    // has a gadget.
    void placeInCellar(Node* gadget);
    std::vector<Node*> getCellarGadgets() const;
    void removePrimaryGadget();
    void deactivateRelic();
    void uiRender() { child("Cellar")->free(); } // removes the cellar, to show the Kolv in a menu

    // ---- battle, see KolvBattle.cpp ----
    // The seated player's machine sends the orders, and every peer carries them out:
    //   Network->rpcForStates(remote(kolv, &Kolv::startWeapons, index), SYNC_STATES, HERE_TOO);
    // Peers refer to a station by its index in this list. 0 is the main seat, 1 the one in the cellar.
    std::vector<KolvStation*> stations;
    void startWeapons(int index);
    void stopWeapons(int index);
    void executeBattle1();
    void executeBattle2();
    // Whether the sender of the running remote call sits in the given station.
    static bool senderSitsIn(const KolvStation* station);
    bool senderSitsHere() const;
    // Whether at least `count` weapons of the team's Kolv are running.
    static bool weaponsStarted(std::string_view teamId, int count);
    // Whether the gadget fights now: during a wave, while a player sits in a station. Some upgrades let
    // gadgets fight without a player.
    static bool gadgetFights(const std::string& teamId, const std::string& techId);

    std::string primaryWeapon;                      // id of the weapon that this kind of Kolv has; "": none
    bool showcaseMode = false;                      // in menus: its weapons ignore the mouse
    PrimaryWeapon* addWeapon(KolvStation* station); // only on the host; the other peers then get it too
    PrimaryWeapon* remoteAddWeapon(int64_t uid, KolvStation* station);
    std::vector<PrimaryWeapon*> getWeapons() const;

    void onGameLost() override; // the Kolv collapses, unless `collapsed` is already true
    bool collapsed = false;     // a mode can set this before a loss, so that the Kolv stays standing

    void propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    void suffer(double damage, Vec2 position);
    double incoming(int rawDamage) const;
    double behindShield(int rawDamage, Vec2 position);
    void repair(double amount);
    void startWave();
    void takeHarm(const std::string& resource, double amount);
    void onLevelReady();
    void armStations(int weaponsEach);
    void openSecondaryStation(bool open);
    void playForTeam(std::string_view sound) const;
    void openCellar() const;
    void openSpyCam(bool open);
    void openRoom(const std::string& side, const std::string& seat, bool open);
    bool isRoomOpen(const std::string& side) const; // true if this cellar room has a seat

    CracksOverlay* cracks = nullptr;
    Path* cupolaPath = nullptr;
    Guard* shield = nullptr;
    uint64_t lastEnvironmentalDamageFrame = UINT64_MAX;
};

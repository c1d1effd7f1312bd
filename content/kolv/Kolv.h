// The fortified base of a team: every monster is after it, and everything that the Tarrows find goes there.
// Each kind is a scene of its own, built on content/kolv/Kolv.yaml.
//
//   kolv->teamId = "team1";  // before it enters the tree
//   world->add(kolv);
//   kolv->init();            // once it stands in its place
//
// It stands on every peer. Its health is a property that `changeKolvHealth` of `Data` alone writes.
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
    void unlisten();                // before another one takes its place
    Vec2 getTarrowPosition() const; // in the world, inside it
    SoundPlayer* ambience() const;

    // ---- hits, see KolvDamage.cpp. Less than a point of raw damage is none ----
    void requestEnvironmentalDamage(int rawDamage, const std::string& source, Vec2 position = {});
    void requestProjectileDamage(int rawDamage, Vec2 position, Attacker* requester);
    void requestMeleeDamage(int rawDamage, Vec2 position, Attacker* requester);
    void requestBeamDamage(int rawDamage, Vec2 position, Attacker* requester);
    void trackDamage(const std::string& source, double value);
    void handleSustainedDamage(double damage);
    void autoheal(); // shows that it heals

    double damageOnWave = 0, autohealOnWave = 0; // since the last wave came
    double autoRepairAmount = 0;                 // that an auto-heal has still to give
    int64_t remainingHeals = 0;                  // auto-heals until the next wave

    // ---- where others aim, fly and stand ----
    DropTarget* getDropTarget(const std::string& type) const; // none for what it doesn't take
    Node* getProjectileTargetProvider() const { return child("ProjectileTargets"); }
    Path* getMeleeTarget(std::string_view side) const; // "left", "right", "top"; its curve lies in the world
    Vec2 getFrontAttackPosition(std::string_view side) const;
    struct Spot {
        Vec2 position;
        double angle;
    };
    Spot getCupolaPosition(double share) const; // of the way over its surface
    Vec2 getCupolaClosestPos(Vec2 position) const;
    double getCupolaLength() const;

    // ---- what stands on it ----
    // Slots are "primarygadget", "cellar", "kolvsurface" and "kolvbackside", plain or behind the owner's id.
    void addGadget(Node* gadget, const std::string& ownerId, const std::string& slot);
    void placeInCellar(Node* gadget); // left, then right, but where no seat is
    std::vector<Node*> getCellarGadgets() const;
    void removePrimaryGadget();
    void deactivate_relic();
    void uiRender() { child("Cellar")->free(); } // it is shown in a menu

    // ---- battle, see KolvBattle.cpp. Every peer runs the orders, which come from whoever sits there:
    //   Network->rpc_for_states(remote(kolv, &Kolv::startWeapons, index), SYNC_STATES, HERE_TOO);
    std::vector<KolvStation*> stations; // peers know them by their places: its own, and the one in the cellar
    void startWeapons(int index);
    void stopWeapons(int index);
    void executeBattle1();
    void executeBattle2();
    static bool senderSitsIn(const KolvStation* station); // of the remote call that runs
    bool senderSitsHere() const;
    static bool weaponsStarted(std::string_view teamId, int count); // do as many of its weapons run?
    // Gadgets fight by themselves in a wave, while somebody sits in a chair; some learn to do it always.
    static bool gadgetFights(const std::string& teamId, const std::string& techId);

    std::string primaryWeapon;                      // what its kind fights with; empty: nothing yet
    bool showcaseMode = false;                      // of its weapons
    PrimaryWeapon* addWeapon(KolvStation* station); // on the host, which tells the others
    PrimaryWeapon* remoteAddWeapon(int64_t uid, KolvStation* station);
    std::vector<PrimaryWeapon*> getWeapons() const;

    void onGameLost() override; // it falls to pieces, once
    bool collapsed = false;     // set by a mode that lets it stand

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
    bool isRoomOpen(const std::string& side) const; // for a seat

    CracksOverlay* cracks = nullptr;
    Path* cupolaPath = nullptr;
    Guard* shield = nullptr;
    uint64_t lastEnvironmentalDamageFrame = UINT64_MAX;
};

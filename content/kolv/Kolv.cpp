/*
 * Holds a Kolv together: its health, gadgets, cellar rooms and collapse. `onBuilt` looks up the
 * parts, then `init` subscribes to the team's properties, so `teamId` and `techId` must be set
 * before `init`. From then on most control arrives through data: followed properties call their
 * own method, while listened ones go through `propertyChanged`, which turns them into repairs, a
 * new wave or harm. `frame` pays out gradual repair and counts down the protection. `onGameLost`
 * ends it all by hiding the parts and starting the ruin.
 */
#include "content/kolv/Kolv.h"
#include "content/gadgets/CellarGadget.h"
#include "content/kolv/CollapseShards.h"
#include "content/kolv/CracksOverlay.h"
#include "content/kolv/CupolaPath.h"
#include "content/kolv/Foes.h"
#include "content/kolv/HealEffect.h"
#include "content/kolv/Mounted.h"
#include "content/kolv/cellar/RelicMachine.h"
#include "content/kolv/spycam/SpyCam.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Owned.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include "systems/style/Style.h"

// Whether the argument is the number of a station in which one of the sender's players sits.
static bool isSendersStation(const Limit&, const Object& target, const Value& number) {
    auto& stations = static_cast<const Kolv&>(target).stations;
    // The number comes from another peer, so its range is tested before it is used as an index.
    int64_t index = number.whole();
    return index >= 0 && index < int64_t(stations.size()) && Kolv::senderSitsIn(stations[size_t(index)]);
}
constexpr Limit sendersStation{"the station where its player sits", isSendersStation};

REGISTER(Kolv, c) {
    // For weapons the station's number is checked against the sender's seat. The battle keys carry
    // no number, so there the condition is `senderSitsHere`.
    c.field("techId", &Kolv::techId)
        .remote("autoheal", &Kolv::autoheal, FromHost)
        .remote("startWeapons", &Kolv::startWeapons, FromMember)
        .accepts(sendersStation)
        .remote("stopWeapons", &Kolv::stopWeapons, FromMember)
        .accepts(sendersStation)
        .remote("executeBattle1", &Kolv::executeBattle1, FromMember)
        .onlyIf(&Kolv::senderSitsHere)
        .remote("executeBattle2", &Kolv::executeBattle2, FromMember)
        .onlyIf(&Kolv::senderSitsHere);
}

namespace {
constexpr double REPAIR_PER_SECOND = 100;
constexpr double FRONT_ATTACK_SPREAD = 16;
// A kind of Kolv may lack some of these children; `onGameLost` skips names that it doesn't find.
constexpr std::string_view HIDDEN_BY_COLLAPSE[] = {"Background",
                                                   "Foreground",
                                                   "Shield",
                                                   "Invulnerable",
                                                   "Station",
                                                   "PrimaryGadgetContainer",
                                                   "BacksideContainer",
                                                   "Shredder",
                                                   "CupolaPath",
                                                   "CracksOverlay",
                                                   "WeaponContainer",
                                                   "HullSigns",
                                                   "ElectrifiedSurfaceSupplement"};

void hangLanterns(Node* below) {
    // The children come first, so that the new lantern is neither visited nor added to a list that
    // is still being walked.
    for (auto& child : below->children()) hangLanterns(child.get());
    if (!below->isIn("kolv-decoration")) return;
    auto lantern = make<Sprite>();
    lantern->setTexture(Texture::load("content/kolv/decoration/lunar_lamp"));
    below->add(lantern);
}
void hideDecoration(Node* below) {
    if (below->isIn("kolv-decoration") && below->as2D()) below->as2D()->hide();
    for (auto& child : below->children()) hideDecoration(child.get());
}
} // namespace

void Kolv::onBuilt() {
    join("lostL");
    cracks = child<CracksOverlay>("CracksOverlay");
    cupolaPath = child<Path>("CupolaPath");
    shield = as<Guard>(child("Shield"));
    // This order gives the stations their numbers, by which remote calls name them: with both
    // present, "Station" is 0 and "SecondaryStation" is 1.
    for (auto name : {"Station", "SecondaryStation"})
        if (auto station = child<KolvStation>(name)) stations.push_back(station);
    if (Node* shredder = child("Shredder")) shredder->setAwake(true); // ore also arrives in a pause
}
void Kolv::onReady() {
    if (GameWorld->isLunarNewYear) hangLanterns(this);
    Style->init(this);
}

void Kolv::init() {
    for (auto name : {"Left", "Right", "Top"}) // each Kolv has its own paths, in world coordinates
        if (Path* path = child<Path>("MeleeTargets/" + std::string(name)))
            path->curve.own().move(globalPosition());
    // The blocker of team1 goes on the layer for team 2 and the other way round. With any other
    // team it is on neither layer.
    if (auto blocker = child<Body>("OtherTeamBlocker")) {
        blocker->setOnLayer(Const::LAYER_BLOCKER_TEAM_1, teamId == "team2");
        blocker->setOnLayer(Const::LAYER_BLOCKER_TEAM_2, teamId == "team1");
    }
    primaryWeapon = traitOf(techId, "primaryweapon").text();
    if (!primaryWeapon.empty()) GameWorld->addUpgrade(primaryWeapon, teamId);
    // Changes of these four keys arrive in `propertyChanged`, which has a branch for each of them.
    for (auto key :
         {".kolv.baserepair", ".kolv.healthfractionrepair", ".kolv.reducedhealth", ".monsters.wavepresent"})
        Data->listen(this, teamId + key);
    // `openSecondaryStation` has to run first: `armStations` gives weapons only to stations that are open.
    Data->follow(this, teamId + ".kolv.secondarystation", &Kolv::openSecondaryStation);
    Data->follow(this, teamId + ".kolv.mainweapons", &Kolv::armStations);
    Data->follow(this, teamId + ".versus.spycam", &Kolv::openSpyCam);
    StageManager->levelReady.connect(this, &Kolv::onLevelReady);
    for (auto tutorial : {"stationdefend", "repair1", "repair2"}) Level->addTutorial(this, tutorial, teamId);
    for (auto achievement : {"RESOURCES_COBALTSTACK", "RESOURCES_COBALTRESCUE", "KOLV_LOWHEALTH"})
        Achievements->addIfOpen(this, achievement, teamId);
}
void Kolv::unlisten() { Data->unlistenAll(this); }

void Kolv::onLevelReady() {
    // The stocks are listened to only from here on, so changes made while the level is being set
    // up never count as harmful deliveries.
    for (auto resource : {Const::IRON, Const::WATER, Const::SAND})
        Data->listen(this, teamId + ".inventory." + std::string(resource));
    openCellar();
}

Vec2 Kolv::getTarrowPosition() const { return child<Node2D>("TarrowPosition")->globalPosition(); }
SoundPlayer* Kolv::ambience() const { return child<SoundPlayer>("Ambience"); }

void Kolv::frame(double dt) {
    if (autoRepairAmount > 0) {
        // The cap keeps the last portion from repairing too much. An amount of 250 takes 2.5
        // seconds, at 1.6 for a frame of 0.016 seconds.
        double repaired = std::min(REPAIR_PER_SECOND * dt, autoRepairAmount);
        autoRepairAmount -= repaired;
        Data->changeKolvHealth(repaired, teamId);
    }
    // Only the server counts down the protection, or each peer would take its own frame time off
    // the same property.
    if (!Network->isServer()) return;
    double protection = Data->ofOr(teamId, ".kolv.invulnerabletime", 0).real();
    // The last step may end slightly below 0, such as 0.01 - 0.016. The test above then stops the
    // countdown, so readers have to treat negative values as no protection.
    if (protection > 0) Data->apply(teamId, ".kolv.invulnerabletime", protection - dt);
}

// ---- orders: a follower would carry them out again whenever a client gets all properties anew ----

void Kolv::propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) {
    // Cuts the team off, so "team1.kolv.baserepair" becomes ".kolv.baserepair". This relies on
    // `teamId` staying as it was when `init` subscribed.
    std::string_view what = std::string_view(key).substr(teamId.size());
    if (what == ".kolv.baserepair")
        repair(newValue.real());
    else if (what == ".kolv.healthfractionrepair")
        repair(newValue.real() * Data->real(teamId, ".kolv.maxhealth"));
    else if (what == ".kolv.reducedhealth") {
        double back = oldValue.real() - newValue.real();
        // A first value or a rise gives nothing back; only a fall goes on.
        if (oldValue.isNone() || back <= 0) return;
        // The maximum rises before the health, so that there is room for the health that comes
        // back.
        Data->apply(teamId, ".kolv.maxhealth", Data->real(teamId, ".kolv.maxhealth") + back);
        Data->changeKolvHealth(back, teamId);
        Data->apply(teamId, what, 0);
    } else if (what == ".monsters.wavepresent") {
        // The end of a wave also arrives here, with a false value, and changes nothing.
        if (newValue) startWave();
    } else if (what.starts_with(".inventory."))
        takeHarm(std::string(what.substr(what.rfind('.') + 1)), newValue.real() - oldValue.real());
}

// Each write of the property repairs the Kolv, also with the same value. While a save loads, nothing is
// repaired: the saved health contains the repair.
void Kolv::repair(double amount) {
    if (amount != 0 && !SaveGame->currentLoadingSavegame) Data->changeKolvHealth(amount, teamId);
}

void Kolv::startWave() {
    // Books the damage since the previous wave began, so it has to run before the counter is
    // cleared.
    GameWorld->incrementRunStat("damage_taken", teamId, damageOnWave);
    damageOnWave = autohealOnWave = 0;
    remainingHeals = 1;
}

// Damages the Kolv with the ore that is brought in, if the run's assignment makes this ore harmful.
void Kolv::takeHarm(const std::string& resource, double amount) {
    // Without such a property the harm is 0 and the ore does nothing. Spending ore gives a
    // negative amount, which is ignored below. The product is cut to a whole number: 0.5 * 3 does
    // 1 damage.
    double harm = Data->ofOr(teamId, ".harmfuldrops." + resource, 0).real();
    if (Network->isServer() && amount > 0 && harm != 0)
        requestEnvironmentalDamage(int(harm * amount), "HARMFUL_DROP");
}

// ---- positions for aiming, flying and standing ----

DropTarget* Kolv::getDropTarget(const std::string& type) const {
    // Types that none of these tests knows get null, so callers must be ready for that.
    if (type == Const::GADGET || type == Const::POWERCORE) return child<DropTarget>("ArtifactDropPoint");
    if (type == Const::RELIC) return child<DropTarget>("RelicDropPoint");
    if (type == Const::EGG) return child<DropTarget>("EggDropPoint");
    bool isShredded =
        type == Const::IRON || type == Const::WATER || type == Const::SAND || type == Const::PACK;
    return isShredded ? child<DropTarget>("Shredder") : nullptr;
}

Path* Kolv::getMeleeTarget(std::string_view side) const {
    if (side == Const::LEFT) return child<Path>("MeleeTargets/Left");
    if (side == Const::RIGHT) return child<Path>("MeleeTargets/Right");
    if (side == Const::TOP) return child<Path>("MeleeTargets/Top");
    Logger->error("could not find a melee target for variant " + std::string(side));
    return nullptr;
}

Vec2 Kolv::getFrontAttackPosition(std::string_view side) const {
    // Any side other than left and right ends up at the centre point, without an error.
    auto name = side == Const::LEFT ? "LeftPoint1" : side == Const::RIGHT ? "RightPoint1" : "CenterPoint1";
    Random& dice = Program::current->random;
    Vec2 direction = Vec2::fromAngle(dice.real(0, 2 * PI));
    // The distance is drawn evenly from 0 to 16 pixels, so positions crowd near the point rather
    // than filling the circle evenly.
    return child("FrontAttackPoints")->child<Node2D>(name)->globalPosition() +
           direction * dice.real(0, FRONT_ATTACK_SPREAD);
}

Kolv::Spot Kolv::getCupolaPosition(double share) const {
    auto& curve = *cupolaPath->curve;
    auto at = [&](double share) { return curve.at(share * curve.length()); };
    // Only x is moved to the Kolv's place; y stays as the curve has it. The angle is that of the
    // line between the points 1 % before and 1 % after.
    return {at(share) + Vec2(globalPosition().x, 0), (at(share + 0.01) - at(share - 0.01)).angle()};
}
Vec2 Kolv::getCupolaClosestPos(Vec2 position) const {
    Vec2 middle(globalPosition().x, 0);
    // Undoes the shift in x for the search on the curve, then applies it again to the result.
    return cupolaPath->curve->nearestPoint(position - middle) + middle;
}
double Kolv::getCupolaLength() const { return cupolaPath->curve->length(); }

// ---- gadgets on the Kolv ----

void Kolv::addGadget(Node* gadget, const std::string& ownerId, const std::string& slot) {
    auto mounted = as<Mounted>(gadget);
    // The owner and the Kolv are made known before the gadget joins the tree, so that code which
    // runs on joining can already use them.
    if (auto owned = as<Owned>(gadget)) owned->teamId = ownerId;
    if (mounted) mounted->mountedOn(*this);
    auto is = [&](std::string_view name) {
        // A slot may be written with or without its owner: "cellar" and "team1.cellar" mean the
        // same for team1.
        return slot == name || slot == ownerId + "." + std::string(name);
    };
    if (is("primarygadget"))
        child("PrimaryGadgetContainer")->add(gadget);
    else if (is("cellar"))
        placeInCellar(gadget);
    else if (is("kolvsurface")) {
        // The gadget is added to the path first, so its `init` already finds it in place.
        cupolaPath->add(gadget);
        if (mounted) mounted->init(as<CupolaPath>(cupolaPath));
    } else if (is("kolvbackside"))
        child("BacksideContainer")->add(gadget);
    else
        Logger->error("cannost add gadget to kolv, unknown slot", "Kolv.addGadget",
                      Dict{{"slot", slot}, {"gadget", gadget->name()}});
}

// Gadgets in the left room of the cellar are mirrored.
static void mirror(Node* gadget) {
    // Mirroring twice restores the first state, so this may only be called when a gadget really
    // changes sides.
    if (auto mounted = as<Mounted>(gadget))
        mounted->flip();
    else if (auto placed = gadget->as2D())
        placed->setScale({-placed->scale().x, placed->scale().y});
}
// The oldest gadget stands on the left, if there is no seat. Gadgets that move keep their parent, as guests
// call them by their path.
void Kolv::placeInCellar(Node* gadget) {
    constexpr double ASIDE = 38; // pixels from the shaft to the middle of a room
    auto all = getCellarGadgets();
    // A new gadget isn't in the list yet, so it is the first only if the list is empty. One that
    // is being moved is compared with the oldest.
    bool isFirst = all.empty() || all[0] == gadget;
    // With no seat the first gadget goes left and later ones right. With a seat on the right all
    // go left; with a seat on the left, or on both sides, all go right.
    bool goesLeft = !isRoomOpen("Left") && (isFirst || isRoomOpen("Right"));
    // A new gadget counts as standing on the right, unmirrored. So it is mirrored only if it goes
    // left, and a placed one only if it changes rooms.
    bool isLeft = gadget->parent() && gadget->as2D()->position().x < 0;
    if (goesLeft != isLeft) mirror(gadget);
    if (!gadget->parent()) child("Cellar/Gadgets")->add(gadget);
    gadget->as2D()->setPosition({goesLeft ? -ASIDE : ASIDE, 0});
}

std::vector<Node*> Kolv::getCellarGadgets() const {
    std::vector<Node*> gadgets;
    // Children keep the order in which they were added, which makes the first one the oldest.
    // Dying gadgets are left out, so they no longer hold the place of the first.
    for (auto& node : child("Cellar/Gadgets")->children())
        if (as<CellarGadget>(node.get()) && !node->isDying()) gadgets.push_back(node.get());
    return gadgets;
}

void Kolv::removePrimaryGadget() {
    // Only gadgets that are `Mounted` are told to go; others in the container stay.
    for (auto& gadget : child("PrimaryGadgetContainer")->children())
        if (auto mounted = as<Mounted>(gadget.get())) mounted->remove();
}

void Kolv::deactivateRelic() {
    if (auto machine = child<RelicMachine>("Cellar/RelicActivation")) machine->stop();
}

// ---- the rooms below the Kolv ----

void Kolv::openSpyCam(bool open) {
    auto camera = child<SpyCam>("SpyCam");
    // The camera learns its team before it is switched on.
    camera->teamId = teamId;
    camera->setEnabled(open);
    openRoom("Right", "SpyCam", open);
}

bool Kolv::isRoomOpen(const std::string& side) const {
    // There is no separate flag for an open room: it is open when its wall's shape is off. A Kolv
    // without such a wall counts as closed.
    auto wall = descendant<Shape>(side + "CellarCollider");
    return wall && wall->isOff();
}
// Opens or closes the seat in a cellar room. The cellar's gadgets then get new places, if possible in a room
// without a seat.
void Kolv::openRoom(const std::string& side, const std::string& seat, bool open) {
    // Besides saving work, this lets a Kolv without this room pass when the seat is to be closed,
    // before the shapes below are used.
    if (open == isRoomOpen(side)) return;
    descendant<Shape>(side + "CellarCollider")->setOff(open);
    // The seat's shapes are the opposite of the wall. For the spy camera they are
    // "RightCellarSpyCamCollider" and "RightCellarFloor".
    for (auto& part : {seat + "Collider", std::string("Floor")})
        descendant<Shape>(side + "Cellar" + part)->setOff(!open);
    // All gadgets are placed anew, since the side of each depends on both rooms.
    for (Node* gadget : getCellarGadgets()) placeInCellar(gadget);
}

// Lets Tarrows pass through the mine's edge tiles beside the shaft, which would narrow it. These tiles exist
// only after the Kolv has been placed.
void Kolv::openCellar() const {
    Map* map = Level->map;
    if (!map) return;
    int middle = int(position().x) / GameWorldService::TILE_SIZE;
    // Column 0, the shaft itself, is left out. Places without a tile are skipped.
    for (int x : {-2, -1, 1, 2})
        if (Tile* tile = map->getTile({middle + x, -1})) tile->setColliderDisabled(true);
}

// ---- end ----

void Kolv::onGameLost() {
    // A second call ends here, so the collapse plays and the shards fly only once.
    if (std::exchange(collapsed, true)) return;
    auto ruin = child<AnimatedSprite>("CollapseSprite");
    ruin->setVisible(true);
    ruin->restart();
    child<Particles>("CollapseParticles")->setEmitting(true);
    child<Sound>("Collapse")->startSound();
    // This goes on over several frames. The node's name starts with "Collapse", so the loop below
    // doesn't bring it to a standstill.
    child<CollapseShards>("CollapseShards")->collapse();

    for (auto name : HIDDEN_BY_COLLAPSE)
        if (auto part = child<Node2D>(name)) part->hide();
    // Everything in a ruin stands still, except for the collapse and parts that react to the end themselves.
    for (auto& part : children())
        part->setStill(!part->name().starts_with("Collapse") && !as<LossListener>(part.get()));
    hideDecoration(this);
    // Pets are looked up in the whole tree by their group, so the owner's team is compared to
    // leave those of other teams visible.
    for (Node* pet : tree().group("pets"))
        if (auto owned = as<Owned>(pet); owned && owned->teamId == teamId && pet->as2D()) pet->as2D()->hide();
}

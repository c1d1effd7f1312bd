/*
 * Lets a player work the Kolv's weapons from a cabin in the shaft that rides to the team's nearest
 * miner. start has to run first, because it sets the team. used fills and empties the seat:
 * sitDown hands the weapons of the Kolv's first station to the player's peer, getUp hands them
 * back to the host. physicsStep completes a seat that is still waiting for its Tarrow, then either
 * rises or follows. The host decides about the doors and the revealed tiles, and keep carries the
 * state to saves and peers.
 */
#include "content/gadgets/remotecontrol/RemoteControlStation.h"
#include "content/gadgets/remotecontrol/RemoteControlRail.h"
#include "content/gadgets/remotecontrol/RemoteStationInputProcessor.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/remote/VirtualCameraTarget.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(RemoteControlStation, c) {}

namespace {
// The ride to a miner: its speeds, and how quickly the cabin reaches the wanted speed or stops.
constexpr double TOP_SPEED = 50, SPEED_PER_PIXEL = 0.5, ACCELERATION = 25, BRAKING = 5;
// Two distances keep the doors from flapping: at 80 pixels a closed cabin stays closed and an open
// one stays open.
constexpr double OPENING_DISTANCE = 60, CLOSING_DISTANCE = 100;
constexpr double SECONDS_BETWEEN_REVEALS = 1;
} // namespace

RemoteControlRail* RemoteControlStation::rail() const { return ancestor<RemoteControlRail>(); }
KolvStation* RemoteControlStation::kolvStation() const {
    Kolv* kolv = Level->getKolv(teamId);
    return kolv && !kolv->stations.empty() ? kolv->stations[0] : nullptr;
}

void RemoteControlStation::onBuilt() {
    doors = child<AnimatedSprite>("Doors");
    guest = child<AnimatedSprite>("Guest");
    eye = child<VirtualCameraTarget>();
    eye->opened.connect(this, [this] { child<Sound>("ActivateSound")->startSound(); });
    eye->returned.connect(this, [this] { child<Sound>("ReturnSound")->startSound(); });
}
void RemoteControlStation::start(const std::string& team) {
    teamId = eye->teamId = team;
    // A loaded position is kept unless it lies above the rail's upper limit.
    setPosition({0, std::max<double>(position().y, rail()->minY())});
    if (Kolv* kolv = Level->getKolv(teamId)) eye->setGlobalPosition(kolv->globalPosition());
    if (KolvStation* station = kolvStation()) station->remoteStation = this;
}
void RemoteControlStation::onLeave() {
    if (!seatedPlayer.empty()) getUp();
}
Vec2 RemoteControlStation::getTarrowPosition() const { return child<Node2D>("Seat")->globalPosition(); }

// ---- choice of the player for the seat ----

bool RemoteControlStation::canUse(Tarrow* tarrow, int what) const {
    if (what == LEAVE) return tarrow->playerId == seatedPlayer;
    if (what == ASCEND)
        return tarrow->playerId == seatedPlayer && !inRapidAscent() &&
               Data->ofOr(teamId, ".stationextension.movetube", false);
    KolvStation* station = kolvStation();
    // Both seats control the same weapons, so this one cannot be taken while someone sits in the
    // Kolv's.
    return isOpen && seatedPlayer.empty() && tarrow->teamId == teamId && !tarrow->isInsideStation &&
           tarrow->canEnterRemoteStation() && station && !station->getTarrowInStation();
}

void RemoteControlStation::used(Tarrow* tarrow, int what) {
    if (what == ENTER && tarrow) {
        seatedPlayer = tarrow->playerId;
        sitDown();
    } else if (what == LEAVE)
        getUp();
    else if (what == ASCEND) {
        // ascent counts the seconds since the start, and -1 stands for no ascent. The start
        // position is stored, because rise interpolates from there.
        ascent = 0, rapidAscentStartPos = position().y;
        child<Sound>("AscentSound")->startSound();
    }
}

void RemoteControlStation::sitDown() {
    Tarrow* tarrow = Tarrows->getTarrow(seatedPlayer);
    KolvStation* station = kolvStation();
    if (!tarrow || !station) return; // the Tarrow may not exist yet: the next step tries again
    seated = tarrow;
    tarrow->enterStation(this, false);
    for (auto weapon : station->getControlledWeapons()) weapon->deviceId = tarrow->deviceId;
    handOver(tarrow->peerId);
    if (auto looks = tarrow->tarrowSprite) guest->setFrames(looks->frames());
    guest->show();
    doors->play("activate");
    child<Sound>("EnterSound")->startSound();
    if (Tarrows->local.has(tarrow) && Level->stage) RemoteStationInputProcessor::startFor(this, tarrow);
}

// Weapons are stopped and menus closed first, while the player still has the seat.
void RemoteControlStation::getUp() {
    KolvStation* station = kolvStation();
    if (station && seated) station->seatEnds();
    left();
    // The seat is emptied before exitStation, so code that runs from there already finds it free.
    Tarrow* tarrow = std::exchange(seated, nullptr);
    seatedPlayer.clear();
    ascent = -1;
    eye->close();
    if (tarrow) tarrow->exitStation();
    guest->hide();
    doors->play("deactivate");
    child<Sound>("ExitSound")->startSound();
    // What follows concerns the weapons, and handOver needs the station.
    if (!station) return;
    handOver(HOST);
    // The player left without stopping the weapons, so the host does.
    if (Network->isServer() && std::ranges::any_of(station->getControlledWeapons(), &PrimaryWeapon::started))
        Network->rpcForStates(remote(station->kolv(), &Kolv::stopWeapons, station->getIndex()), SYNC_STATES,
                              HERE_TOO);
}
// Uses the station without a check, because both callers have made sure that it exists.
void RemoteControlStation::handOver(int peerId) const {
    KolvStation* station = kolvStation();
    station->setWeaponAuthority(peerId);
    // The Kolv's seat shows the alarm of a wave only while it is empty, so it has to check this again now.
    station->setWavePresent(bool(Data->ofOr(teamId, ".monsters.wavepresent", false)));
    Usable::update(*station);
}

void RemoteControlStation::transitionToKolv() {
    if (seated) eye->open(seated);
}
void RemoteControlStation::closeScreenEffect() { eye->close(); }

// ---- its ride ----

void RemoteControlStation::physicsStep(double dt) {
    // A name without a seated Tarrow comes from keep or from a sitDown that returned early. This
    // stands before the pause check, so seats are settled while the game is paused too.
    if (!seatedPlayer.empty() && !seated) {
        if (Network->isServer() && !Tarrows->getTarrow(seatedPlayer)) { // the player has left the game
            getUp();
            child<StateSynchronizer>()->changed();
        } else
            sitDown();
    }
    if (GameWorld->paused) return;
    // During an ascent the cabin neither follows miners nor reveals tiles.
    if (inRapidAscent()) return rise(dt);
    follow(dt);
    if (Network->isServer()) reveal(dt);
}

void RemoteControlStation::rise(double dt) {
    ascent = std::min(ascent + dt, ASCENT_SECONDS);
    double way = eased(ascent / ASCENT_SECONDS, Easing::Expo);
    setPosition({0, lerp(rapidAscentStartPos, rail()->minY(), way)});
    child<Particles>("DownParticles")->setEmitting(true);
    // The peer that plays the Tarrow carries it along; on the others this step moves only the
    // cabin.
    if (seated && seated->isPlayedHere()) seated->setGlobalPosition(getTarrowPosition());
    if (ascent < ASCENT_SECONDS) return;
    child<Particles>("DownParticles")->setEmitting(false);
    // The speed is cleared too, so that follow starts from rest at the top.
    ascent = -1, speed = 0;
    if (seated && seated->isPlayedHere()) left();
}

// Ignores Tarrows in the Kolv, which have a seat there.
Tarrow* RemoteControlStation::nearestMiner() const {
    Tarrow* nearest = nullptr;
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId)) {
        auto distance = [this](Tarrow* each) {
            return each->globalPosition().distanceSquaredTo(globalPosition());
        };
        if (!tarrow->getIsInsideKolv() && (!nearest || distance(tarrow) < distance(nearest)))
            nearest = tarrow;
    }
    return nearest;
}

void RemoteControlStation::follow(double dt) {
    double before = speed;
    Tarrow* nearest = nearestMiner();
    if (nearest && !seated) {
        // A miner 40 pixels below gives a goal of 20 pixels per second; from 100 pixels on, the
        // limit of 50 applies. Each step then closes the share 25 * dt of the gap to that goal,
        // half of it at dt = 0.02. Capping the share at 1 prevents overshooting in long steps.
        double goal = clamp(SPEED_PER_PIXEL * (nearest->globalPosition().y - globalPosition().y), -TOP_SPEED,
                            TOP_SPEED);
        speed = clamp(speed + (goal - speed) * std::min(1.0, ACCELERATION * dt), -TOP_SPEED, TOP_SPEED);
    } else
        speed = lerp(speed, 0, std::min(1.0, BRAKING * dt));
    double y = position().y + speed * dt, kept = clamp(y, rail()->minY(), rail()->maxY());
    // At an end of the rail the speed is dropped, or the cabin would first have to work it off
    // before it could turn back.
    if (kept != y) speed = 0;
    setPosition({0, kept});
    if (Network->isServer() && !seated) openOrClose(nearest);
    showSpeed(before);
}

void RemoteControlStation::openOrClose(const Tarrow* nearest) {
    // Without a miner the distance is so large that the doors close.
    double distance = nearest ? nearest->globalPosition().distanceTo(globalPosition()) : 1e9;
    KolvStation* station = kolvStation();
    // A tile in the cabin's cell or a player in the Kolv's seat keeps the doors shut, however near
    // the miner is.
    bool isBlocked = Level->map && Level->map->getTile(Level->map->getTileCoord(globalPosition()));
    bool isFree = !isBlocked && !(station && station->getTarrowInStation());
    bool opens = isFree && distance < (isOpen ? CLOSING_DISTANCE : OPENING_DISTANCE);
    if (opens == isOpen) return;
    setOpen(opens);
    // Peers get the new isOpen through the synchroniser, and keep then plays the doors there.
    child<StateSynchronizer>()->changed();
}
void RemoteControlStation::setOpen(bool open) {
    isOpen = open;
    doors->play(open ? "open" : "close");
    child<Sound>(open ? "OpenSound" : "CloseSound")->startSound();
    Usable::update(*this);
}

void RemoteControlStation::showSpeed(double before) {
    double now = std::abs(speed);
    // Braking means that the speed has dropped in this step but is still above 1 pixel per second.
    // The direction picks the particles.
    bool brakes = std::abs(before) > now && now > 1;
    child<Particles>("DownParticles")->setEmitting(brakes && speed < 0);
    child<Particles>("UpParticles")->setEmitting(brakes && speed > 0);
    auto sound = child<Sound>("MoveSound");
    // At 4 pixels per second this is -6, and from 10 on it is 0, so speed can only lower the
    // volume, not raise it.
    sound->setAdditionalVolume(std::min(0.0, now - 10));
    now > 1 ? sound->startIfNotPlaying() : sound->stopIfPlaying();
}

// Only the host picks the cells to reveal, so that all peers reveal the same ones.
void RemoteControlStation::reveal(double dt) {
    if ((revealCooldown -= dt) > 0 || !Level->map) return;
    revealCooldown = SECONDS_BETWEEN_REVEALS;
    int reach = int(Data->ofOr(teamId, ".stationextension.tilerevealdistance", 0).whole());
    Vec2i here = Level->map->getTileCoord(globalPosition());
    for (int x = -reach; x <= reach; ++x)
        for (int y = -reach; y <= reach; ++y) {
            double far = std::hypot(x, y);
            Vec2i cell = here + Vec2i(x, y);
            // Cells outside the circle, visible ones and those with negative hardness are skipped.
            // With a reach of 0, only the cabin's own cell is left.
            if (far > reach || Level->map->getVisibleTileCoords().contains(cell) ||
                Level->map->getTileData().getHardnessv(cell) < 0)
                continue;
            Level->map->networkRevealTile(cell, far * Program::current->random.real(0.15, 0.25));
        }
}

// ---- saves and peers ----

void RemoteControlStation::keep(SaveRecord& save) {
    // Position and player are read into copies, because a change needs more than a new value:
    // setPosition for one, getUp and a new seat for the other. wasOpen shows whether reading has
    // changed isOpen, so that the doors play only then.
    double y = position().y;
    bool wasOpen = isOpen;
    std::string player = seatedPlayer;
    save("position", y)("speed", speed)("is_open", isOpen).forPeers(player);
    if (!save.isReading()) return;
    setPosition({0, y});
    if (!isInTree()) return;
    if (wasOpen != isOpen) setOpen(isOpen);
    if (!save.isForPeers() || player == seatedPlayer) return;
    if (!seatedPlayer.empty()) getUp();
    // Only the name is set here. If it is not empty, physicsStep finds no seated Tarrow for it and
    // calls sitDown.
    seatedPlayer = player;
}

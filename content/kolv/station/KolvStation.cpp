#include "content/kolv/station/KolvStation.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/StationMenus.h"
#include "content/kolv/station/StationSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "content/weapons/PrimaryWeapon.h"
#include "content/weapons/WeaponSynchronizer.h"
#include "engine/net/Net.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"

REGISTER(KolvStation, c) {}

void KolvStation::onBuilt() {
    synchronizer = child<StationSynchronizer>();
    weaponSynchronizer = child<WeaponSynchronizer>();
    usable = child<Usable>("Usable");
    alarm = child<AnimatedSprite>("WaveAlarm");
}
void KolvStation::onReady() {
    if (!kolv()) return;
    teamId = kolv()->teamId;
    if (getIndex() == 0) reachWholeHall();
    Data->follow(this, teamId + ".monsters.wavepresent", &KolvStation::setWavePresent);
}

Kolv* KolvStation::kolv() const { return ancestor<Kolv>(); }
int KolvStation::getIndex() const {
    if (!kolv()) return -1;
    auto& all = kolv()->stations;
    auto found = std::ranges::find(all, this);
    return found == all.end() ? -1 : int(found - all.begin());
}
Vec2 KolvStation::getTarrowPosition() const { return child<Node2D>("TarrowPosition")->globalPosition(); }

Tarrow* KolvStation::getTarrowInStation() const {
    return tarrowInStation || !remoteStation ? tarrowInStation.get() : remoteStation->getTarrowInStation();
}

// During a wave, players can sit down from anywhere in the Kolv's hall: if they fly home with "up" held, they
// arrive under its roof.
void KolvStation::reachWholeHall() {
    constexpr double TOP = -72, BOTTOM = Const::KOLV_CELLAR_ENTRANCE_Y, WIDTH = 82; // relative to the Kolv
    hall = usable->add(make<Shape>());
    hall->setOff(true);
    hall->setSize({WIDTH, BOTTOM - TOP});
    hall->setGlobalPosition(kolv()->globalPosition() + Vec2(0, (TOP + BOTTOM) / 2));
}

bool KolvStation::needsFighter(const std::string& teamId) {
    Kolv* kolv = Level->getKolv(teamId);
    return kolv && Data->flag(teamId, ".monsters.wavepresent") &&
           std::ranges::none_of(kolv->stations, &KolvStation::getTarrowInStation) &&
           std::ranges::any_of(kolv->getWeapons(),
                               [](auto weapon) { return !weapon->getFireName().empty(); });
}
void KolvStation::setWavePresent(bool isPresent) {
    if (hall) hall->setOff(!isPresent);
    isPresent && !getTarrowInStation() ? waveAlertOn() : waveAlertOff();
}

void KolvStation::waveAlertOn() {
    if (!alarm) return;
    alarm->show();
    alarm->restart();
}
void KolvStation::waveAlertOff() {
    if (alarm) alarm->hide();
}

// ---- sitting down ----

// From the other end of the Kolv's hall the seat can be used only if nothing nearer can.
bool KolvStation::canFocusUse(Tarrow* tarrow) {
    if (getTarrowInStation() || !hall || hall->isOff()) return !getTarrowInStation();
    auto comesFirst = [&](auto& other) {
        return other && other != usable && tarrow->sortByDistance(other, usable) &&
               other->canFocusUse(tarrow);
    };
    return tarrow->getIsInsideKolv() && std::ranges::none_of(tarrow->usables, comesFirst);
}

bool KolvStation::useHit(Tarrow* tarrow) {
    if (!canFocusUse(tarrow)) return false;
    synchronizer->askForSeat(tarrow->playerId);
    return true;
}

void KolvStation::seat(Tarrow* tarrow) {
    taken = true;
    tarrowId = tarrow->techId;
    tarrow->enterStation(this);
    tarrowInStation = tarrow;
    waveAlertOff();
    tarrowEnteredStation();
    usable->updateFocus();
    for (auto weapon : controlledWeapons) weapon->deviceId = tarrow->deviceId;
    setWeaponAuthority(tarrow->peerId);
    if (!Tarrows->local.has(tarrow)) return; // the player belongs to another machine or is just leaving
    if (Level->stage) Level->stage->startStationInput(tarrow, this);
}

// ---- getting up ----

void KolvStation::exitStation() {
    if (taken) seatEnds();
    if (!taken) return; // a listener of `seatEnds` may already have freed the seat
    vacate();
    synchronizer->giveSeatBack();
}

void KolvStation::vacate() {
    taken = false;
    tarrowInStation = nullptr;
    tarrowExitedStation();
    if (Data->flag(teamId, ".monsters.wavepresent")) waveAlertOn();
    usable->updateFocus();
    setWeaponAuthority(HOST);
}

// The colour in which the seated Tarrow is shown. In some lands it isn't the one that the player has chosen.
std::string KolvStation::guestColour() const {
    const Tarrow& tarrow = *getTarrowInStation();
    std::string look = "content/tarrow/" + tarrow.techId + "/spriteframes-" + tarrow.skinId + "-";
    for (std::string colour : {"color1", "color2", "color3"})
        if (tarrow.tarrowSprite && Texture::exists(look + colour) &&
            tarrow.tarrowSprite->frames() == Sheet::load(look + colour))
            return colour;
    return "color0";
}

// ---- its weapons ----

void KolvStation::addControlledWeapon(PrimaryWeapon* weapon) {
    controlledWeapons.push_back(weapon);
    weapon->setAuthority(weaponSynchronizer->authority());
    if (Tarrow* tarrow = getTarrowInStation()) weapon->deviceId = tarrow->deviceId;
    weaponsChanged();
}
void KolvStation::setWeaponAuthority(int peerId) {
    weaponSynchronizer->prepareData(); // sends the last hits while this machine may still do so
    weaponSynchronizer->setAuthority(peerId);
    for (auto weapon : controlledWeapons) weapon->setAuthority(peerId);
}

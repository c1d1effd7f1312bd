// A Kolv on every machine of a session, with a Tarrow for each machine's player. As in a level, a player who
// sits down gets the controls of the seat.
//   Crew crew(2);                             // player1 on the host, player2 and player3 on the clients
//   Crew crew(1, "kolv3");                    // another kind of Kolv, with its own weapon, not a test gun
//   crew.on(1); crew.station()->useHit(crew.tarrow(1));
#pragma once
#include "content/kolv/station/BattleInputProcessor.h"
#include "content/kolv/station/KolvStation.h"
#include "content/kolv/station/StationInputProcessor.h"
#include "content/weapons/PrimaryWeapon.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "tests/kolv/Base.h"

class Bridge : public RunStage {
    NODE(Bridge, RunStage)
public:
    void startStationInput(Tarrow* tarrow, KolvStation* station) override {
        auto input = make<StationInputProcessor>();
        input->tarrow = tarrow, input->station = station, input->deviceId = tarrow->deviceId;
        station->tarrowExitForced.connect(input, [input] {
            input->handleStop();
            input->desintegrate();
        });
        input->integrate(this);
    }
    void startBattleInput(Tarrow* tarrow, KolvStation* station, bool) override {
        auto input = make<BattleInputProcessor>();
        input->station = station, input->deviceId = tarrow->deviceId;
        input->integrate(this);
    }
    void pause(bool) override {}
    void unpause(bool) override {}
};

class Gun : public PrimaryWeapon {
    NODE(Gun, PrimaryWeapon)
public:
    double fire = 0;
    void start() override { started = true; }
    void stop() override { started = false, fire = 0; }
    void inputs(Vec2 moveValue, double fireValue, double, Vec2) override {
        if (authority() == Network->peerId()) move = moveValue, fire = fireValue;
    }
    Bytes getDeltaData() override { return {uint8_t(fire > 0)}; }
    void setDeltaData(const Bytes& data) override {
        if (data.size() == 1) fire = data[0];
    }
};

class Crew : public Base {
public:
    explicit Crew(int clients = 0, const std::string& kind = "kolv1") : Base(clients, kind) {
        std::vector<int> ids;
        for (size_t i = 0; i < size(); ++i) ids.push_back(id(i));
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            auto stage = tree().root()->add(make<Bridge>());
            stage->setName("Bridge");
            Level->stage = stage, StageManager->currentStage = stage;
            for (size_t other = 0; other < size(); ++other) {
                auto tarrow = make<Tarrow>();
                tarrow->playerId = "player" + std::to_string(other + 1);
                tarrow->techId = "tarrow1";
                tarrow->teamId = "team1";
                tarrow->peerId = ids[other];
                tarrow->setAuthority(ids[other]);
                tree().root()->add(tarrow);
                Tarrows->registerTarrow(tarrow);
            }
            Tarrows->announceInitialTarrows();
            if (kind != "kolv1") continue;
            auto gun = make<Gun>();
            gun->teamId = "team1", gun->UID = 77;
            kolv()->child("WeaponContainer")->add(gun);
            station()->addControlledWeapon(gun);
        }
        on(0);
        if (kind != "kolv1") set(".kolv.mainweapons", 1); // the weapon that belongs to this Kolv
        steps(5);
        on(0);
    }
    static Tarrow* tarrow(size_t player) { return Tarrows->getTarrow("player" + std::to_string(player + 1)); }
    static KolvStation* station(size_t index = 0) { return kolv()->stations[index]; }
    static Gun* gun() { return as<Gun>(station()->getControlledWeapons()[0]); }
    // The player in a seat, as one machine sees it.
    std::string seated(size_t machine, size_t index = 0) {
        on(machine);
        Tarrow* tarrow = station(index)->getTarrowInStation();
        return tarrow ? tarrow->playerId : "";
    }
    void sitDown(size_t player, size_t index = 0) {
        on(player);
        station(index)->useHit(tarrow(player));
        steps(6);
    }
    void tap(size_t player, std::string_view action) {
        (*this)[player].tap(action);
        steps(6);
    }
};

// What the rules of all modes share: how a run ends. The host decides that it does, and how; then each peer
// plays that end for its own players, once, and shows one panel.
//   if (health <= 0) end("fallen");                     // a rule, heard on all peers; the host acts on it
//   Task Versus::play(std::string how) override {       // "fallen", on every peer
//       ...
//       if (!co_await rest(4)) co_return;               // the level has gone meanwhile
//       showPanel();
//   }
#pragma once
#include "content/gamemode/unlockables/Rewards.h"
#include "engine/scene/Task.h"
#include "game/GameMode.h"
#include "systems/data/Data.h"

struct EndingPanel;

class RunMode : public Node, public GameMode, public PropertyListener {
    NODE(RunMode, Node)
public:
    void init() override;
    void keepRewards() override { rewards.reckon(); }
    Rewards rewards;
    bool hasEnded() const override { return ended; }
    void propertyChanged(const std::string&, const Value&, const Value&) override {}

protected:
    void end(const std::string& how); // the first counts
    virtual Task play(std::string how) = 0;
    virtual void beforeEnd() {} // on the host: the last words of the rules

    // ---- what ends are made of ----
    struct Rest : seconds {
        using seconds::seconds;
        bool await_resume() const { return isLevelRunning(); }
    };
    static Rest rest(double time) { return Rest(time); }
    static bool isLevelRunning();
    Task lose(Dict report = {}); // the Kolv has fallen, and the cameras fly home; any key leads on
    static void stopNights();    // no more waves
    static void sendMonstersHome(const std::string& teamId);
    // Each kind of Tarrow may have looks that are won by a deed.
    static void unlockSkin(const std::string& tarrowId, std::string_view deed);
    static void unlockSkinHere(std::string_view deed); // for the first player of this machine who has one
    void showPanel();
    virtual EndingPanel* makePanel(); // of the mode's own folder

private:
    static void closeRun();
    void hearEnd(const std::string& how);
    bool ended = false, panelShown = false;
};

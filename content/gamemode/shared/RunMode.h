// The base of all game modes: how a run ends. The host decides when and how it ends. Each peer then plays
// that end once for its own players, and shows one panel.
//   if (health <= 0) end("fallen");                     // a rule; does nothing on clients
//   Task play(std::string how) override {               // called with "fallen", on every peer
//       ...
//       if (!co_await rest(4)) co_return;               // false: the level has gone meanwhile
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
    void end(const std::string& how); // only the first call counts
    virtual Task play(std::string how) = 0;
    virtual void beforeEnd() {} // called on the host, before the peers hear of the end

    // ---- parts of a run's end ----
    struct Rest : seconds {
        using seconds::seconds;
        bool await_resume() const { return isLevelRunning(); }
    };
    static Rest rest(double time) { return Rest(time); }
    static bool isLevelRunning();
    // Sends the cameras home and makes the Kolv collapse. The final panel opens after a while, or as soon as
    // a player presses a key.
    Task lose(Dict report = {});
    static void stopNights(); // ends all waves
    static void sendMonstersHome(const std::string& teamId);
    // Queues the skin that this kind of Tarrow has for a deed, such as "skin4" for "coopskin". After the run
    // `rewards` unlocks all queued skins for the first player's kind of Tarrow.
    static void unlockSkin(const std::string& tarrowId, std::string_view deed);
    // The same for the first Tarrow at this machine whose kind has a skin for the deed.
    static void unlockSkinHere(std::string_view deed);
    void showPanel();
    virtual EndingPanel* makePanel(); // from the scene in the mode's own folder

private:
    static void closeRun();
    void hearEnd(const std::string& how);
    bool ended = false, panelShown = false;
};

// Who brings a find home chooses what becomes of it: a gadget, a supplement, or sand. With a relic of two
// teams: what the monsters of the other one gain.
//
//   OfferQueue.cpp    on the host: each player's finds in a row, what is offered, what is chosen
//   OfferPanels.cpp   on the machine of the player: a panel for what is offered
#pragma once
#include "engine/scene/Node.h"
#include "stages/level/GadgetChoicePopup.h"
#include "systems/data/SaveRecord.h"
#include <deque>
#include <map>
#include <optional>

class GadgetChoiceInputProcessor;
class Tarrow;

class OfferQueue : public Node, public Saveable {
    NODE(OfferQueue, Node)
public:
    // On the host. Without a player the first of the team chooses.
    void queueChoice(const std::string& type, const std::string& teamId, const std::string& playerId);
    bool isChoosing() const { return !panels.empty(); } // somebody of this machine

    void keep(SaveRecord& save) override; // what nobody has chosen yet
    void onBuilt() override;
    void frame(double dt) override;

private:
    // ---- on the host ----
    struct Find {
        std::string type, teamId;
        void keep(SaveRecord& save) { save("type", type)("teamId", teamId); }
    };
    struct Desk { // of one player
        std::deque<Find> waiting;
        std::optional<Find> open;
        Ids offered; // ids, the sand last
        bool canReroll = false;
        double rest = 0; // seconds until the next one opens
    };
    static bool canChoose(const std::string& playerId);
    void serve(const std::string& playerId, Desk& desk, double dt);
    void generateOffers(const std::string& playerId, Desk& desk);
    void refuse(const std::string& playerId, const Find& find);
    static void apply(const Find& find, const std::string& id);
    static void corrupt(const std::string& team, const std::string& id);
    void tellTeammates(const std::string& playerId, const Find& find);
    Desk* deskOf(const std::string& playerId); // if the sender may choose there; else none, with a line
    void addGadgetUpgrade(std::string playerId, std::string id);
    void rerollOffers(std::string playerId);
    std::map<std::string, Desk> desks;

    // ---- on the machine of the player ----
    struct Panel {
        OfferSet offers;
        Weak<GadgetChoicePopup> popup{};
        Weak<GadgetChoiceInputProcessor> keys{};
    };
    void remoteSetOffers(std::string playerId, std::string type, Ids offers, bool canReroll, int freeRerolls);
    void notifyGadgetSelected(std::string playerId, Ids available);
    void chooseAgain(std::string playerId, Ids available);
    void acceptGadgetSelection(std::string playerId, std::string id);
    void remoteSelectCorruption(std::string teamId);
    void open(Tarrow* tarrow, Panel& panel);
    std::map<std::string, Panel> panels; // by player
};

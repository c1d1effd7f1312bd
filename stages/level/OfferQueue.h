// Lets the player who has brought a find home choose a gadget, a supplement or sand for it. In games of two
// teams, a relic gives a choice of corruptions, which strengthen the other team's monsters.
//
//   OfferQueue.cpp    on the host: waiting finds, offers and choices of each player
//   OfferPanels.cpp   on the player's machine: the panel with the offers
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
    // Only on the host. If the team has no such player, its first player chooses.
    void queueChoice(const std::string& type, const std::string& teamId, const std::string& playerId);
    bool isChoosing() const; // true while a player of this machine is choosing
    bool isChoosing(const std::string& playerId) const;

    void keep(SaveRecord& save) override; // saves finds that are still waiting
    void onBuilt() override;
    void frame(double dt) override;

private:
    // ---- on the host ----
    struct Find {
        std::string type, teamId;
        void keep(SaveRecord& save) { save("type", type)("teamId", teamId); }
    };
    struct Desk { // a player's waiting finds
        std::deque<Find> waiting;
        std::optional<Find> open;
        Ids offered; // the present offers
        bool canReroll = false;
        double rest = 0; // seconds until the next panel opens
        double away = 0; // seconds since the player has left
    };
    static bool canChoose(const std::string& playerId);
    void handOn(Desk& desk);
    void serve(const std::string& playerId, Desk& desk, double dt);
    void generateOffers(const std::string& playerId, Desk& desk);
    void refuse(const std::string& playerId, const Find& find);
    static void apply(const Find& find, const std::string& id);
    static void corrupt(const std::string& team, const std::string& id);
    void tellTeammates(const std::string& playerId, const Find& find);
    // returns nullptr, and logs the call as refused, if the player has nothing to choose
    Desk* deskOf(const std::string& playerId);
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
    void hearOfChoice(std::string playerId, std::string type, std::string id);
    void chooseAgain(std::string playerId, Ids available);
    void acceptGadgetSelection(std::string playerId, std::string id);
    void remoteSelectCorruption(std::string teamId);
    void open(Tarrow* tarrow, Panel& panel);
    std::map<std::string, Panel> panels; // open panels by player
};

// Remembers the hints offered in this level, so that they can be offered again if a view gets another player.
#pragma once
#include "engine/scene/Node.h"
#include "game/Places.h"
#include <string>
#include <vector>

class OfferedTutorials : public Node {
    NODE(OfferedTutorials, Node)
public:
    void offer(Node* parent, const std::string& id, const std::string& teamOrPlayerId);
    void offerAgain(HintPlace& place) const;

private:
    struct Offer {
        Weak<Node> parent;
        std::string id, owner;
        void to(HintPlace& place) const;
    };
    std::vector<Offer> offers;
};

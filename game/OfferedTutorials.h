// What was offered to the players of this level so far: a view that passes to another player asks again.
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

// What players hear of each other: who can't be heard, is back, has left or is lost.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Service.h"
#include <map>

class PlayerNewsService : public Node {
    NODE(PlayerNewsService, Node)
public:
    Signal<std::string> told; // a text for this machine's players, such as "Player 2 is back"

    // Tells the others that this machine leaves on purpose. Without it they take the end for a lost line.
    void sayGoodbye();
    void peerLeft(int peerId); // call this while the lobby still has the peer's players

    void frame(double dt) override;

private:
    struct Line {
        int64_t heard; // when the peer last said that it is there, in milliseconds
        bool isSilent = false, hasSaidGoodbye = false;
    };
    Line& lineTo(int peerId);
    void listen();
    void stillHere();
    void goodbye(bool keepsRun);
    void tellOfPlayersAt(int peerId, std::string_view key);
    std::map<int, Line> lines; // by peer id
    int64_t second = 0;        // the second in which this machine last said that it is there
};

inline Service<PlayerNewsService> PlayerNews;

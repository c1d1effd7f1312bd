// Uploads a list of events. Unused while sending is switched off, see Backend.h.
#pragma once
#include "engine/scene/Node.h"
#include "engine/scene/Task.h"

struct Event {
    int64_t id = 0, timestamp = 0; // timestamp: milliseconds since the program started
    double runTime = 0;
    std::string type;
    Value data;

    Dict asDict() const;
    std::string json() const;
};

class SendEvents : public Node {
    NODE(SendEvents, Node)
public:
    Task do_(std::vector<Event> events);
    Signal<> completedSend; // not sent if the upload fails
    int fileCounter = 1;
};

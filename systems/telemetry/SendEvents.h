// Takes a list of events to their store. Nobody asks it to while the stream of events is off.
#pragma once
#include "engine/scene/Node.h"
#include "engine/scene/Task.h"

struct Event {
    int64_t id = 0, timestamp = 0; // milliseconds since the program started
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
    Signal<> completedSend; // only if all went well
    int fileCounter = 1;
};

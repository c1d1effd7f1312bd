// Named stopwatches to measure code during development. Only for the main thread.
#pragma once
#include "engine/scene/Service.h"

class ProfilingService : public Node {
    NODE(ProfilingService, Node)
public:
    struct Entry { // times in microseconds
        int64_t timestamp = 0, elapsed = 0, counter = 0;
    };

    void start(const Value& id);
    void stop(const Value& id);
    void logInfo(const Value& id);
    void stopAndLog(const Value& id);
    void logInfoAll();
    Entry& getOrCreate(const Value& id);

private:
    std::vector<std::pair<Value, Entry>> entries;
};

inline Service<ProfilingService> Profiling;

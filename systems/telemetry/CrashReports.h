// Reports about crashes, with the last lines of the log. They are only stored in the player's folder, as
// there is no service to send them to.
#pragma once
#include "engine/scene/Service.h"
#include <deque>
#include <mutex>

class CrashReportsService : public Node {
    NODE(CrashReportsService, Node)
public:
    void rememberLog();                         // begins to collect log lines
    std::string send(std::string_view message); // returns the report's id; "" if it can't be stored
    void onLeave() override;

private:
    std::mutex busy; // log lines come from any thread
    std::deque<std::string> lines;
};

inline Service<CrashReportsService> CrashReports;

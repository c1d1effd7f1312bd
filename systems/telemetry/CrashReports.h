// Reports to the developers. As there is no service for them yet, each stays in the player's folder, with
// what the game wrote last.
#pragma once
#include "engine/scene/Service.h"
#include <deque>
#include <mutex>

class CrashReportsService : public Node {
    NODE(CrashReportsService, Node)
public:
    void rememberLog();                         // from here on
    std::string send(std::string_view message); // under which number it can be found; none: it can't be kept
    void onLeave() override;

private:
    std::mutex busy; // any thread may write lines
    std::deque<std::string> lines;
};

inline Service<CrashReportsService> CrashReports;

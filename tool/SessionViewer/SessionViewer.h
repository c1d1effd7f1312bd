// Shows how others have played: sessions from the store, with a chart for each run, or a list of all events.
#pragma once
#include "engine/core/Value.h"
#include "tool/shared/Tool.h"

class ItemList;
class RunChart;
class SessionStore;

class SessionViewer : public Tool {
    NODE(SessionViewer, Tool)
public:
    void showEntry(const std::string& session);
    void choosePage(int page);

    void onBuilt() override;
    void onReady() override;

private:
    void showEntryAsChart();
    void showEntryAsEventList();
    void showCached(const List& names);
    void plotRun(size_t run);
    void showPages();
    void step(int way);
    void zoom(double factor);

    SessionStore* store = nullptr;
    ItemList *entries = nullptr, *runButtons = nullptr;
    RunChart* chart = nullptr;
    std::vector<std::function<void()>> openers; // for each entry in the list, what opens it
    size_t chosen = 0;
    int page = 0, maxPage = 0;
    List session, runs;
    size_t currentRun = 0;
    bool asText = false;
};

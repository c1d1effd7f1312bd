// Counts the panels at the end of a run. Each machine must show exactly one.
#pragma once
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "tests/Session.h"

inline int endPanels(const Node* below = Level->stage) {
    if (!below) return 0;
    int count = as<const RunFinishedPopup>(below) ? 1 : 0;
    for (auto& child : below->children()) count += endPanels(child.get());
    return count;
}
inline void checkOnePanelEach(Session& session) {
    for (size_t i = 0; i < session.size(); ++i) {
        session[i];
        CHECK(endPanels() == 1);
    }
}

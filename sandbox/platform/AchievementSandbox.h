// Earns achievements in the store and takes them back: `./play sandbox/platform/AchievementSandbox --store
// FOLDER NAME`.
#pragma once
#include "tool/shared/Tool.h"

class AchievementSandbox : public Tool {
    NODE(AchievementSandbox, Tool)
public:
    void onBuilt() override;
    void onReady() override;

private:
    std::string selected() const;
    void append(const std::string& line);
    void unlock();
    void lookUpAndReset();
};

/*
 * Shows the values the stage was started with as text, or a general hint if there are none, and
 * logs the same text as an error.
 */
#include "stages/debug/DebugErrorStage.h"
#include "engine/core/TextForm.h"
#include "engine/ui/Label.h"
#include "systems/logger/Logger.h"

REGISTER(DebugErrorStage, c) {}

void DebugErrorStage::build(const StageData& data) {
    std::string text =
        data.values.empty() ? "Something went wrong. Check the logs." : toText(Value(data.values));
    descendant<Label>("Text")->setText(text);
    Logger->error(text);
}

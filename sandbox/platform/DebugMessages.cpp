/*
 * Keeps the five newest messages and rewrites the label from them at each call, the oldest on top.
 */
#include "sandbox/platform/DebugMessages.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"

REGISTER(DebugMessages, c) {}

void DebugMessages::msg(const std::string& text) {
    constexpr size_t MOST_MESSAGES = 5;
    messages.push_back(text);
    if (messages.size() > MOST_MESSAGES) messages.erase(messages.begin());
    child<Label>("Output")->setText(joined(messages, "\n"));
}

// The base of all tools for designers: controls on the left, the work beside them, and the last message
// below. Each tool has a scene that fills in its own controls and work:
//   scene: tool/shared/Tool
//   class: CostCalculator
//   children:
//     Controls: { class: ColumnBox, children: ... }
//     Work: { class: ScrollBox, children: ... }
#pragma once
#include "engine/input/InputEvent.h"
#include "engine/scene/Node2D.h"
#include "gui/buttons/ReadingTime.h"
#include <functional>
#include <optional>

class Tool : public Node2D {
    NODE(Tool, Node2D)
public:
    void onBuilt() override;
    void onReady() override;

protected:
    void press(std::string_view button, std::function<void()> deed);
    // The key is ignored while the user types in a field.
    void onKey(std::string_view action, std::function<void()> deed);
    // Gives a node the tool's look. Must be called for nodes that are added later, once they are in the tree.
    template <class T> static T* dressed(T* node) {
        dress(*node);
        return node;
    }

    // ---- the message at the foot of the window ----
    void tell(const std::string& deed);
    void refuse(const std::string& why);  // shows and logs the reason, and plays a sound
    void finish(const std::string& deed); // shows the message and plays a sound, for the end of long work

    // Saves a file of the project. If this fails, it shows why and returns false.
    bool save(const std::string& path, std::string_view text);

    // ---- unsaved work: whatever would lose it, such as closing the window, has to be done twice ----
    virtual std::string work() const { return ""; } // as text, to notice changes
    void workIsSafe() { safe = work(); }            // call it after loading and saving
    bool mayLoseWork();                             // the first time, it tells the user and returns false

private:
    static void dress(Node& node);
    std::string safe;
    std::optional<std::string> asked; // the work that the user was asked about
    ReadingTime reading;
};

// What every tool for the makers stands in: its controls on the left, the work beside them, and below what
// was done last. A scene of its own fills it:
//   scene: tool/shared/Tool
//   class: CostCalculator
//   children:
//     Controls: { class: ColumnBox, children: ... }
//     Work: { class: ScrollBox, children: ... }
#pragma once
#include "engine/input/InputEvent.h"
#include "engine/scene/Node2D.h"
#include <functional>

class Tool : public Node2D {
    NODE(Tool, Node2D)
public:
    void onBuilt() override;
    void onReady() override;

protected:
    void press(std::string_view button, std::function<void()> deed);
    void onKey(std::string_view action, std::function<void()> deed); // none while one writes in a field
    template <class T> static T* dressed(T* node) { // whatever comes later, once it stands in its place
        dress(*node);
        return node;
    }

    // ---- the line below ----
    void tell(const std::string& deed);
    void refuse(const std::string& why);  // heard as well, and in the log
    void finish(const std::string& deed); // after work that took a while

    // A file of the project; false, with a word why, if that can't be.
    bool save(const std::string& path, std::string_view text);

private:
    static void dress(Node& node);
};

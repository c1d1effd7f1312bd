// In which order runs for prestige bring their finds: by chance, or as the players like it. It sorts a copy,
// as the host may send its own orders meanwhile; whoever opened it takes `settings` from it.
#pragma once
#include "engine/ui/Control.h"
#include "game/Progress.h"

class Button;
class GridBox;
class Label;
class Picture;

class OrderPopup : public Control {
    NODE(OrderPopup, Control)
public:
    Dict settings() const; // where chance decides, the former order stays for another time
    static Dict cleaned(const Dict& settings); // without what the game lacks

    void move(size_t row, size_t to);
    void onReady() override;

private:
    struct List { // of one kind of finds
        const char* tab;
        Ids (*all)();
        Ids Progress::* order;
        bool Progress::* isUsed;
    };
    static const List LISTS[3];
    static Ids listed(const List& list, const Ids& order); // that order, then whatever it lacks

    enum Way { TO_TOP, UP, DOWN, TO_BOTTOM };
    struct Row {
        Control* picture;
        Label* name;
        std::array<Button*, 4> buttons;
    };
    void open(const List& list);
    void use(bool isOwnOrder);
    void addRow(size_t row);
    void show(size_t row);
    void press(size_t row, Way way);

    Progress former, draft;
    const List* shown = nullptr;
    std::vector<Row> rows;
    GridBox* grid = nullptr;
};

// Lets players set the order of finds and caves in prestige runs: random or custom. It changes a copy, as the
// host may send its own order meanwhile; the code that opened it must read `settings`.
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
    Dict settings() const;                     // if the order is random, the last custom order is kept
    static Dict cleaned(const Dict& settings); // removes ids that aren't in the game, and adds missing ones

    void move(size_t row, size_t to);
    void onReady() override;

private:
    struct List { // the list of gadgets, of power cores or of caves
        const char* tab;
        Ids (*all)();
        Ids Progress::* order;
        bool Progress::* isUsed;
    };
    static const List LISTS[3];
    static Ids listed(const List& list, const Ids& order); // ids in this order, then all others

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

// Restless players at one machine. They press any key, button and mouse button, in menus and in the
// level, or let a robot play sensibly for a while. If they quit the game, they start it again.
//   Roamer roamer(seed, Roamer::Table::Alone, [road](bool hosts) { ... });
//   roamer.mood = Roamer::Mood::Restless;
//   roamer.step();                           // chooses presses, then runs one frame
//   CHECK(roamer.faults.empty());            // unexpected lines of the log
#pragma once
#include "engine/net/Transport.h"
#include "tests/Game.h"
#include "tests/Heap.h"
#include "tests/play/robot/Robot.h"
#include <deque>

class Control;

class Roamer {
public:
    enum class Table { Alone, OneScreen, Host, Guest };
    enum class Mood { Resting, Restless, Sensible };
    using Network = std::function<TransportPtr(bool hosts)>;

    Roamer(uint64_t seed, Table table, Network network);
    void step();
    Game& enter() { return game->enter(), *game; }

    bool isHome();          // true in the title's main menu
    void pressTowardHome(); // one press that leads there, as of a player who wants to leave the game

    Mood mood = Mood::Sensible;
    std::vector<std::string> faults;
    std::string lastPresses() const;
    std::string whereabouts();
    int starts = 0;             // how often the game was started
    std::unique_ptr<Heap> heap; // counts the memory of the game that runs now

private:
    void start();
    void tap(std::string_view action, int device = 0, int steps = 3);
    void letGo();               // of keys that were held long enough
    bool isDue(double seconds); // true at most once in that time
    std::vector<int> devices() const;

    // ---- the restless mood ----
    void fumble();
    void moveStick(Vec2 way);
    void touchMouse();
    void type();
    void meddle(); // with the window, the pads and the language

    // ---- the sensible mood ----
    void playOn();
    void chooseInTitle();
    void chooseInHall();
    void playRun();
    void speedUp(); // causes an event that otherwise comes only late in a run, such as a find
    bool press(std::string_view button);
    void goTo(Tarrow& tarrow, const Control& panel);

    struct Held {
        std::string action;
        int device, steps;
    };
    const Table table;
    const Network network;
    Random dice;
    const uint64_t seed;
    std::unique_ptr<Game> game;
    std::map<std::string, Robot> robots; // by player id
    std::vector<Held> held;
    std::optional<std::pair<int, PadAxis>> stick; // the device and stick that were moved
    std::deque<std::string> presses;
    bool hasAll = false;           // false: the next visit to the title unlocks everything in the game
    double rest = 0, hallTime = 0; // seconds until the next press, and since the hall was entered
};

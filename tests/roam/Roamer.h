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
#include "tests/play/robot/Ledger.h"
#include "tests/play/robot/Robot.h"
#include <deque>
#include <set>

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
    void letGo();               // of keys and buttons that were held long enough
    bool isDue(double seconds); // true at most once in that time
    std::vector<int> devices() const;
    void note(const std::string& press);
    void plugInPads();
    void keepBooks(); // of the runs that this machine hosts
    struct Saved {
        std::set<std::string> things;
        std::map<std::string, Value> properties;
    };
    static Saved whatIsThere();
    void compareWithSave(); // a continued run is as it was

    // ---- the restless mood ----
    void fumble();
    void moveStick(Vec2 way);
    void touchMouse();
    void click(Vec2 at, int button = MOUSE_LEFT);
    void drag(Vec2 from, Vec2 to, int button, int steps);
    void type(std::string_view text);
    void meddle(); // with the window, the pads and the language

    // ---- the sensible mood ----
    void playOn();
    void chooseInTitle();
    void chooseInHall();
    void playRun();
    void play(Tarrow& tarrow);
    void speedUp(); // causes an event that otherwise comes only late in a run, such as a find
    bool press(std::string_view button);
    void goTo(Tarrow& tarrow, const Control& panel);

    struct Held {
        std::function<void()> letGo;
        int steps;
    };
    const Table table;
    const Network network;
    Random dice;
    const uint64_t seed;
    std::unique_ptr<Game> game;
    struct Player {
        Robot robot;
        Vec2 place{};
        double still = 0; // seconds at this place
    };
    std::map<std::string, Player> players; // by player id
    std::unique_ptr<Ledger> books;
    uint64_t bookedMap = 0;
    std::map<std::string, Saved> saved; // at the last save, by the run's id
    std::set<std::string> decided;      // ids of runs that were won or lost
    bool isCompared = false;            // true: the run that is being loaded has been compared with its save
    std::vector<Held> held;
    std::optional<std::pair<int, PadAxis>> stick; // the device and stick that were moved
    std::deque<std::string> presses;
    bool hasAll = false;           // false: the next visit to the title unlocks everything in the game
    double rest = 0, hallTime = 0; // seconds until the next press, and since the hall was entered
};

// A player made of code. It sees what a player sees and presses what a player presses: it digs toward ore,
// tows it home, spends it, sits down when monsters come, and looks for the relic.
//   Robot robot;                          // at the keyboard of the current program, from the title on
//   while (!robot.isDone()) robot.play(), game.steps(1);
//
//   Robot.cpp         what it wants next
//   RobotInHall.cpp   before the run
//   RobotMining.cpp   in the mine
//   RobotClimbing.cpp the same on foot
//   RobotLeading.cpp  with goblins that carry
//   RobotAtHome.cpp   in the seat: it fights and buys
#pragma once
#include "engine/core/Object.h"
#include "engine/math/Vec2.h"
#include "tests/play/robot/Hands.h"
#include "tests/play/robot/Ways.h"
#include <map>
#include <optional>
#include <vector>

class Artillery;
class Carryable;
class Kolv;
class Map;
class Monster;
class PrimaryGadget;
class PrimaryWeapon;
class Tarrow;
class Tarrow3;
class TechPanel;
class TechTreePopup;
struct Upgrade;

// How a run went, as far as a player would tell.
struct Diary {
    struct Purchase {
        double time;
        std::string upgrade;
        bool isPaid; // else it was found
    };
    std::vector<Purchase> purchases;
    std::vector<double> healthAfterWave; // 0 to 1
    // By kind of monster: health lost to it; the weight of those that fell.
    std::map<std::string, double> harm, fallen;
    double time = 0;                // since the level began
    int iron = 0;                   // brought home
    std::string result = "running"; // "won", "lost"
    std::string line() const;
};

class Robot {
public:
    // Who hides in the mine loses the Kolv. Who learns digs well, but comes home only once it hears the
    // alarm, buys nothing before it has seen a wave, sweeps the beam about in the first, and aims slowly from
    // then on. Who leads carries no ore: goblins do. Those who learn, dig or lead leave the relic alone.
    enum class Plan { Win, Hide, Learn, Dig, Lead };
    explicit Robot(Plan plan = Plan::Win, int device = 0, std::string playerId = "player1")
        : plan(plan), playerId(std::move(playerId)), hands(device) {}

    void play(); // before each step of its program
    void stop() { hands.settle(); }
    bool isDone() const;
    Diary diary;
    bool buys = true;
    double reactionSeconds = 0;     // that it sees monsters late: people need some 0.35
    size_t upgradesBeforeRelic = 7; // bought, before the relic counts for more than ore
    bool seeksCores = false;        // digs out their vaults wherever it sees one
    bool usesLift = false;          // lets its ore go in the shaft below the Kolv
    bool spares = true;             // bloaters, who do harm only if they are shot

private:
    void countHarm();
    // ---- what it knows ----
    Tarrow* tarrow() const;
    Kolv* kolv() const;
    Map* map() const;
    bool hasArms() const;                  // it climbs and carries three pieces; else it flies and tows
    bool hasSpheres() const;               // it shoots at rock, pulls ore near and sends it home
    bool hasBlades() const;                // it runs and climbs, and cuts rock from afar
    double lossPerLoad(size_t load) const; // of its speed
    Drill drill() const;
    double stock(std::string_view resource) const;
    double untilWave() const;          // seconds; 0 while one is there
    bool isCalled(double early) const; // to the weapon, in so many seconds
    bool isGunner() const;             // of its team: the others dig on at night, as only one can shoot
    bool isNew() const { return plan == Plan::Learn && diary.healthAfterWave.empty(); }
    void keepDiary();

    void leaveHall();

    // ---- in the air and in the mine ----
    void fly();
    bool isInMine() const;
    bool isDueHome(const Ways& ways) const;
    size_t mostLoad() const;
    bool carries(std::string_view type) const;
    bool hasOre() const; // on its line
    bool isBallast(const Carryable& find) const;
    double rowsByItself() const; // that its ore gets up the open shaft, once let go there
    Vec2i gate() const;          // the open cell below its Kolv
    Vec2i delivery(const Ways& ways) const;
    void flyTo(Vec2 place);
    void stepTo(Vec2i cell);
    void climbTo(const Ways& ways, Vec2i goal); // see RobotClimbing.cpp
    Tarrow3& climber() const;
    bool meetsRock(const std::vector<Vec2i>& steps, Vec2i here) const;
    void kickUp(int edge);
    void jump();
    void cut(Vec2i way);
    void lean(double way);
    void walkTo(Vec2 place);
    void use(); // what has the focus
    void goHome(const Ways& ways);
    void letGo();
    void mine(const Ways& ways);
    void useSpheres(); // beside whatever else it does
    bool seeksRelic() const { return plan == Plan::Win || plan == Plan::Hide; }
    bool lacksHole(const Carryable& ore) const; // for goblins to fetch it
    bool needsHole() const;                     // here and now
    bool punchesHole();                         // holds on until it is through
    std::optional<Vec2i> bestCell(const Ways& ways) const;
    bool hasPulledLevers() const;   // that the relic's cables lead to
    double hunch(Vec2 place) const; // how much more it hopes for there

    // ---- at home ----
    void rest();
    PrimaryGadget* gadget() const; // that the team has taken along
    bool wantsGadget() const;
    void useGadget();
    void sit();
    void fight();
    bool isWorthIt(const Monster& monster) const; // a shot
    Monster* nextFoe(Vec2 from) const;
    void use(const PrimaryWeapon& weapon);
    void lieInWait(const PrimaryWeapon& weapon);
    void shoot(const PrimaryWeapon& laser);
    void swing(const PrimaryWeapon& sword);
    void callLightning(const PrimaryWeapon& tesla);
    void bombard(const PrimaryWeapon& artillery);
    double passesBy(const Artillery& artillery, double angle) const;
    void shop(TechTreePopup& tree);
    std::string wish() const; // the id of what it would buy now; empty: nothing
    bool canMend() const;     // a Kolv that is badly hurt, by sand
    bool isCheapLoad(const Upgrade& upgrade) const;
    std::string pressToward(const TechPanel* from, const TechPanel* to);

    // It looks for ways and a goal a few times a second, as that takes most of the time that a run is computed.
    std::optional<Ways> lastWays;
    std::optional<Vec2i> lastBest;
    Vec2i waysFrom, heading; // the cells where it looked for ways, and where it wants to be
    size_t loadsThen = 0;
    int stepsSinceWays = 0;
    const Plan plan;
    const std::string playerId;
    Hands hands;
    std::optional<size_t> known; // of all that the run has bought
    Weak<Monster> foe;
    Weak<TechPanel> panel, lastPanel; // that have the focus in the tree now, and had it before
    Vec2 foeSeenAt, foeSpeed;
    double lastLook = 0, lastAbility = 0, waveBegan = 0;
    double homecoming = 0; // when it came back
    Vec2i lastGoal;
    std::unordered_map<Vec2i, double> beenAt, shunned; // on foot: when it was there, and until when not
    double lastSent = 0, lastAdvance = 0, cutting = 0, holdsUntil = 0;
    bool jumps = false, wasInMine = false, swingsRight = false;
};

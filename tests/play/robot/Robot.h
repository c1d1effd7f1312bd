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

// How a run went, as a player would tell it.
struct Diary {
    struct Purchase {
        double time;
        std::string upgrade;
        bool isPaid; // false: it cost nothing, such as a gadget that was found
    };
    std::vector<Purchase> purchases;
    std::vector<double> healthAfterWave; // after each wave, from 0 to 1
    // By kind of monster: the health that the Kolv lost to it, and the weights of those that came, added up.
    // WaveGenerator.h tells what a monster's weight is.
    std::map<std::string, double> harm, came;
    double time = 0;                // seconds since the level began
    int iron = 0;                   // brought home in all
    std::string result = "running"; // or "won", "lost"
    std::string line() const;
};

class Robot {
public:
    static constexpr double HURT_SHARE = 0.6; // a Kolv with less of its health needs sand
    // Win plays to win. Hide stays in the mine, so that the Kolv is lost. Learn is a new player, who comes
    // home only at the alarm, buys nothing before the first wave, and aims slowly. Dig only digs. Lead lets
    // goblins carry the ore. Only Win and Hide look for the relic.
    enum class Plan { Win, Hide, Learn, Dig, Lead };
    explicit Robot(Plan plan = Plan::Win, int device = 0, std::string playerId = "player1")
        : plan(plan), playerId(std::move(playerId)), hands(device) {}

    void play(); // must be called before each step of the program
    void stop() { hands.settle(); }
    bool isDone() const;
    Diary diary;
    bool buys = true;
    double reactionSeconds = 0;      // seconds until the robot notices a monster; people need about 0.35
    size_t upgradesBeforeRelic = 7;  // bought before the relic becomes more important than ore
    double searchSeconds = INFINITY; // after so long without a new upgrade it fetches ore again
    bool seeksCores = false;         // digs out the vaults of power cores that it sees
    bool isHasty = false;            // sits down at once, with its load still on the line
    size_t leastLoad = 1;            // pieces that it always tows, however slow it gets
    bool usesLift = false;           // lets ore go in the shaft below the Kolv, for the lift
    bool spares = true;              // doesn't shoot bloaters, which only do harm if they are shot

private:
    void countHarm();
    void countMonsters();
    // ---- what the robot knows ----
    Tarrow* tarrow() const;
    Kolv* kolv() const;
    Map* map() const;
    bool hasArms() const;                  // true: climbs and carries three pieces
    bool hasSpheres() const;               // true: shoots spheres at rock, pulls ore near and sends it home
    bool hasBlades() const;                // true: runs and climbs, and cuts rock from afar
    double lossPerLoad(size_t load) const; // share of the speed that `load` loads cost
    Drill drill() const;
    double stock(std::string_view resource) const;
    double untilWave() const;          // seconds until the next wave; 0 during one
    bool isCalled(double early) const; // true if this player must shoot within `early` seconds
    bool isGunner() const; // true for the one player of a team who shoots; the others dig on at night
    bool isNew() const { return plan == Plan::Learn && diary.healthAfterWave.empty(); }
    void keepDiary();

    void leaveHall();

    // ---- in the air and in the mine ----
    void fly();
    bool isInMine() const;
    bool isDueHome(const Ways& ways) const;
    size_t mostLoad() const;
    bool carries(std::string_view type) const;
    bool hasOre() const; // true if the robot has ore on its line
    bool isBallast(const Carryable& find) const;
    double rowsByItself() const; // how many rows ore rises by itself in the open shaft
    Vec2i gate() const;          // the open cell below the Kolv
    Vec2i delivery(const Ways& ways) const;
    void flyTo(Vec2 place);
    void stepTo(Vec2i cell);
    void climbTo(const Ways& ways, Vec2i goal); // see RobotClimbing.cpp
    Tarrow3& jumper() const;
    bool meetsRock(const std::vector<Vec2i>& steps, Vec2i here) const;
    void kickUp(int edge);
    void jump();
    void aim(Vec2 way);
    bool hookAlong(const std::vector<Vec2i>& steps);
    void cut(Vec2i way);
    void lean(double way);
    void walkTo(Vec2 place);
    void use(); // uses what has the focus
    void goHome(const Ways& ways);
    bool fetchesRelic(); // flies back to a relic that lags behind on the line; true while it does so
    void letGo();
    void mine(const Ways& ways);
    void useSpheres(); // may happen together with any other action
    bool seeksRelic() const { return plan == Plan::Win || plan == Plan::Hide; }
    bool lacksHole(const Carryable& ore) const; // true if goblins need a hole to fetch this ore
    bool needsHole() const;                     // true if a hole is needed at this place
    bool punchesHole();                         // true as long as the key for punching a hole must be held
    std::optional<Vec2i> bestCell(const Ways& ways) const;
    bool isSearching() const;             // true if the relic has become more important than ore
    double relicIsNear(Vec2i cell) const; // from 0 to 1
    bool hasPulledLevers() const;         // true if all switches of the relic's cables are on
    double hunch(Vec2 place) const;       // factor for the worth of a place near which more may be hidden

    // ---- at home ----
    void rest();
    PrimaryGadget* gadget() const; // the main gadget of the team
    bool wantsGadget() const;
    void useGadget();
    void sit();
    void fight();
    bool isWorthIt(const Monster& monster) const;               // true if the monster is worth a shot
    bool isWithin(double pixels, const Monster& monster) const; // measured from the Kolv
    bool isCovered(const Monster& monster) const; // true if another monster's shell catches the shots
    Monster* diver(const PrimaryWeapon& weapon) const;
    Monster* nextFoe(Vec2 from) const;
    bool isCrowded() const;
    void use(const PrimaryWeapon& weapon);
    void lieInWait(const PrimaryWeapon& weapon);
    void shoot(const PrimaryWeapon& laser);
    void swing(const PrimaryWeapon& sword);
    void callLightning(const PrimaryWeapon& tesla);
    void bombard(const PrimaryWeapon& artillery);
    double passesBy(const Artillery& artillery, double angle) const;
    void shop(TechTreePopup& tree);
    std::string wish() const;        // id of the upgrade to buy next, or ""
    bool isHurt(double share) const; // true if the Kolv has less than `share` of its health left
    bool canMend() const;            // true if the Kolv needs a repair and there is sand for it
    bool isCheapLoad(const Upgrade& upgrade) const;
    static std::string pressToward(const TechPanel* from, const TechPanel* to);

    // The robot looks for ways and a goal only a few times a second, as this takes most of the computing
    // time.
    std::optional<Ways> lastWays;
    std::optional<Vec2i> lastBest;
    Vec2i waysFrom, heading; // the cell from which ways were searched, and the goal
    size_t loadsThen = 0;
    int stepsSinceWays = 0;
    const Plan plan;
    const std::string playerId;
    Hands hands;
    std::optional<size_t> known; // number of upgrades that the run had at the last look
    Weak<Monster> foe;
    Vec2 foeSeenAt, foeSpeed;
    int lastMonster = 0; // `counter` of the newest monster in the diary
    double lastLook = 0, lastAbility = 0, waveBegan = 0;
    double homecoming = 0; // time of the last return to the Kolv
    Vec2i lastGoal;
    // on foot: when each cell was visited, and until when it is avoided
    std::unordered_map<Vec2i, double> beenAt, shunned;
    double lastSent = 0, lastAdvance = 0, cutting = 0, holdsUntil = 0;
    bool goesHome = false, turnsBack = false, jumps = false, wasInMine = false, swingsRight = false;
};

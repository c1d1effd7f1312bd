// A new player, made of code, who knows the four keys that steer and otherwise does what the screen says.
//   ./check evening             three mines for each Tarrow, or 20 if one is lost
//   MINES=20 ./check evening    20 mines for each Tarrow
#include "content/kolv/Kolv.h"
#include "content/monster/Monster.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/VideoTutorial.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "gui/buttons/Action.h"
#include "stages/level/LevelStage.h"
#include "systems/data/Data.h"
#include "tests/play/Run.h"
#include <atomic>
#include <thread>

namespace {
// the keys that the hall shows for moving
constexpr Key UP = Key('w'), LEFT = Key('a'), DOWN = Key('s'), RIGHT = Key('d');

// A hint as a player reads it: its words, and the keys that are pictured between them.
struct Hint {
    std::string words;
    std::vector<Key> keys;
};

Key keyOn(const Action& picture) {
    if (picture.labelText.size() == 1) return Key(lowerCase(picture.labelText)[0]);
    for (auto [name, key] : {std::pair("leer", Key::Space), {"tab", Key::Tab}, {"enter", Key::Enter}})
        if (picture.picture() == Texture::load("gui/icons/key_" + std::string(name))) return key;
    return Key::None; // a mouse button, which the newcomer doesn't use
}

class Newcomer {
public:
    std::string diary; // all hints that were read, in order

    void play() {
        wanted.clear();
        ++steps;
        if (!leafsThroughFilm()) {
            remember();
            live();
        }
        for (Key key : held)
            if (!wanted.contains(key)) send(key, false);
        for (Key key : wanted)
            if (!held.contains(key)) send(key, true);
        held = wanted;
    }

private:
    enum When : uint8_t { ALWAYS, PEACE, DANGER };
    struct Lesson {
        std::string_view sign;
        When when;
        void (Newcomer::*obey)(const Hint&);
    };
    static const std::vector<Lesson> LESSONS; // the most urgent first

    static Tarrow& tarrow() { return *Tarrows->local.first(); }
    static ViewportContainer& view() { return *Level->viewports->getViewportContainer(&tarrow()); }

    // Reads only what can be seen: nothing hidden, faded, or below the lower edge.
    void read(const Node& node, double opacity, std::vector<Hint>& hints) const {
        constexpr double READABLE_OPACITY = 0.5;
        Hint hint;
        for (auto& child : node.children()) {
            auto control = as<Control>(child.get());
            if (!control || !control->isVisible() || opacity * control->opacity() < READABLE_OPACITY)
                continue;
            auto label = as<Label>(control);
            auto key = as<Action>(control);
            bool isOnScreen = control->shownArea().end().y <= View::of(control).logicalSize().y + 1;
            if (label && isOnScreen) hint.words += label->shownText() + " ";
            if (key && isOnScreen && keyOn(*key) != Key::None) hint.keys.push_back(keyOn(*key));
            if (!label && !key) read(*control, opacity * control->opacity(), hints);
        }
        if (!hint.words.empty()) hints.push_back(hint);
    }
    void note(const Hint& hint) {
        if (diary.find(hint.words) == std::string::npos) diary += hint.words + "\n";
        if (hint.keys.empty()) return;
        if (hint.words.find("to jump") != std::string::npos) keyToJump = hint.keys[0];
        if (hint.words.find("blades that dig") != std::string::npos) keyToDig = hint.keys[0];
    }

    // Turns the pages of a Tarrow's introduction. "Next" has the focus, so any key that confirms will do.
    bool leafsThroughFilm() {
        constexpr int STEPS_PER_PAGE = 60;
        VideoTutorial* film = nullptr;
        tree().each<VideoTutorial>("pauseL", [&](auto& each) { film = &each; });
        if (!film || !film->isIn || film->isOut) return false;
        std::vector<Hint> hints;
        read(*film, 1, hints);
        for (auto& hint : hints) note(hint);
        if (steps % STEPS_PER_PAGE < 5) wanted.insert(Key::Space);
        return true;
    }

    void live() {
        std::vector<Hint> hints;
        read(*view().getPlayerUICanvas(), 1, hints);
        bool isAttacked = !tree().group("team1-monster").empty();
        for (auto& lesson : LESSONS)
            for (auto& hint : hints)
                if (hint.words.find(lesson.sign) != std::string::npos &&
                    lesson.when != (isAttacked ? PEACE : DANGER)) {
                    note(hint);
                    return (this->*lesson.obey)(hint);
                }
        goOn();
    }

    // ---- doing what the hints say ----
    void obeyAsHeld(const Hint& hint) {
        if (!hint.keys.empty()) wanted.insert(lastHeld = hint.keys[0]);
    }
    void obeyAsPressed(const Hint& hint) {
        if (!hint.keys.empty() && steps % 20 < 5) wanted.insert(hint.keys[0]);
    }
    void obeyInBattle(const Hint& hint) { keyToFire = hint.keys[0], fight(); }
    void seekHatch(const Hint&) {
        constexpr double ABOVE_HATCH_PIXELS = 4;
        double aside = Level->getKolv("team1")->globalPosition().x - tarrow().globalPosition().x;
        lastHeld = DOWN;
        if (std::abs(aside) > ABOVE_HATCH_PIXELS) wanted.insert(aside < 0 ? LEFT : RIGHT);
    }
    void goHome(const Hint&) {
        constexpr double ARRIVED_PIXELS = 8, AIMED_PIXELS = 3, LOWER_PIXELS = 24;
        isGoingHome = true;
        // If the newcomer knows this place from the way down, it takes the shortest way home from there.
        Vec2 here = tarrow().globalPosition();
        way.erase(
            std::ranges::find_if(way, [=](Vec2 place) { return place.distanceTo(here) < ARRIVED_PIXELS; }),
            way.end());
        bool walks = keyToJump != Key::None;
        // places that the newcomer has climbed past
        while (walks && !way.empty() && way.back().y > here.y + LOWER_PIXELS) way.pop_back();
        Vec2 left = way.empty() ? Vec2(0, -100) : way.back() - here;
        if (walks) return hop(left);
        if (std::abs(left.x) > AIMED_PIXELS) wanted.insert(left.x < 0 ? LEFT : RIGHT);
        if (std::abs(left.y) > AIMED_PIXELS) wanted.insert(left.y < 0 ? UP : DOWN);
    }
    // A Tarrow on foot climbs along a wall, and jumps whenever it falls or gets no farther. If neither wall
    // helps, it digs.
    void hop(Vec2 left) {
        constexpr double HIGH_PIXELS = 5;
        constexpr int STEPS_PER_TRY = 90;
        Vec2 here = tarrow().globalPosition(), moved = here - std::exchange(lastPlace, here);
        stuck = std::exchange(waypoints, way.size()) == way.size() ? stuck + 1 : 0;
        bool climbs = left.y < -HIGH_PIXELS, rises = moved.y < -0.1, rests = moved.length() < 0.05,
             fallsShort = moved.y > 0.1 && left.y < HIGH_PIXELS;
        if (!climbs)
            side = left.x < 0 ? LEFT : RIGHT;
        else if (stuck % STEPS_PER_TRY == STEPS_PER_TRY - 1)
            side = side == LEFT ? RIGHT : LEFT;
        if (stuck / STEPS_PER_TRY % 4 == 3) {
            wanted = {climbs ? UP : side, keyToDig};
            return;
        }
        wanted.insert(side);
        bool isNewPress = !held.contains(keyToJump);
        if (rises ? !isNewPress : isNewPress && (rests || fallsShort)) wanted.insert(keyToJump);
    }

    // ---- what players do without a hint ----
    void remember() { // the way home
        constexpr double STEP_LENGTH = 12;
        Vec2 here = tarrow().globalPosition();
        if (tarrow().getIsInsideKolv()) way.clear();
        bool isNew = way.empty() || way.back().distanceTo(here) > STEP_LENGTH;
        if (isNew && !isGoingHome) way.push_back(here);
        isGoingHome = false;
    }
    void goOn() { // if the rock doesn't give way, digs to one side for a while
        constexpr int MOST_STUCK_STEPS = 240, STEPS_ASIDE = 120;
        if (lastHeld == Key::None || tarrow().isInsideStation) return;
        Vec2 here = tarrow().globalPosition();
        stuck = here.distanceTo(lastPlace) < 0.05 ? stuck + 1 : std::max(0, stuck - 1);
        lastPlace = here;
        if (stuck > MOST_STUCK_STEPS) stuck = 0, aside = STEPS_ASIDE, side = side == LEFT ? RIGHT : LEFT;
        wanted.insert(--aside > 0 ? side : lastHeld);
        if (keyToDig != Key::None) wanted.insert(keyToDig);
    }
    // The newcomer sees where the monster stands and where the laser points, but needs a moment for each
    // look.
    void fight() {
        constexpr int STEPS_PER_LOOK = 20;
        constexpr double NEAR_BEAM_PIXELS = 12;
        auto weapon = tree().first<PrimaryWeapon>("team1-primaryweapon");
        if (!weapon) return;
        if (steps % STEPS_PER_LOOK == 0) {
            foe = nullptr;
            auto distance = [&](Monster& each) {
                return each.getCenter().distanceTo(weapon->globalPosition());
            };
            tree().each<Monster>("team1-monster", [&](Monster& each) {
                if (each.alive() && (!foe || distance(each) < distance(*foe))) foe = &each;
            });
            if (foe) foeSeenAt = foe->getCenter();
        }
        if (!foe) return;
        Vec2 beam = Vec2::fromAngle(weapon->globalRotation() - PI / 2),
             toFoe = foeSeenAt - weapon->globalPosition();
        double beside = beam.cross(toFoe);
        bool isBehind = beam.dot(toFoe) < 0;
        if (isBehind || std::abs(beside) > NEAR_BEAM_PIXELS)
            wanted.insert((isBehind ? toFoe.x : beside) < 0 ? LEFT : RIGHT);
        if (!isBehind && std::abs(beside) < 2 * NEAR_BEAM_PIXELS) wanted.insert(keyToFire);
    }

    static void send(Key key, bool pressed) {
        input().push({.pressed = pressed, .key = key, .physical = key});
    }

    std::set<Key> wanted, held;
    Key lastHeld = Key::None, keyToFire = Key::None, keyToJump = Key::None, keyToDig = Key::None, side = LEFT;
    std::vector<Vec2> way;
    Vec2 lastPlace, foeSeenAt;
    Weak<Monster> foe;
    int steps = 0, stuck = 0, aside = 0;
    size_t waypoints = 0;
    bool isGoingHome = false;
};
const std::vector<Newcomer::Lesson> Newcomer::LESSONS{{"Monsters are coming", ALWAYS, &Newcomer::goHome},
                                                      {"Fire", DANGER, &Newcomer::obeyInBattle},
                                                      {"Fight ", DANGER, &Newcomer::obeyAsPressed},
                                                      {"Sit down", DANGER, &Newcomer::obeyAsPressed},
                                                      {"Back", PEACE, &Newcomer::obeyAsPressed},
                                                      {"Get up", PEACE, &Newcomer::obeyAsPressed},
                                                      {"to tow loose ore", ALWAYS, &Newcomer::obeyAsHeld},
                                                      {"Dig down", ALWAYS, &Newcomer::obeyAsHeld},
                                                      {"The hatch leads down", ALWAYS, &Newcomer::seekHatch}};

// Plays from the landing until the monsters of the first night have gone.
bool survives(const std::string& tarrowId, uint64_t seed, std::string& diary) {
    constexpr int MOST_STEPS = 12 * 60 * 60;
    Run run(seed);
    run.startRun("regular-small", 1, tarrowId);
    auto isPlaying = [] {
        auto stage = as<LevelStage>(StageManager->currentStage);
        return stage && stage->tarrowInputStarted;
    };
    for (int step = 0; step < MOST_STEPS && !isPlaying(); ++step) run.Playing::step();
    Newcomer player;
    for (int step = 0; step < MOST_STEPS && !GameWorld->lost; ++step) {
        if (Data->whole("team1.monsters.cycle") > 0 && !Data->flag("team1.monsters.wavepresent")) return true;
        player.play();
        run.Playing::step();
    }
    diary = player.diary;
    return false;
}
} // namespace

TEST_CASE("a new player who follows the screen survives the first night in 19 of 20 mines") {
    const char* wanted = std::getenv("MINES");
    for (std::string tarrowId : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}) {
        CAPTURE(tarrowId);
        std::atomic<int> survived = 0;
        int played = 0;
        auto playTo = [&](int mines) {
            std::atomic<int> next = played;
            std::vector<std::thread> threads;
            for (int thread = 0; thread < 3; ++thread)
                threads.emplace_back([&] {
                    for (int mine = ++next; mine <= mines; mine = ++next) {
                        std::string diary;
                        if (survives(tarrowId, uint64_t(mine), diary))
                            ++survived;
                        else
                            MESSAGE(tarrowId, " lost in mine ", mine, " after reading\n", diary);
                    }
                });
            for (auto& thread : threads) thread.join();
            played = mines;
        };
        playTo(wanted ? std::atoi(wanted) : 3);
        if (survived < played) playTo(20); // one loss in three mines says little, so more are played
        CHECK(survived * 20 >= played * 19);
    }
}

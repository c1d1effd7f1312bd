// The cost of the node tree, tweens and signals.
#include "benches/Bench.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Program.h"
#include "engine/scene/Tween.h"

namespace {
// Counts steps and signals alike, so that its callbacks do hardly any work themselves.
struct Stepper : Node2D {
    NODE(Stepper, Node2D)
public:
    int count = 0;
    void physicsStep(double) override { ++count; }
    void hear(int amount) { count += amount; }
};
REGISTER(Stepper, c) {}

double stepOf(Program& program) {
    return milliseconds([&] { program.frame(STEP); });
}
} // namespace

BENCH(scene) {
    {
        Program program;
        for (int i = 0; i < 1000; ++i) {
            // One Stepper and nine plain nodes in each of 1,000 groups: 10,000 nodes, of which
            // only the Steppers override physicsStep.
            Node* parent = program.root()->add(make<Stepper>());
            for (int k = 0; k < 9; ++k) parent->add(make<Node2D>());
        }
        // The first frame after the nodes are added goes unmeasured, so that its one-time work
        // stays out of the figure.
        program.frame(STEP);
        atMost("a step of 10,000 nodes, 1,000 with callbacks", stepOf(program), "ms", 0.1);
    }
    {
        Program program;
        for (int i = 0; i < 1000; ++i) {
            auto node = program.root()->add(make<Node2D>());
            // Lasts 1,000 seconds, so that no tween ends while frames are measured.
            node->tween().to(node, "position", Vec2(100, 50), 1000);
        }
        program.frame(STEP);
        atMost("a frame of 1,000 running tweens", stepOf(program), "ms", 0.5);
    }
    {
        Program program;
        auto listener = program.root()->add(make<Stepper>());
        Signal<int> news;
        news.connect(listener, &Stepper::hear);
        atMost("100,000 signals to one listener", milliseconds([&] {
                   for (int i = 0; i < 100000; ++i) news(1);
               }),
               "ms", 5);
    }
}

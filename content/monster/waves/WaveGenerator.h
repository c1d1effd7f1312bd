// Puts waves together from the hand-made lines of "wavepart.txt", until they have the wanted weight. A
// monster's weight says how dangerous its kind is; a wave weighs as much as all its monsters together.
#pragma once
#include "content/monster/waves/Wave.h"
#include "engine/scene/Node.h"

class WaveGenerator : public Node {
    NODE(WaveGenerator, Node)
public:
    std::string teamId;
    Wave generateWave(double baseWeight, double weightModifier);
    int headLimit(double goal) const; // how many monsters may live at once in a wave of this weight
    void waveFinished(const Wave& wave);
    static int weightOf(std::string_view breed); // 0: never comes by itself, only out of other monsters

    std::vector<WaveSnippet> allSnippets;
    std::vector<std::vector<std::string>> lastMonsters; // kinds in the last two waves, the newest first

    void onReady() override;

private:
    std::vector<WaveSnippet*> eligibleSnippets(double baseWeight, double goal,
                                               const std::vector<std::string>& allowed);
    bool mayCome(const std::string& breed, double baseWeight, const std::vector<std::string>& allowed) const;
    void place(Wave& wave, std::vector<WaveSnippet*>& eligible, double most);
    Wave defaultWave;
};

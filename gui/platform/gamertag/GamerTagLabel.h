// Shows a player's name, never translated. Some builds show the icon of the player's system before it.
#pragma once
#include "engine/ui/Label.h"

class GamerTagLabel : public Label {
    NODE(GamerTagLabel, Label)
public:
    double iconSize = 0; // height in pixels; 0: as high as a letter
    void setGamerTag(const std::string& gamerTag, const std::string& platformId = "");
    // The name to show. Players without an account are called "Player 2", in the language of this machine.
    static std::string shown(const std::string& name);
    // A shortened name for a leaderboard. Without a store players have no names: the own row shows "You".
    static std::string onBoard(const std::string& name, bool isOwn);
    static std::string getIcon(std::string_view platformId); // "" in builds that show no icons

    void onBuilt() override { setTranslates(false); }
    void onReady() override;
    void draw(Canvas& canvas) const override;

protected:
    std::vector<TextSpan> spans() const override;

private:
    std::string icon;
    bool isOverTarrow = false;
};

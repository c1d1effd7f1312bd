// Shows a player's name, never translated. Some builds show the icon of the player's system before it.
#pragma once
#include "engine/ui/Label.h"

class GamerTagLabel : public Label {
    NODE(GamerTagLabel, Label)
public:
    double icon_size = 0; // height in pixels; 0: as high as a letter
    void set_gamer_tag(const std::string& gamer_tag, const std::string& platform_id = "");
    // The name to show. Players without an account are called "Player 2", in the language of this machine.
    static std::string shown(const std::string& name);
    // A shortened name for a leaderboard. Without a store players have no names: the own row shows "You".
    static std::string onBoard(const std::string& name, bool isOwn);
    static std::string get_icon(std::string_view platform_id); // "" without icon

    void onBuilt() override { setTranslates(false); }
    void onReady() override;
    void draw(Canvas& canvas) const override;

protected:
    std::vector<TextSpan> spans() const override;

private:
    std::string icon;
    bool isOverTarrow = false;
};

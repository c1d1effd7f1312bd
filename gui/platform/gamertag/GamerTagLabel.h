// A player's name as that player wrote it, behind the sign of the system they play on, where the build shows
// it.
#pragma once
#include "engine/ui/Label.h"

class GamerTagLabel : public Label {
    NODE(GamerTagLabel, Label)
public:
    double icon_size = 0; // pixels high; 0: as a letter
    void set_gamer_tag(const std::string& gamer_tag, const std::string& platform_id = "");
    // The name for a row of a board, cut short. Without a store nobody has one: the own row says "You".
    static std::string onBoard(const std::string& name, bool isOwn);
    static std::string get_icon(std::string_view platform_id); // "" for none

    void onBuilt() override { setTranslates(false); }
    void onReady() override;
    void draw(Canvas& canvas) const override;

protected:
    std::vector<TextSpan> spans() const override;

private:
    std::string icon;
    bool isOverTarrow = false;
};

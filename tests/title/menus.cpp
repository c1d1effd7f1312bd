// Every menu can be used by keys alone, by pad alone and by mouse alone.
#include "tests/title/Menus.h"
#include "tests/title/Player.h"

TEST_CASE("in all menus of the title each control can be reached, and a click does what its key does") {
    for (bool isOnline : {false, true}) {
        CAPTURE(isOnline);
        TemporaryFolder folder;
        Player player(folder);
        input().connectPad(0, "");
        Menus menus(player, [&] {
            GameWorld->lastViewedOptionsCategory = "";
            Options->allowOnlineMultiplayer = isOnline;
            for (int i = 0; i < 4 && StageManager->isInTitle(); ++i)
                player.tap("ui_cancel"), player.seconds(0.4);
            if (!StageManager->isInTitle() || tree().first<PopupInput>("popupInputs")) player.toTitle();
        });
        menus.leaveOut = {"WorkshopButton"};
        menus.walk();
        CHECK(menus.count > 10);
    }
}

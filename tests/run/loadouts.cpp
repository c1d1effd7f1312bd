// Loadouts in files and packets, their copies, and the parts that are kept between runs.
#include "engine/core/ByteForm.h"
#include "systems/platform/Platform.h"
#include "tests/run/Run.h"

namespace {
using Names = std::vector<std::string>;
// Keeps the order, so the tests can compare both who is in a list and where.
Names players(const std::vector<std::shared_ptr<LoadoutTarrow>>& tarrows) {
    Names ids;
    for (auto& tarrow : tarrows) ids.push_back(tarrow->playerId);
    return ids;
}
std::shared_ptr<LoadoutTarrow> player(std::string id) {
    auto tarrow = Loadout::createDefaultTarrow();
    tarrow->playerId = std::move(id);
    return tarrow;
}

// Sets values that differ from the defaults, since a field that gets lost on the way would
// otherwise come back with its default and go unnoticed. Among them are negative numbers, a large
// peer id and a name with a letter outside ASCII.
std::shared_ptr<Loadout> fullLoadout() {
    auto loadout = loadoutFor(3, 2);
    auto& tarrow = *loadout->tarrows[1];
    tarrow.deviceId = -1;
    tarrow.peerId = 2000000011;
    tarrow.position = {12.5, -3};
    tarrow.playerName = "Zoë";
    tarrow.platformId = "76561";
    tarrow.cloudId = "AB12";
    tarrow.temporaryBuffs = {{"tarrow.speedbuff", 20, 7.5, "mushroom"}};
    loadout->kolvs[1]->additionalGadgets = {"sundial", "weathercock"};
    loadout->kolvs[1]->petId = "pet7";
    loadout->modeConfig = {{"mapsize", "regular-large"}, {"world-modifiers", List{"maze"}}};
    loadout->worldId = "world3";
    loadout->palette = "palette_3_1";
    loadout->difficultyByTeamId = {{"map", -2}, {"team1", 2}};
    return loadout;
}
} // namespace

TEST_CASE("a loadout comes back equal from its dictionary and from its bytes") {
    Run run;
    auto loadout = fullLoadout();
    Loadout read;
    read.deserialize(loadout->serialize());
    CHECK(read.serialize() == loadout->serialize());
    // A dictionary brings back its players only as templates. The Tarrows of a run have to be made
    // from them with loadTarrows().
    CHECK(read.tarrows.empty());
    CHECK(read.tarrowTemplates[1]->peerId == 0); // files don't store peers
    CHECK(read.tarrowTemplates[1]->position == Vec2(12.5, -3));

    auto sent = Loadout::fromBytes(loadout->toBytes());
    REQUIRE(sent);
    // Compares bytes rather than dictionaries, as the bytes also hold what files leave out, such
    // as the peer ids.
    CHECK(sent->toBytes() == loadout->toBytes());
    auto& tarrow = *sent->tarrows[1];
    CHECK(tarrow.peerId == 2000000011);
    CHECK(tarrow.cloudId == "AB12");
    CHECK(tarrow.deviceId == -1);
    CHECK(tarrow.temporaryBuffs[0].remainingDuration == 7.5);
    CHECK(sent->kolvs[0]->petId == "pet0"); // the loadout has "" for no pet
    // The opposite of the dictionary: bytes carry the Tarrows of the run, but no templates.
    CHECK(sent->tarrowTemplates.empty());
    // With false as the second argument the Tarrows are left out as well.
    CHECK(Loadout::fromBytes(loadout->toBytes(), false)->tarrows.empty());
    // The separate packet of Tarrows ends up in the templates, in the same order.
    sent->loadoutTarrowsFromBytes(loadout->loadoutTarrowsToBytes());
    CHECK(players(sent->tarrowTemplates) == Names{"player1", "player2", "player3"});
}

TEST_CASE("a loadout from an older or faulty dictionary gets valid values") {
    Run run;
    Loadout old;
    // The older form has one Kolv and one Tarrow at the top level. They become the first entries
    // of the lists.
    old.deserialize({{"kolvId", "kolv3"}, {"tarrowId", "tarrow2"}, {"worldId", "../../secret"}});
    CHECK(old.kolvs[0]->kolvId == "kolv3");
    CHECK(old.tarrowTemplates[0]->tarrowId == "tarrow2");
    CHECK(old.tarrowTemplates[0]->playerId == "");
    CHECK(old.worldId == "world1"); // the saved name is a path, which isn't accepted
    CHECK(old.modeId == "relichunt");

    // Gadgets that are stored in the mode's settings go to the first Kolv only, even if there are
    // two.
    Dict two{{"kolvs", List{Dict(), Dict()}}, {"modeConfig", Dict{{"additional-gadgets", List{"probe"}}}}};
    Loadout gadgets;
    gadgets.deserialize(two);
    CHECK(gadgets.kolvs[0]->additionalGadgets == Names{"probe"});
    CHECK(gadgets.kolvs[1]->additionalGadgets.empty());

    LoadoutTarrow named;
    // Without a name of its own, a player is called by the player id.
    named.deserialize({{"playerId", "player4"}});
    CHECK(named.playerName == "player4");
}

TEST_CASE("damaged bytes give a usable loadout or none") {
    Run run;
    Bytes sound = fullLoadout()->toBytes();
    for (int i = 0; i < 10'000; ++i) {
        Bytes bytes = sound;
        // Every third round cuts the bytes to a random length, which may be 0. The others keep the
        // length and overwrite one or two bytes, so i = 4 changes one and i = 5 two.
        if (i % 3 == 0) bytes.resize(run.random.whole() % bytes.size());
        for (int flips = i % 3; flips > 0 && !bytes.empty(); --flips)
            bytes[run.random.whole() % bytes.size()] = uint8_t(run.random.whole());
        auto loadout = Loadout::fromBytes(bytes);
        if (!loadout) continue;
        // Random bytes can form an infinite number or one that is not a number, and such a
        // position must not get through.
        for (auto& tarrow : loadout->tarrows) REQUIRE(tarrow->position.isFinite());
        // Whatever was accepted must also survive being written and read once more.
        REQUIRE(Loadout::fromBytes(loadout->toBytes()));
    }
    // Damaged bytes may log errors. They are expected here, so they are taken out before the run
    // ends.
    run.takeErrors();
}

TEST_CASE("a loadout keeps a template of what each known player chose last") {
    Run run;
    Loadout loadout;
    // player1 is in both lists, player2 only plays and player3 only has a template, so each way of
    // merging them is covered.
    loadout.tarrowTemplates = {player("player1"), player("player3")};
    loadout.tarrows = {player("player1"), player("player2")};
    Loadout read;
    read.deserialize(loadout.serialize());
    // Those who play come first, then the templates of the others. player1 appears only once.
    CHECK(players(read.tarrowTemplates) == Names{"player1", "player2", "player3"});
    loadout.tarrows[0]->skinId = "skin4";
    loadout.updateTemplates();
    // The template of player1 is replaced and moves to the end. player2 had none, and
    // updateTemplates() doesn't add one.
    CHECK(players(loadout.tarrowTemplates) == Names{"player3", "player1"});
    CHECK(loadout.tarrowTemplates[1]->skinId == "skin4");

    loadout.tarrowTemplates[0]->deviceId = 2;
    CHECK(loadout.getLoadoutTarrowByDeviceId(0)->playerId == "player1"); // this player may use every device
    CHECK(loadout.getLoadoutTarrowByDeviceId(3)->skinId == "skin0");
    loadout.tarrows.clear();
    // The template with this machine's own user id gets peer 1 when the Tarrows are made, and the
    // other one stays at 0.
    loadout.tarrowTemplates[0]->platformId = Platform->getUserId();
    loadout.loadTarrows();
    CHECK(loadout.tarrows[0]->peerId == 1);
    CHECK(loadout.tarrows[1]->peerId == 0);
}

TEST_CASE("a copy for the next run also resets the Tarrows of this one") {
    Run run;
    auto loadout = fullLoadout();
    auto templates = loadout->tarrowTemplates;
    loadout->tarrowTemplates = {player("player9")};
    loadout->tarrowTemplates[0]->position = {5, 5};
    auto next = loadout->asLoadoutWithTemplates();
    CHECK(next->worldId == "");
    // Both loadouts point to the same Tarrow objects, which is why the reset shows in the old
    // loadout too. Its world, however, stays as it was.
    CHECK(next->tarrows[1] == loadout->tarrows[1]);
    CHECK(loadout->tarrows[1]->position == Vec2());
    CHECK(loadout->tarrows[1]->temporaryBuffs.empty());
    // Templates are not reset: they keep the position for a later run.
    CHECK(next->tarrowTemplates[0]->position == Vec2(5, 5));
    CHECK(loadout->worldId == "world3");
    CHECK(loadout->asLoadout()->tarrowTemplates.empty());
}

TEST_CASE("unknown or locked choices in a loadout are replaced by the defaults") {
    Run run;
    auto loadout = fullLoadout();
    loadout->modeId = "battle";
    loadout->kolvs[0]->kolvId = "kolv9";
    loadout->kolvs[0]->primaryGadgetId = "mirror";
    loadout->tarrowTemplates = {player("player1"), player("player2")};
    loadout->tarrowTemplates[0]->tarrowId = "tarrow2";
    loadout->tarrowTemplates[1]->skinId = "skin9";
    // skin9 is not among these, so it gives way to the first, skin1.
    GameWorld->unlockedSkins["tarrow1"] = {"skin1", "skin4"};
    Data->sanitizeLoadout(*loadout);
    CHECK(loadout->modeId == "relichunt");
    CHECK(loadout->kolvs[0]->kolvId == "kolv1");
    CHECK(loadout->kolvs[0]->primaryGadgetId == "shield");
    CHECK(loadout->kolvs[1]->additionalGadgets.empty());
    // A template with a Tarrow that can't be used is dropped as a whole, while a wrong skin is
    // only replaced.
    CHECK(players(loadout->tarrowTemplates) == Names{"player2"});
    CHECK(loadout->tarrowTemplates[0]->skinId == "skin1");
    CHECK(loadout->tarrows[0]->skinId == "skin0"); // every player has the normal skin
}

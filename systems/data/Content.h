// Lists of the game's content, mostly paths of scenes by name.
#pragma once
#include <array>
#include <string_view>
#include <utility>
#include <vector>

namespace content {
using Text = std::string_view;
using Named = std::pair<Text, Text>;

// Goes through the table from the front and returns the value of the first entry with this key, so
// of two equal keys the later one would never be found. N is deduced, which lets one function
// serve tables of different lengths. The comparison is exact, including upper and lower case.
// Example: "water" in DROP_ICONS gives "content/icons/icon_water". The result is a view of the
// table's own text and needs no copy to stay valid.
template <size_t N> constexpr Text find(const std::array<Named, N>& table, Text key) {
    for (auto& [known, value] : table)
        if (known == key) return value;
    // An unknown key gives an empty view, whose data() is null. None of the tables in this header
    // has an empty value, so callers can test empty() to tell that the key wasn't found.
    return {};
}

// The scenes of all kinds of drops. Packets contain the index in this list, so add new drops at the end.
inline constexpr std::array<Named, 17> DROP_SCENES{{
    {"iron", "content/drop/iron/IronDrop"},
    {"water", "content/drop/water/WaterDrop"},
    {"sand", "content/drop/sand/SandDrop"},
    {"gadget", "content/drop/gadget/GadgetDrop"},
    {"relic", "content/drop/relic/RelicDrop"},
    {"powercore", "content/drop/powercore/PowerCoreDrop"},
    {"seed", "content/drop/seed/Seed"},
    {"egg", "content/drop/egg/Egg"},
    {"treat", "content/drop/treat/Treat"},
    {"cavebomb", "content/caves/bombcave/CaveBomb"},
    {"spore", "content/drop/mushroomfarm/Spore"},
    {"mine", "content/gadgets/blastMining/Mine"},
    {"drillbot", "content/gadgets/drillbot/Drillbot"},
    {"extractor", "content/gadgets/extractor/Extractor"},
    {"teleporter", "content/gadgets/teleporter/Teleporter"},
    {"pack", "content/drop/packeddrop/PackedDrop"},
    {"kunaicarrier", "content/tarrow/tarrow3/KunaiCarrier"},
}};
// The reverse of DROP_SCENES[code].first: "iron" gives 0, "sand" gives 2 and "kunaicarrier", the
// last, gives 16. A new entry in the middle would shift all codes behind it. If it stood before
// "sand", code 2 would mean the new drop to one program and sand to another that still has the old
// list.
constexpr int dropCode(Text type) {
    for (size_t i = 0; i < DROP_SCENES.size(); ++i)
        if (DROP_SCENES[i].first == type) return int(i);
    // No entry can have this code, so it marks an unknown type. Check for it before using the
    // result as an index or storing it in an unsigned field: in 8 bits without a sign, -1 would
    // turn into 255.
    return -1;
}

// Covers just the first three kinds in DROP_SCENES, under the same keys. For another kind, such as
// "relic", `find` returns an empty view, so code that shows an icon has to be ready for that.
inline constexpr std::array<Named, 3> DROP_ICONS{{
    {"iron", "content/icons/icon_iron"},
    {"water", "content/icons/icon_water"},
    {"sand", "content/icons/icon_sand"},
}};

// Caves that players can choose, in the order in which the hall shows them.
inline constexpr std::array<Named, 10> CAVE_SCENES{{
    {"mushroom", "content/caves/mushroomcave/MushroomCave"},
    {"bomb", "content/caves/bombcave/BombCave"},
    {"helmet", "content/caves/helmetextensioncave/HelmetCave"},
    {"seed", "content/caves/seedcave/SeedCave"},
    {"drone", "content/caves/dronecave/DroneCave"},
    {"scanner", "content/caves/scannercave/ScannerCave"},
    {"cobalt", "content/caves/cobaltcave/CobaltCave"},
    {"water", "content/caves/watercave/WaterCave"},
    {"iron", "content/caves/treecave/IronTreeCave"},
    {"portal", "content/caves/portalcave/PortalCave"},
}};
// Caves that need an occasion, such as a special day of the year or an assignment.
inline constexpr std::array<Named, 5> SPECIAL_CAVE_SCENES{{
    {"vovideded", "content/caves/drillicave/VovidededCave"},
    {"lunar", "content/caves/dragoncave/LunarNewYearDragonCave"},
    {"halloween", "content/caves/halloweencave/HalloweenSkeletonCave"},
    {"seed_assignment", "content/caves/seedcave/SeedCaveAssignment"},
    {"nest", "content/map/chamber/nest/NestCave"},
}};

// The key can't be worked out from the path: "drillingrigsidedriller" leads to
// MineDrillerTutorial, and "mineraltree" lies in the folder of the seed cave. Some keys also occur
// in other tables with another meaning; "extractor" is a drop in DROP_SCENES and a tutorial here.
// Raise the 43 with each new line. With too small a number the code doesn't compile, but with too
// large a number the rest is filled silently with pairs of empty texts, and `find` would match
// those for an empty key.
inline constexpr std::array<Named, 43> TUTORIAL_SCENES{{
    {"sword_intro", "content/weapons/sword/tutorial/SwordTutorial"},
    {"artillery_intro", "content/weapons/artillery/tutorial/ArtilleryTutorial"},
    {"tesla_intro", "content/weapons/tesla/tutorial/TeslaTutorial"},
    {"repair1", "content/kolv/tutorials/RepairTutorial1"},
    {"repair2", "content/kolv/tutorials/RepairTutorial2"},
    {"stationdefend", "content/kolv/tutorials/StationTutorial"},
    {"tarrow1_pickup", "content/tarrow/tarrow1/Tarrow1PickupTutorial"},
    {"tarrow1_drop", "content/tarrow/tarrow1/Tarrow1DropTutorial"},
    {"orchard", "content/gadgets/orchard/FruitTutorial"},
    {"repellent", "content/gadgets/repellent/RepellentTutorial"},
    {"probe", "content/gadgets/probe/ProbeTutorial"},
    {"teleporter_take", "content/gadgets/teleporter/TeleporterTakeTutorial"},
    {"teleporter_teleport", "content/gadgets/teleporter/TeleporterTeleportTutorial"},
    {"teleporter_carry", "content/gadgets/teleporter/TeleporterCarryTutorial"},
    {"blastmining", "content/gadgets/blastMining/BlastMiningTutorial"},
    {"onewayteleporter", "content/caves/teleportcave/OneWayTeleporterTutorial"},
    {"drillbotcarry", "content/gadgets/drillbot/DrillbotCarryTutorial"},
    {"drillbothandling", "content/gadgets/drillbot/DrillbotHandlingTutorial"},
    {"drillbotsleeping", "content/gadgets/drillbot/DrillbotSleepingTutorial"},
    {"mineraltree", "content/caves/seedcave/MineralTreeTutorial"},
    {"tarrow2_intro", "content/tarrow/tarrow2/tutorial/Tarrow2Tutorial"},
    {"tarrow2_reflect", "content/tarrow/tarrow2/tutorial/Tarrow2ReflectTutorial"},
    {"tarrow2_split", "content/tarrow/tarrow2/tutorial/Tarrow2SplitTutorial"},
    {"tarrow2_explode", "content/tarrow/tarrow2/tutorial/Tarrow2ExplodeTutorial"},
    {"tarrow2_bundle", "content/tarrow/tarrow2/tutorial/Tarrow2BundleTutorial"},
    {"tarrow2_guidance", "content/tarrow/tarrow2/tutorial/Tarrow2GuidanceTutorial"},
    {"tarrow3_intro", "content/tarrow/tarrow3/tutorial/Tarrow3Tutorial"},
    {"tarrow3_carry", "content/tarrow/tarrow3/tutorial/Tarrow3CarryTutorial"},
    {"tarrow3_mining", "content/tarrow/tarrow3/tutorial/Tarrow3MiningTutorial"},
    {"tarrow3_jumping", "content/tarrow/tarrow3/tutorial/Tarrow3JumpTutorial"},
    {"tarrow3_pickup", "content/tarrow/tarrow3/tutorial/Tarrow3GadgetPickupTutorial"},
    {"tarrow3_rope", "content/tarrow/tarrow3/tutorial/Tarrow3RopeTutorial"},
    {"tarrow3_shuriken", "content/tarrow/tarrow3/tutorial/Tarrow3ShurikenTutorial"},
    {"tarrow4_intro", "content/tarrow/tarrow4/tutorial/Tarrow4Tutorial"},
    {"tarrow4_move", "content/tarrow/tarrow4/tutorial/Tarrow4MoveTutorial"},
    {"tarrow4_hole", "content/tarrow/tarrow4/tutorial/Tarrow4HoleTutorial"},
    {"tarrow4_squad", "content/tarrow/tarrow4/tutorial/Tarrow4SquadTutorial"},
    {"extractor", "content/gadgets/extractor/ExtractorTutorial"},
    {"suitblaster", "content/gadgets/suitblaster/SuitBlasterTutorial"},
    {"resourcepacker", "content/gadgets/ressourcepacker/ResourcePackerTutorial"},
    {"mushroomfarm", "content/gadgets/mushroomfarm/MushroomTutorial"},
    {"drillingrigsidedriller", "content/gadgets/minedriller/MineDrillerTutorial"},
    {"overcharge", "content/gadgets/orchard/OverchargeTutorial"},
}};

// These are bare ids; what an assignment contains isn't told here. An id is unique only within its
// kind: "maze" is also one of the RUN_MODIFIERS. Keep the commas, as two neighbouring texts
// without one are joined. That would leave 24 texts for 25 places, and the last place would
// silently hold an empty id.
inline constexpr std::array<Text, 25> baseAssignments{"showdown",
                                                      "ironcontribution",
                                                      "inversegravity",
                                                      "maze",
                                                      "projectilehell",
                                                      "denseiron",
                                                      "bigmapsparseresources",
                                                      "weapondefect",
                                                      "heavyhitters",
                                                      "superhardrockwithholes",
                                                      "weakcarry",
                                                      "weakwalls",
                                                      "monstermasses",
                                                      "rareiron",
                                                      "weakmining",
                                                      "cobaltcontribution",
                                                      "minorvision",
                                                      "acidrain",
                                                      "treefarm",
                                                      "megacreeps",
                                                      "instagip",
                                                      "harmfuliron",
                                                      "unpredictable",
                                                      "emergency",
                                                      "logistics"};
// The number at the end belongs to the id and isn't a count that code could raise:
// "rewardfreerolls1" and "rewardfreerolls2" are separate entries and don't even stand side by
// side. The list isn't sorted, so a binary search wouldn't work on it.
inline constexpr std::array<Text, 20> baseGuildRewards{"rewardweaponsupplements",
                                                       "rewardtarrowsupplements",
                                                       "rewardgadgetsupplements",
                                                       "rewardpermanenthealthmeter",
                                                       "rewardpermanentinventory",
                                                       "rewardpermanentwavemeter",
                                                       "rewardpermanentwavecount",
                                                       "rewardfreerolls1",
                                                       "rewardrerolloffers2",
                                                       "rewardthreechoicesgadget",
                                                       "rewardthreechoicessupplement",
                                                       "rewardpostrunshowmonstercount",
                                                       "rewardcentralmarker",
                                                       "rewardautomatedweapons",
                                                       "rewardfreerolls2",
                                                       "rewardtarrow1skin5",
                                                       "rewardtarrow2skin5",
                                                       "rewardtarrow3skin1",
                                                       "rewardtarrow4skin3",
                                                       "rewardpet12"};
// The modifiers that are built in. DataService::onBuilt copies them into its own member of the
// same name, and registerRunModifier adds to that copy, so this list doesn't show modifiers that
// were registered later. Inside DataService the plain name means the member; this one needs
// `content::`.
inline constexpr std::array<Text, 8> RUN_MODIFIERS{"hyperactive",     "longtime",         "maze",
                                                   "doubleiron",      "automateddefense", "vovideded",
                                                   "kolvsupplements", "nomonsters"};

// ---- other scenes and pictures that code names ----
inline constexpr Text PATH_PROBE = "content/shared/PathProbe",
                      TILE_BREAK_PARTICLES = "content/map/tile/TileBreakParticles",
                      TARROW_SPARK = "content/tarrow/Spark",
                      TILE_DIRT_PARTICLE = "content/map/tile/DirtParticle",
                      BUNDLE = "content/tarrow/tarrow2/Bundle",
                      CARRYLINE_BREAK = "content/tarrow/carryline/CarrylineBreak",
                      PROBE = "content/gadgets/probe/Probe", ICON_FALLBACK = "content/icons/placeholder_icon";

// What each language is called in that language.
inline constexpr std::array<Named, 36> LanguageNamesByCode{{
    {"ar_SA", "العربية الفصحى"},
    {"bg_BG", "Български"},
    {"ca_ES", "Català"},
    {"cs_CZ", "čeština"},
    {"da_DK", "Dansk"},
    {"de_DE", "Deutsch"},
    {"en_GB", "English"},
    {"en_US", "English"},
    {"es_ES", "Español"},
    {"es_AR", "Español de América"},
    {"et_EE", "Eesti Keel"},
    {"eu_ES", "Euskara"},
    {"fi_FI", "Suomi"},
    {"fil_PH", "Tagalog"},
    {"fr_FR", "Français"},
    {"he_IL", "עברית"},
    {"hu_HU", "Magyar"},
    {"id_ID", "Bahasa Indonesia"},
    {"it_IT", "Italiano"},
    {"ja_JP", "日本語"},
    {"ko_KR", "한국어"},
    {"nl_NL", "Nederlands"},
    {"nb_NO", "Norsk"},
    {"pl_PL", "Polski"},
    {"pt_BR", "Português Brasileiro"},
    {"pt_PT", "Português"},
    {"ro_RO", "Limba Română"},
    {"ru_RU", "Русский язык"},
    {"sk_SK", "Slovenčina"},
    {"sv_SE", "Svenska"},
    {"th_TH", "ภาษาไทย"},
    {"tr_TR", "Türkçe"},
    {"uk_UA", "Українська"},
    {"vi_VN", "Tiếng Việt"},
    {"zh_CN", "简体中文"},
    {"zh_TW", "繁體中文"},
}};

// The picture of each kind of monster in the statistics of a run: an animation of its sprite sheet, with its
// size in pixels. Each kind adds its own, see MonsterKind.h.
struct MonsterIcon {
    // Views that don't own their text. Whoever adds an icon must give it texts that live as long
    // as the list, such as literals; a view of a temporary std::string would dangle.
    Text id, animation;
    // These have no default, so fill them in when an icon is made. A local MonsterIcon without
    // braces would hold undefined sizes.
    int width, height;
};
// Wraps the vector so that a range-based for can run over the icons directly. The loop gets const
// pointers and so can't change an icon by accident; adding goes through `all`.
struct MonsterIcons {
    // Adding an icon may move the whole storage. Pointers from begin() and end() are invalid after
    // that, so don't add icons inside a loop over them.
    std::vector<MonsterIcon> all;
    const MonsterIcon* begin() const { return all.data(); }
    // Points one past the last icon and must not be read. With three icons it is data() + 3; with
    // none it equals begin(), and a loop does nothing.
    const MonsterIcon* end() const { return all.data() + all.size(); }
};
// Being inline, this is one object for the whole program: an icon added in one source file is seen
// in the others. It starts empty, and nothing here prevents the same id from being added twice.
inline MonsterIcons monsterIcons;

// The names of monsters; the index is the number that packets contain. Each kind adds its own, see
// MonsterKind.h.
inline std::vector<Text> monsterNames;

// Each palette has the four colours of players in an order of its own (see art/palettes/Palettes.h).
// `colours` tells at which place red, green, blue and yellow stand, counted from 1.
struct PlayerColours {
    Text palette;
    // The index is the colour, in the order red, green, blue, yellow, and the number is its place;
    // subtract 1 before using it as an index. For palette_2_2, {2, 3, 1, 4} puts red second, green
    // third, blue first and yellow fourth, so the palette reads blue, red, green, yellow. Taking
    // it the other way round, as the colour at each place, would wrongly put green first.
    std::array<int, 4> colours;
};
// Each row must contain 1 to 4 exactly once, or two colours would share a place. Yellow is fourth
// in all rows but palette_7_1, where {2, 4, 3, 1} puts it first and green last, so don't treat 4
// as fixed. Rows that merely swap two colours, such as {2, 1, 3, 4}, look right even if read the
// wrong way round; test with palette_2_2.
inline constexpr std::array<PlayerColours, 22> paletteRgby{{
    {"palette_1_1", {1, 2, 3, 4}}, {"palette_1_2", {1, 2, 3, 4}}, {"palette_1_3", {1, 2, 3, 4}},
    {"palette_2_1", {2, 1, 3, 4}}, {"palette_2_2", {2, 3, 1, 4}}, {"palette_2_3", {3, 2, 1, 4}},
    {"palette_3_1", {3, 2, 1, 4}}, {"palette_3_2", {3, 1, 2, 4}}, {"palette_3_3", {1, 3, 2, 4}},
    {"palette_4_1", {2, 1, 3, 4}}, {"palette_4_2", {3, 1, 2, 4}}, {"palette_5_1", {2, 3, 1, 4}},
    {"palette_5_2", {1, 2, 3, 4}}, {"palette_6_1", {2, 1, 3, 4}}, {"palette_6_2", {2, 3, 1, 4}},
    {"palette_6_3", {2, 3, 1, 4}}, {"palette_6_4", {1, 2, 3, 4}}, {"palette_6_5", {2, 3, 1, 4}},
    {"palette_6_6", {3, 1, 2, 4}}, {"palette_6_7", {1, 2, 3, 4}}, {"palette_7_1", {2, 4, 3, 1}},
    {"palette_7_2", {1, 2, 3, 4}},
}};
} // namespace content

// All choices for a run: mode, world, difficulty, a Kolv for each team and a Tarrow for each player.
//
// Templates are records of players that are kept between runs. A new run gets copies of them, and so does a
// player who comes back.
//
// All copies of a Loadout share its Kolvs and Tarrows, also those made by duplicate() and asLoadout(). Files
// use serialize(), packets toBytes().
#pragma once
#include "game/loadout/LoadoutKolv.h"
#include "game/loadout/LoadoutTarrow.h"
#include <map>

struct Loadout {
    std::vector<std::shared_ptr<LoadoutKolv>> kolvs;
    std::vector<std::shared_ptr<LoadoutTarrow>> tarrows;         // players of this run
    std::vector<std::shared_ptr<LoadoutTarrow>> tarrowTemplates; // all known players, kept between runs
    std::string modeId, worldId, palette;                        // empty world or palette: chosen by the run
    Dict modeConfig;                                             // keys: Const::MODE_CONFIG_...
    std::map<std::string, int, std::less<>> difficultyByTeamId;  // "map" is the mine's difficulty
    Dict globalAreaOverrides; // gravity and damping in this run, from world modifiers

    static std::shared_ptr<Loadout> default_(); // a relic hunt with the first Kolv and the first Tarrow
    static std::shared_ptr<Loadout> empty();    // like default_, but without a mode
    static std::shared_ptr<LoadoutKolv> createDefaultKolv();
    static std::shared_ptr<LoadoutTarrow> createDefaultTarrow();

    void addKolv(const std::shared_ptr<LoadoutKolv>& kolv); // does nothing if the list has it
    LoadoutTarrow* tarrow() const { return tarrows.empty() ? nullptr : tarrows[0].get(); }
    std::vector<std::shared_ptr<LoadoutTarrow>> getLoadoutTarrows() const { return tarrowTemplates; }
    // Returns a copy of a template, or a default record. Devices -1 and 0 count as the same.
    std::shared_ptr<LoadoutTarrow> getLoadoutTarrowByDeviceId(int deviceId) const;
    std::shared_ptr<LoadoutTarrow> getLoadoutTarrowByPlayerId(std::string_view playerId) const;

    // ---- between templates and the run ----
    void loadTarrows();                             // adds a Tarrow for each template
    void saveTarrowsToTemplates();                  // replaces the templates by the present Tarrows
    void updateTemplates();                         // updates those of present players, which then come last
    void saveStateToTemplate(const Tarrow& tarrow); // saves its position and buffs

    // ---- copies ----
    std::shared_ptr<Loadout> duplicate() const; // without `tarrowTemplates` and `globalAreaOverrides`
    // Like duplicate(), but also without world and palette: for the next run. Resets the Tarrows, which both
    // loadouts share.
    std::shared_ptr<Loadout> asLoadout() const;
    std::shared_ptr<Loadout> asLoadoutWithTemplates() const;

    Dict serialize() const;
    void deserialize(const Dict& d); // the Tarrows in `d` become templates
    Bytes toBytes() const;           // everything except the templates
    // Returns nullptr if the bytes are damaged.
    static std::shared_ptr<Loadout> fromBytes(const Bytes& buffer, bool setTarrows = true);
    Bytes loadoutTarrowsToBytes() const; // only the templates
    void loadoutTarrowsFromBytes(const Bytes& buffer);
};

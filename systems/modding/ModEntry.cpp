/*
 * Fills the controls of a row from a mod and the state of its switch. A mod with errors loses its
 * switch and shows the errors in place of its warnings. The row changes no profile itself: the
 * function given to connectToggle has to do that.
 */
#include "systems/modding/ModEntry.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/Translations.h"
#include "systems/Const.h"
#include "systems/modding/Mods.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(ModEntry, c) {}

namespace {
std::string told(const std::vector<Mod::Fault>& faults) {
    std::vector<std::string> all;
    for (auto& fault : faults) all.push_back(translated(fault.key) + " " + fault.detail);
    return joined(all, "  ");
}
} // namespace

// A mod's texts come from strangers: they are shown as they are, without translation, and cut to a limited
// length.
void ModEntry::setup(const Mod& mod, bool isActive) {
    Style->init(this);
    bool isDisabled = !mod.errors.empty();
    // Hides a label without text, so that it leaves no empty line.
    auto write = [this](std::string_view name, const std::string& text, bool shows = true) {
        constexpr size_t MOST_LETTERS = 300;
        auto label = descendant<Label>(name);
        label->setText(firstOf(text, MOST_LETTERS));
        label->setVisible(shows && !text.empty());
    };
    auto toggle = descendant<CheckBox>("Toggle");
    // A mod with errors shows as off, even if the profile has it on.
    toggle->setOnSilently(isActive && !isDisabled);
    toggle->setDisabled(isDisabled);
    toggle->setVisible(!isDisabled);
    write("Title", mod.version.empty() ? mod.name : mod.name + " - " + mod.version);
    write("Versions", joined(mod.gameVersions, ", "));
    write("Authors", joined(mod.authors, ", "));
    // The introduction makes this text non-empty even without errors, so isDisabled has to decide
    // whether it shows.
    write("Errors", translated("modding.disabled") + " " + told(mod.errors), isDisabled);
    write("Warnings", told(mod.warnings), !isDisabled);
    write("Description", mod.description);
    auto& allowed = Const::PRESTIGE_WHITELIST_MOD_IDS;
    descendant<Control>("PrestigeIcon")->setVisible(std::ranges::find(allowed, mod.id) != std::end(allowed));
}
void ModEntry::connectToggle(std::function<void(bool)> toggled) {
    descendant<CheckBox>("Toggle")->changed.connect(this, std::move(toggled));
}

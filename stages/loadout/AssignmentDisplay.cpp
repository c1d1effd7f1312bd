/*
 * Fills the panel with the title, description, goal and conditions of an assignment. setAssignment
 * drives it: conditionsOf works out the values that hold in this run, lineOf turns each into a
 * line of text, and goalOf words the goal. CONDITION_TEXTS decides which properties are mentioned;
 * changes to others are passed over.
 */
#include "stages/loadout/AssignmentDisplay.h"
#include "content/techtree/Pattern.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "systems/Const.h"
#include "systems/data/Data.h"

REGISTER(AssignmentDisplay, c) {}

namespace {
// The properties of the run that the panel mentions, with the keys of their texts.
constexpr std::pair<std::string_view, std::string_view> CONDITION_TEXTS[] = {
    {"monsters.additionalwaveweight", "properties.monsters.additionalstartweight"},
    {"run.durationcycles", "assignment.condition.duration"},
    {"game.fixedtimelimit", "properties.game.fixedtimelimit"},
    {"monstermodifiers.totalrunweightmodifier", "properties.monstermodifiers.totalrunweightmodifier"},
    {"monsters.waveinterval", "properties.monsters.waveinterval"},
    {"monsters.fixedweight", "properties.monsters.fixedweight"},
    {"monsters.finalwavefixedstrength", "properties.monsters.finalwavefixedstrength"},
    {"acidrain.fixeddamageperminute", "properties.acidrain.fixeddamageperminute"}};
constexpr std::string_view FREE_GADGETS = "freegadgets"; // not a property, but listed with them

std::string lineOf(const AssignmentDisplay::Condition& condition) {
    std::string text(Const::find(CONDITION_TEXTS, std::string_view(condition.key)));
    // The free gadgets have no entry in the table, so their text is chosen by number: 1 takes
    // "singular", 2 takes "plural".
    if (condition.key == FREE_GADGETS)
        text = std::string("assignment.condition.freegadget.") +
               (condition.value.whole() == 1 ? "singular" : "plural");
    return Pattern(translated(text)).whole(condition.value);
}

std::string goalOf(const Assignment& assignment) {
    const std::string& key = assignment.goalCheck.propertyKey;
    if (!key.ends_with("contribution")) return translated("assignment.goaltype." + assignment.goaltype);
    // Cuts the key down to its middle: "assignments.ironcontribution" would leave "iron" and lead
    // to the text "assignment.condition.deliveriron", which is filled with the expected amount.
    std::string ore = replaced(replaced(key, "assignments.", ""), "contribution", "");
    return formatted(translated("assignment.condition." + ("deliver" + ore)),
                     std::to_string(assignment.goalCheck.expectedValue.whole()));
}
} // namespace

std::vector<AssignmentDisplay::Condition> AssignmentDisplay::conditionsOf(const Assignment& assignment,
                                                                          bool isChallenge, int players) {
    std::vector<Condition> conditions;
    if (assignment.freeGadgets > 0) conditions.push_back({std::string(FREE_GADGETS), assignment.freeGadgets});
    // The properties start behind the entry for free gadgets, if there is one. This is an index
    // because an iterator would not survive the insertions.
    size_t first = conditions.size();
    auto take = [&](const std::vector<PropertyChange>& changes, bool onlyKnown) {
        for (auto& change : changes) {
            if (Const::find(CONDITION_TEXTS, std::string_view(change.key)).empty()) continue;
            auto known = std::find_if(conditions.begin() + int64_t(first), conditions.end(),
                                      [&](auto& each) { return each.key == change.key; });
            if (known == conditions.end()) {
                // Changes for more players only adjust conditions that are already listed; they
                // add no line of their own.
                if (onlyKnown) continue;
                // The first change to a property starts from the value of team1, or else from the
                // one without a team.
                Value start = Data->ofOr("team1.", change.key, Data->ofOr(change.key, {}));
                // Inserting can move the elements, so known must be taken anew from the result.
                known = conditions.insert(known, {change.key, start});
            }
            // Works on the result of the changes before it, so the order of the calls to take
            // matters.
            known->value = change.getChangedValue(known->value);
        }
    };
    take(assignment.propertyChanges, false);
    if (isChallenge) take(assignment.challengePropertyChanges, false);
    // Runs once for each player after the first: not at all for one player, twice for three, the
    // second time on the result of the first.
    for (int player = 1; player < players; ++player) take(assignment.multiplayerModifier, true);
    return conditions;
}

void AssignmentDisplay::setAssignment(const std::shared_ptr<Assignment>& assignment, bool isChallenge,
                                      int players) {
    // Without an assignment the panel is hidden and its labels keep their old texts.
    setVisible(bool(assignment));
    if (!assignment) return;
    std::string text = "assignment." + assignment->id, lines;
    for (auto& condition : conditionsOf(*assignment, isChallenge, players))
        lines += (lines.empty() ? "" : "\n") + lineOf(condition);
    descendant<Label>("TitleLabel")->setText(text + ".title");
    descendant<Label>("DescriptionLabel")->setText(text + ".desc");
    descendant<Label>("GoalLabel")->setText(goalOf(*assignment));
    auto conditions = descendant<Label>("ConditionValueLabel");
    conditions->setText(lines);
    conditions->setVisible(!lines.empty());
}

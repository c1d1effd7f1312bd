/*
 * Builds one button for each language on offer, sorted into professional and community
 * translations. The build's features and the completion rates decide which languages appear.
 * Pressing a button switches the whole game through Options, saves the choice and sends quit.
 */
#include "systems/options/LanguageSelectPanel.h"
#include "engine/io/Json.h"
#include "engine/ui/Button.h"
#include "engine/ui/Translations.h"
#include "systems/audio/Audio.h"
#include "systems/build-customization/BuildCustomization.h"
#include "systems/data/Content.h"
#include "systems/data/Upgrade.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "systems/platform/Platform.h"
#include "systems/style/Style.h"

REGISTER(LanguageSelectPanel, c) { c.field("translationAddress", &LanguageSelectPanel::translationAddress); }

namespace {
const Ids PROFESSIONALLY_TRANSLATED{"de_DE", "en_US", "es_ES", "fr_FR", "ja_JP",
                                    "ko_KR", "pt_BR", "ru_RU", "zh_CN", "zh_TW"};
const Ids IN_SMALL_BUILDS{"it_IT", "pl_PL", "pt_PT", "tr_TR"}; // in addition to PROFESSIONALLY_TRANSLATED

// Without the file there are simply no rates, and the panel is built all the same.
Dict completionRates() {
    auto text = Program::current->settings.files.game.readText(
        "systems/localization/translations/completion_rates.json");
    return text ? fromJson(*text).dict() : Dict();
}
} // namespace

// A code without a known name is shown as the code itself.
std::string LanguageSelectPanel::nameOf(std::string_view languageCode) {
    auto name = content::find(content::LanguageNamesByCode, languageCode);
    return std::string(name.empty() ? languageCode : name);
}

void LanguageSelectPanel::onBuilt() {
    auto translate = descendant<Button>("TranslateButton");
    bool fewLanguages = bool(BuildCustomization->hasFeature("light_language_support"));
    // Decided once, when the panel is built, so translationAddress must be set before that.
    translate->setVisible(translationAddress.starts_with("https://") && !fewLanguages);
    translate->pressed.connect(this, [this] { Platform->openWebPage(translationAddress); });
}
void LanguageSelectPanel::onReady() {
    buildBindingUi();
    Style->init(this);
}

void LanguageSelectPanel::buildBindingUi() {
    bool fewLanguages = bool(BuildCustomization->hasFeature("light_language_support"));
    Dict rates = completionRates();
    Node *professional = descendant("ProfessionalTranslations"),
         *community = descendant("CommunityTranslations");
    Button* present = nullptr;
    for (auto& code : translations().languages()) {
        bool isProfessional = holds(PROFESSIONALLY_TRANSLATED, code);
        // A small build offers both lists above; those from IN_SMALL_BUILDS still appear under the
        // community translations and still need a rate that isn't negative.
        if (fewLanguages && !isProfessional && !holds(IN_SMALL_BUILDS, code)) continue;
        if (!isProfessional && rates.get(code).real() < 0) continue; // not translated far enough yet
        auto entry = (isProfessional ? professional : community)->add(make<Button>());
        entry->setTranslates(false);
        entry->setText(nameOf(code));
        entry->pressed.connect(this, [this, code] { setLocalLang(code); });
        // The first button is the fallback for the focus if the present language isn't listed.
        if (!present || code == translations().language()) present = entry;
    }
    // Each heading is found by its group's name, as in "CommunityTranslationsTitle", and is hidden
    // when the group got no button.
    for (Node* group : {professional, community})
        descendant<Control>(group->name() + "Title")->setVisible(!group->children().empty());
    InputSystem->grabFocus(present);
}

// The transition comes first because saving writes the language that it sets.
void LanguageSelectPanel::setLocalLang(const std::string& languageCode) {
    Options->transitionToLocale(languageCode);
    Options->saveOptionsToDisk(); // a language needs no "Apply"
    Audio->sound("gui_select");
    quit();
}

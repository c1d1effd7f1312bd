/*
 * Fills the panel of one result with the root's name, the price per resource and the icons of
 * upgrades. The calculator adds the panel to its log first and then calls the build methods once
 * each, as they append and clear nothing.
 */
#include "tool/CostCalculator/LogItem.h"
#include "engine/core/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"
#include "gui/panels/Tooltip.h"

REGISTER(LogItem, c) {}

void LogItem::onBuilt() { descendant<Button>("DeleteButton")->pressed.connect(this, &Node::free); }

Shared<Texture> LogItem::loadIcon(const std::string& name) {
    std::string path = "content/icons/" + name;
    // An empty name or a missing picture gives the closing icon, so callers needn't check.
    return Texture::load(!name.empty() && Texture::exists(path) ? path : "gui/icons/icon_close");
}
Picture* LogItem::addIcon(Node& box, const std::string& id) {
    auto icon = box.add(make<Picture>());
    icon->setPicture(loadIcon(id));
    icon->setZoom(SMALL_ICON);
    Tooltip::give(icon, id);
    return icon;
}

void LogItem::buildName(const std::string& root) {
    // Sets a translation key, whereas amounts are shown as they are.
    descendant<Label>("RootName")->setText(root.empty() ? "" : "upgrades." + root + ".title");
    descendant<Picture>("RootIcon")->setPicture(loadIcon(root));
}
void LogItem::buildCosts(const CostCalculator::Costs& costs) {
    auto box = descendant("CostContainer");
    for (auto& [resource, amount] : costs) {
        auto icon = box->add(make<Picture>());
        icon->setPicture(loadIcon("icon_" + resource));
        icon->setZoom(2);
        auto label = box->add(make<Label>());
        label->setTranslates(false);
        label->setText(decimal(amount));
    }
}
void LogItem::buildIcons(const std::string& part, const Ids& ids) {
    // Without ids the whole part is hidden, its title included.
    descendant<Control>(part + "Container")->setVisible(!ids.empty());
    for (auto& id : ids) addIcon(*descendant(part + "IconContainer"), id);
}

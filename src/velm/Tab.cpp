#include "velm/Tab.h"

#include "velm/Button.h"
#include "velm/Properties.h"

static const Properties<Tab> tabProperties{{"labelStroke", &Tab::labelStroke},
                                           {"labelSize", &Tab::labelSize},
                                           {"labelBold", &Tab::labelBold},
                                           {"labelMargin", &Tab::labelMargin}};

void Tab::skin(std::string_view skin) {
    for (const auto& item : items())
        if (auto* button = dynamic_cast<Button*>(item.get())) button->skin(skin);
    changeLabels();
}

void Tab::labelColors(std::string_view colors) {
    for (const auto& item : items())
        if (auto* button = dynamic_cast<Button*>(item.get())) button->labelColors(colors);
    changeLabels();
}

void Tab::changeLabels() {
    auto isSaid = [](const std::string& style) { return !style.empty() && style != "false" && style != "0"; };
    if (!std::ranges::all_of(styles_, isSaid)) return;
    double at = 0;
    for (const auto& item : items()) {
        item->setPosition(horizontal() ? at : 0, horizontal() ? 0 : at);
        at += step(*item);
    }
}

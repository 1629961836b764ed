#include "velm/Tab.h"

#include "velm/Button.h"

void Tab::skin(std::string_view skin) {
    for (const auto& item : items())
        if (auto* button = dynamic_cast<Button*>(item.get())) button->skin(skin);
}

void Tab::labelColors(std::string_view colors) {
    for (const auto& item : items())
        if (auto* button = dynamic_cast<Button*>(item.get())) button->labelColors(colors);
}

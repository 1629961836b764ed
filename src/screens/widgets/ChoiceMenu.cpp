#include "screens/widgets/ChoiceMenu.h"

namespace {

constexpr double rowHeight = 55, border = 9;

struct Choice : hanghui_cangkulistUI {
    void dataSource(const std::string& text) { btn_xuanzekuang.label(text), lab_1.text(""); }
};

}  // namespace

void ChoiceMenu::fill(const std::vector<std::string>& texts) {
    bg.height(static_cast<double>(texts.size()) * rowHeight + border);
    height(bg.height());
    list_xz.height(bg.height() - border);
    list_xz.array<Choice>(texts);
}

void ChoiceMenu::fillFrom(int32_t language) {
    std::vector<std::string> texts;
    for (size_t i = 0; !languageList(language, i).empty(); ++i) texts.push_back(languageList(language, i));
    fill(texts);
}

static const Registered<ChoiceMenu> choiceMenu;

#include "screens/widgets/ChoiceMenu.h"

#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

struct HCangKuListItem : hanghui_cangkulistUI {
    void dataSource(const std::string& text) { lab_1.text(text); }
};
const OfferRow<HCangKuListItem> textRow;

}  // namespace

void ChoiceMenu::fill(const std::vector<std::string>& texts) {
    choiceList.array<HCangKuListItem>(texts);
    choiceList.fit(static_cast<int>(texts.size()), {&groundImage, this});
}

void ChoiceMenu::fillFrom(int32_t language) {
    std::vector<std::string> texts;
    for (size_t i = 0; !languageList(language, i).empty(); ++i) texts.push_back(languageList(language, i));
    fill(texts);
}

static const Registered<ChoiceMenu> choiceMenu;
static const OfferMember menuForScripts[] = {
    {"setBtnList", &ChoiceMenu::fill},
    {"setSelectHand", &ChoiceMenu::choose},
    {"setWorH",
     [](ChoiceMenu& menu, double width, double height) {
         menu.setSize(width, height);
         menu.groundImage.setSize(width, height);
     }},
    {"cleartChose", [](ChoiceMenu& menu) { menu.choiceList.selectedIndex(-1); }},
};

#pragma once
#include "hanghui_cangkulistUI.h"
#include "hanghui_cangkutipsUI.h"

// A small menu with a list of texts, which a button opens. A layout has it as a view with the class "ChoiceMenu":
//   click(btn_liebiao, [this] { tips_gd.turn(); });
//   tips_gd.choose(then(&HeroZiDongAlert::choose));
//   tips_gd.fill({"一位", "两位"});
class ChoiceMenu : public hanghui_cangkutipsUI {
public:
    ChoiceMenu() { choiceList.clickRest = true; }
    void turn() { visible(!visible()); }
    // The handler is called with the index of the tapped text.
    void choose(Callback handler) { choiceList.selectHandler(std::move(handler)); }
    void fill(const std::vector<std::string>& texts);
    void fillFrom(int32_t language);  // takes the texts from one text of the game, in which commas separate them
};

#pragma once
#include "hanghui_cangkulistUI.h"
#include "hanghui_cangkutipsUI.h"

// A short list of texts under a button, as high as it has to be. The layout's view is of the class "ChoiceMenu":
//   click(btn_liebiao, [this] { tips_gd.turn(); });
//   tips_gd.choose(then(&HeroZiDongAlert::choose));
//   tips_gd.fill({"一位", "两位"});
class ChoiceMenu : public hanghui_cangkutipsUI {
public:
    ChoiceMenu() { list_xz.clickRest = true; }
    void turn() { visible(!visible()); }
    // Hears the index.
    void choose(Callback handler) { list_xz.selectHandler(std::move(handler)); }
    void fill(const std::vector<std::string>& texts);
    void fillFrom(int32_t language);  // whose texts are parted by commas
};

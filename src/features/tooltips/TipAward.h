#pragma once
#include "screens/widgets/BaseBoxpanel.h"
#include "velm/Dialog.h"
#include "velm/Label.h"

// A few words and what a reward brings, in the middle of the screen. A tap closes it:
//   session<MobiletipsManager>().award.showTip("通关奖励", row["award_item"], row["award_num"]);
class TipAward : public UIBase3D {
public:
    TipAward();
    void showTip(const std::string& text, const Value& items, const Value& counts);

private:
    Image& ground_ = add<Image>("png.comp.tips");
    Label& text_ = add<Label>();
    BaseBoxpanel& items_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 2});
};

// Holds it, and tells it where the middle is.
struct MobiletipsManager : Dialog {
    MobiletipsManager();
    void showTips();
    void closeAll() {
        if (isPopup()) close();
    }

    TipAward& award = add<TipAward>();
};

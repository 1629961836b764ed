#pragma once
#include "screens/widgets/BaseBoxpanel.h"
#include "velm/Dialog.h"
#include "velm/Label.h"

// A tip with a text and the items of a reward:
//   session<TipAward>().showTip({"通关奖励", row["award_item"], row["award_num"]});
class TipAward : public UIBase3D {
public:
    struct Reward {
        std::string str;
        Value award_item, award_num;
    };
    TipAward();
    void showTip(const Reward& reward);
    void setAwaditem(const Value& items, const Value& counts);
    void removeTips();

private:
    Image& ground_ = add<Image>("png.comp.tips");
    Label& text_ = add<Label>();
    BaseBoxpanel& items_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 2});
};

// Shows the tips of rewards in the middle of the screen. A tap closes them.
struct MobiletipsManager : Dialog {
    MobiletipsManager();
    void addBox(std::shared_ptr<Node3D> box);
    void showTips() { show(); }
    void closeAll();
};

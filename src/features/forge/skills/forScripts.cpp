// Views that only the windows of scripts have: for special rings, and for the goals that lead to a ring.
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "guanghuizhilu_xlistUI.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "tejie_xin_damosuipian_listUI.h"
#include "tejie_xin_geziUI.h"
#include "tejie_xin_weikaiqiUI.h"
#include "velm/ObjFilterUtil.h"
#include "velm/UILoader.h"

namespace {

constexpr int32_t classRing = 10005;  // this ring is different for each class, although it has a single id

const Value& ringRow(int32_t ring) { return table("equip_tejie")["tejie"][ring][0]; }
// The index of the ring's name and description in the lists of its row.
int32_t variantOf(int32_t ring) { return ring == classRing ? myself().faction - 1 : 0; }
std::string iconOf(int32_t ring) {
    std::string name = std::to_string(ring);
    if (ring == classRing) name += myself().faction == 1 ? "_1" : "_2";
    return UrlManager::getIcon(name);
}

// A slot with the icon of a ring.
struct TejieChangeBtn : tejie_xin_geziUI {
    TejieChangeBtn() { icon.setSize(ringImage.width(), ringImage.height()); }
    void changeImg(int32_t ring) {
        showIf(ring != 0, icon);
        if (ring) icon.load(iconOf(ring));
    }
    UILoader& icon = addOver<UILoader>(ringImage);
};

// The description of a ring that the player doesn't have yet.
struct TejieClosedView : tejie_xin_weikaiqiUI {
    void setDescribe(int32_t ring) {
        std::string text = ringRow(ring).s("tejie_explain");
        auto textsByClass = split(text, ',');
        auto variant = static_cast<size_t>(variantOf(ring));
        bool hasVariant = ring == classRing && variant < textsByClass.size();
        descriptionLabel.text(hasVariant ? textsByClass[variant] : text);
    }
};

// A row with the icon and the name of a ring. The record from the script has the field `id`.
struct TejieHavedHechengItemView : tejie_xin_damosuipian_listUI {
    TejieHavedHechengItemView() { icon.setSize(ringBox.width(), ringBox.height()); }
    void dataSource(const Value& ring) override {
        int32_t id = ring.i("id");
        nameLabel.text(ringRow(id)["name"][variantOf(id)].s());
        icon.load(iconOf(id));
    }
    UILoader& icon = addOver<UILoader>(ringBox);
};

const ScriptEvent<int32_t, int32_t> S_receiveAchieventAward("S_receiveAchieventAward");

// A row with a goal that the player has to reach for a ring. The record from the script has the fields id, child_id,
// state, over, desc, progress, amount, award, awardNum and exestr.
class TeJieXinJiHuoItem : public guanghuizhilu_xlistUI {
public:
    TeJieXinJiHuoItem() {
        click(goButton, [this] { TaskUtil::exeStr(goal_.s("exestr")); });
        click(claimButton, [this] { SendEvent(S_receiveAchieventAward, goal_.i("id"), goal_.i("child_id")); });
    }
    // Shows the goal. Depending on its state there is a button that leads to it, a button that takes the reward, or a
    // mark.
    void dataSource(const Value& goal) override {
        goal_ = goal;
        int32_t state = goal.i("state");
        showIf(state == Open, goButton);
        showIf(state == Reached, claimButton);
        showIf(state == Claimed, claimedImage);
        claimButton.disabled(!goal.b("over"));
        ObjFilterUtil::addEffect1(claimButton, goal.b("over"));
        goalLabel.text(goal.s("desc"));
        progressLabel.text(goal.s("progress") + "/" + goal.s("amount"));
        progressLabel.color(state > Open ? Color::GREEN : Color::RED);
        rewardLabel.text(goal["awardNum"][0].s());
    }

private:
    enum State { Open, Reached, Claimed };
    Value goal_;
};

const Registered<TejieChangeBtn, TejieClosedView, TejieHavedHechengItemView, TeJieXinJiHuoItem> parts;
const OfferMember members[] = {
    {"changeImg", &TejieChangeBtn::changeImg},
    {"setDescribe", &TejieClosedView::setDescribe},
    {"getTishiBool", [](TejieHavedHechengItemView& row) { return hasTarget(row); }},
};

}  // namespace

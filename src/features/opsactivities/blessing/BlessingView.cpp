#include "features/opsactivities/blessing/messages.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "net/BaseControl.h"
#include "nvshen_duihuan_listUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "yaoqianshuUI.h"

namespace {

// What the money tree and the goddess call the same things.
struct Kind {
    NvShengVo::Type type;
    const char *table, *title, *draws, *draw, *tenDraws;
};
constexpr Kind kinds[] = {
    {NvShengVo::Tree, "back_yaoqianshu", "摇一摇，财源滚滚", "已摇次数", "摇一次", "摇十次"},
    {NvShengVo::Goddess, "back_nvshen", "女神赐福，心想事成", "祝福值", "祈福一次", "祈福十次"},
};

// The row of today.
const Value& tierOf(const Kind& kind) {
    static const Value none;
    int32_t day = DateUtil::kfDayNum() + 1;
    for (const Value::Field& tier : table(kind.table)["choujiang"].fields())
        if (tier.value[0]["day"][0].i() <= day && day <= tier.value[0]["day"][1].i()) return tier.value[0];
    return none;
}
int64_t held(int32_t cid) { return session<ItemDataManager>().getItemCntByItemCid(cid); }

// The tree's rewards for many draws; what the goddess's funds buy.
struct Reward {
    NvShengVo::Type type;
    int32_t key;  // what the server knows it by
    int32_t cid, count;
    int32_t needs, has;
    int32_t times, most;
    bool isDone() const { return times >= most; }
    bool isDue() const { return !isDone() && has >= needs; }
};
struct NvshowListItem : nvshen_duihuan_listUI {
    Reward shown{};
    Basebox& slot = add<Basebox>();

    NvshowListItem() {
        slot.setPosition(item1.x(), item1.y());
        click(btn_lq, [this] { SendEvent("send_god_money_dui", static_cast<int32_t>(shown.type), shown.key); });
    }
    void dataSource(const Reward& reward) {
        shown = reward;
        bool isTree = reward.type == NvShengVo::Tree;
        slot.show(std::to_string(reward.cid), reward.count);
        lab_xu.text((isTree ? "摇满次数 " : "需要福缘 ") + std::to_string(reward.needs));
        lab_xian.text(isTree ? std::to_string(std::min(reward.has, reward.needs)) + "/" + std::to_string(reward.needs)
                             : "已兑换 " + std::to_string(reward.times) + "/" + std::to_string(reward.most));
        btn_lq.label(isTree ? "领取" : "兑换");
        btn_lq.disabled(!reward.isDue());
        ObjFilterUtil::showEffect(btn_lq, reward.isDue());
        showIf(!reward.isDone(), btn_lq), showIf(reward.isDone(), yilingqu);
    }
};

struct BlessingControl : BaseControl {
    std::map<int32_t, NvShengVo> known;

    BlessingControl() {
        request<int32_t>("send_nvsheng_yaoqianshu_info", 102616);
        request<int32_t, int32_t>("send_god_money_chou", 102615);
        request<int32_t, int32_t>("send_god_money_dui", 102617);
        reply(502615, [](const std::vector<BlessingItem>&) {});
        reply(502617, [] {});
        reply(502616, [this](const NvShengVo& state) {
            known[state.type] = state;
            SendEvent("return_god_money_info", state.type);
        });
    }
};

// Tokens for a draw, and more for whoever draws a lot.
class BlessingView : public yaoqianshuUI {
public:
    explicit BlessingView(const Kind& kind) : kind_(kind) {
        biaoti.text(kind.title), lab_ci.text(kind.draws);
        btn_cf1.label(kind.draw), btn_cf2.label(kind.tenDraws);
        showIf(kind.type == NvShengVo::Goddess, lab_zj, lab_zijin);
        click(btn_cf1, [this] { draw("sub_one", 1); });
        click(btn_cf2, [this] { draw("sub_ten", 10); });
        addEvent("return_god_money_info", [this](int32_t type) {
            if (type == kind_.type && scene()) upchangeData();
        });
    }
    void dataSource(const Value&) override {
        SendEvent("send_nvsheng_yaoqianshu_info", static_cast<int32_t>(kind_.type));
        upchangeData();
    }

private:
    NvShengVo& state() const { return session<BlessingControl>().known[kind_.type]; }
    void upchangeData() {
        const Value& tier = tierOf(kind_);
        int32_t token = tier["sub_one"][0].i();
        Value counts = tier["show_itemnum"];
        if (counts.isNull())
            for (size_t i = 0; i < tier["show_item"].size(); ++i) counts.push(1);
        setAwaditem(prizes_, tier["show_item"], counts);
        lab_zhufuzhi.text(std::to_string(state().cinum)), lab_zijin.text(std::to_string(state().zijin));
        std::string name = table("item")[token].s("name") + "x";
        lab_shenshuq.text(name + std::to_string(held(token)));
        lab_zs1.text(name + tier["sub_one"][1].s()), lab_zs2.text(name + tier["sub_ten"][1].s());
        ObjFilterUtil::showEffect(btn_cf1, held(token) >= tier["sub_one"][1].i());
        list_leiji.array<NvshowListItem>(kind_.type == NvShengVo::Tree ? milestones(tier["change"])
                                                                       : exchanges(tier["change"]));
    }
    std::vector<Reward> milestones(const Value& rows) const {
        std::vector<Reward> rewards;
        for (int i = 0; i < static_cast<int>(rows["award_item"].size()); ++i) {
            int32_t needs = rows["award_count"][i].i();
            rewards.push_back({kind_.type, needs, rows["award_item"][i].i(), rows["award_num"][i].i(), needs,
                               state().cinum, state().timesOf(needs), 1});
        }
        return rewards;
    }
    std::vector<Reward> exchanges(const Value& rows) const {
        std::vector<Reward> rewards;
        for (int i = 0; i < static_cast<int>(rows["change_item"].size()); ++i) {
            int32_t cid = rows["change_item"][i].i();
            rewards.push_back({kind_.type, i, cid, rows["change_num"][i].i(), rows["sub_num"][i].i(), state().zijin,
                               state().timesOf(cid), rows["limit_num"][i].i()});
        }
        return rewards;
    }
    void draw(const char* price, int32_t count) {
        constexpr int32_t tooFew = -1405;
        const Value& cost = tierOf(kind_)[price];
        if (held(cost[0].i()) < cost[1].i()) return AlertCode(tooFew);
        if (session<ItemDataManager>().isBagfallAndMessage()) return;
        SendEvent("send_god_money_chou", static_cast<int32_t>(kind_.type), count);
    }

    const Kind& kind_;
    BaseBoxpanel& prizes_ = list_dbjiangli.add<BaseBoxpanel>(4, 2, SlotLook{.offx = 10, .offy = 14, .autohide = true});
};
struct ActivityType14View : BlessingView {
    ActivityType14View() : BlessingView(kinds[1]) {}
};
struct ActivityType15View : BlessingView {
    ActivityType15View() : BlessingView(kinds[0]) {}
};

const ActivityTab<ActivityType14View> goddess(NvShengVo::Goddess);
const ActivityTab<ActivityType15View> tree(NvShengVo::Tree);

}  // namespace

#include "features/activities/frame/events.h"
#include "features/items/bag/events.h"
#include "features/opsactivities/blessing/DrawPage.h"
#include "features/opsactivities/blessing/events.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/XinHuoDongGanS.h"
#include "nvshencifu_duihuanUI.h"
#include "nvshencifu_jiluUI.h"
#include "screens/alerts/fillUp.h"
#include "screens/Deal.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TapAway.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"

// The tree and the goddess call the same things differently.
Value NvShengVo::make() const {
    auto told = [](const std::vector<ItemCount>& all, const char* key, const char* count) {
        Value list = Value::list();
        for (const ItemCount& one : all) list.push(Value::object({{key, one.cid}, {count, one.count}}));
        return list;
    };
    Value own = told(gerenlist, "itemid", "itemnum");
    if (type == Tree)
        return Value::object({{"type", type},
                              {"cinum", cinum},
                              {"cishustateArr", told(taken, "nums", "state")},
                              {"awarlist", told(awarlist, "itemid", "itemnum")},
                              {"gerenlist", own}});
    return Value::object({{"type", type},
                          {"zhufu", cinum},
                          {"zijin", zijin},
                          {"duilist", told(taken, "itemid", "duinum")},
                          {"gerenlist", own}});
}

namespace {

const Refusal blessings(Silent, {Events::send_nvsheng_yaoqianshu_info});

const ScriptEvent<int32_t> return_god_money_info2(
    "return_god_money_info2");  // as long as the server's own activity runs

struct BlessingControl : BaseControl {
    std::map<int32_t, NvShengVo> known;

    BlessingControl() {
        reply(Events::send_god_money_chou, [this](const std::vector<ItemCount>& won) {
            auto [items, counts] = listsOf(won);
            SendEvent(Events::gained, items, counts);
            start();
        });
        reply(Events::send_god_money_dui, [this] { start(); });
        reply(Events::send_nvsheng_yaoqianshu_info, [this](const NvShengVo& state) {
            known[state.type] = state;
            bool isTree = state.type == NvShengVo::Tree;
            SendEvent(Events::return_god_money_info, state.type);
            if (session<XinHuoDongGanS>().ActivityHave(isTree ? XinHuoDongGanS::YAOQIANSHUId
                                                              : XinHuoDongGanS::NVShenCiFuId))
                SendEvent(return_god_money_info2, state.type);
            drawsChanged();
        });
    }
    void start() override {
        for (int32_t type : {NvShengVo::Tree, NvShengVo::Goddess}) con.Send(Events::send_nvsheng_yaoqianshu_info, type);
    }
};
const NvShengVo& stateOf(NvShengVo::Type type) { return session<BlessingControl>().known[type]; }

// The tier of today, or the first one.
int32_t dangwei(const char* name) {
    int32_t day = DateUtil::kfDayNum() + 1;
    for (const Value::Field& tier : table(name)["choujiang"].fields())
        if (tier.value[0]["day"][0].i() <= day && day <= tier.value[0]["day"][1].i()) return tier.key.i();
    return 1;
}
const Value& tierOf(const char* name) { return table(name)["choujiang"][dangwei(name)][0]; }
bool canPay(const Value& price) { return !price.isNull() && heldOf(price[0].i()) >= price[1].i(); }

template <NvShengVo::Type type> void take(int32_t key) {
    SendEvent(Events::send_god_money_dui, static_cast<int32_t>(type), key);
}
// Nothing can be had before the server has told.
bool yqsDuiboo(int32_t draws) {
    const NvShengVo& state = stateOf(NvShengVo::Tree);
    return state.type && (state.knows(draws) ? !state.timesOf(draws) : state.cinum >= draws);
}
bool zijinBoo(int32_t cost) {
    const NvShengVo& state = stateOf(NvShengVo::Goddess);
    return state.type && state.zijin >= cost;
}
bool cishuBoo(int32_t item, int32_t limit) {
    const NvShengVo& state = stateOf(NvShengVo::Goddess);
    return state.type && (!state.knows(item) || state.timesOf(item) < limit);
}

// The tree's, for so many draws.
std::vector<DrawReward> milestones() {
    const NvShengVo& state = stateOf(NvShengVo::Tree);
    const Value& rows = tierOf("back_yaoqianshu")["change"];
    std::vector<DrawReward> rewards;
    for (int i = 0; i < static_cast<int>(rows["award_item"].size()); ++i) {
        int32_t needs = rows["award_count"][i].i();
        auto status = state.timesOf(needs) ? ActivityUtil::Done
                      : yqsDuiboo(needs)   ? ActivityUtil::Claimable
                                           : ActivityUtil::Unreached;
        rewards.push_back({rows["award_item"][i].i(), rows["award_num"][i].i(), "摇满" + std::to_string(needs) + "次",
                           share(std::min(state.cinum, needs), needs), "领取", status, needs, take<NvShengVo::Tree>});
    }
    sortBy(rewards, [](const DrawReward& reward) { return ActivityUtil::placeOf(reward.state); });
    return rewards;
}
// What the goddess's funds buy.
std::vector<DrawReward> exchanges() {
    const NvShengVo& state = stateOf(NvShengVo::Goddess);
    const Value& rows = tierOf("back_nvshen")["change"];
    std::vector<DrawReward> rewards;
    for (int i = 0; i < static_cast<int>(rows["change_item"].size()); ++i) {
        int32_t cid = rows["change_item"][i].i(), price = rows["sub_num"][i].i();
        int32_t times = state.timesOf(cid), most = rows["limit_num"][i].i();
        auto status = state.knows(cid) && times >= most ? ActivityUtil::Done
                      : zijinBoo(price)                 ? ActivityUtil::Claimable
                                                        : ActivityUtil::Unreached;
        rewards.push_back({cid, rows["change_num"][i].i(), "需要福缘 " + std::to_string(price),
                           "已兑换 " + share(times, most), "兑换", status, cid, take<NvShengVo::Goddess>});
    }
    return rewards;
}

// What the money tree and the goddess call the same things.
struct Kind {
    NvShengVo::Type type;
    const char *table, *draws, *draw, *tenDraws;
    const char* way;  // to more tokens
    std::vector<DrawReward> (*rewards)();
};
constexpr Kind kinds[] = {
    {NvShengVo::Tree, "back_yaoqianshu", "已摇次数 ", "摇一次", "摇十次", "yaoqianshu", milestones},
    {NvShengVo::Goddess, "back_nvshen", "祝福值 ", "祈福一次", "祈福十次", "nvshencifu", exchanges},
};

// Tokens for a draw, and more for whoever draws a lot.
class BlessingView : public DrawPage {
public:
    explicit BlessingView(const Kind& kind) : DrawPage(kind.type), kind_(kind) {
        addEvent(Events::return_god_money_info, [this](int32_t type) {
            if (type == kind_.type && scene()) stateCame();
        });
        addEvent(Events::eqdata_update, [this] { build(); });
    }

private:
    void ask() const override { SendEvent(Events::send_nvsheng_yaoqianshu_info, static_cast<int32_t>(kind_.type)); }
    void build() override {
        const Value& tier = tierOf(kind_.table);
        const NvShengVo& state = stateOf(kind_.type);
        int32_t token = tier["sub_one"][0].i();
        setAwaditem(prizes_, tier["show_item"], tier["show_itemnum"], false);  // luck asks nobody for his class
        auto named = [](const Value& cid) { return table("item")[cid.i()].s("name") + "x"; };
        int32_t each = tier["rate_award"].i("max_num");
        showFacts({kind_.draws + std::to_string(state.cinum), "持有" + named(token) + std::to_string(heldOf(token)),
                   kind_.type == NvShengVo::Goddess ? "福缘 " + std::to_string(state.zijin) : "",
                   each ? "每摇" + std::to_string(each) + "次必得珍品" : ""});
        showTreasures(tier["rate_award"]);
        showMarks(tier["zhufu"]);
        auto priceOf = [&](const Value& price) {
            return named(price[0]) + price[1].s() + (price[2].i() ? "\n祝福+" + price[2].s() : "");
        };
        showButtons({{kind_.draw, priceOf(tier["sub_one"]), canPay(tier["sub_one"])},
                     {kind_.tenDraws, priceOf(tier["sub_ten"]), false}});
        showDrawRewards(list_leiji, kind_.rewards());
        showOwn(state.gerenlist);
    }
    // Funds that come by themselves with so much blessing.
    void showMarks(const Value& marks) {
        showIf(!marks.isNull(), zhufu);
        for (size_t i = 0; i < tiao.size(); ++i) {
            const Value& needs = marks["zhufu_num"][static_cast<int64_t>(i)];
            showIf(!needs.isNull(), *mark[i]);
            lab_zhufuzhi[i]->text("祝福" + needs.s());
            lab_zishi[i]->text("福缘" + marks["award_num"][static_cast<int64_t>(i)].s());
            showIf(stateOf(kind_.type).cinum >= needs.i(), *tiao[i]);
        }
    }
    void showTreasures(const Value& all) {
        showIf(!all.isNull(), treasures_);
        setAwaditem(treasures_, all["award_item"], all["award_num"], false);
        std::vector<int32_t> won;
        for (const ItemCount& item : stateOf(kind_.type).awarlist) won.push_back(item.cid);
        markItems(treasures_, won);
    }
    void draw(size_t button) override {
        const Value& price = priceOf(kind_.type, button);
        if (price[0].i() >= firstToken && !canPay(price)) offerTokens(price[0].i(), price[1].i());
        else MyAlert({drawing, int32_t{kind_.type}, button});
    }
    static const Value& priceOf(int32_t type, size_t button) {
        return tierOf(findIn(kinds, type, &Kind::type)->table)[button ? "sub_ten" : "sub_one"];
    }
    static Asking drawing(int32_t type, size_t button) {
        const Value& price = priceOf(type, button);
        int32_t times = button ? 10 : 1;
        Order roll{Events::send_god_money_chou, type, times};
        if (price[0].i() >= firstToken) return {.yes = roll};
        return paying(price, language(askToPay, Deal::sum, times), roll);
    }
    // The tree's are sold in the mall, and the goddess's come on several ways.
    void offerTokens(int32_t token, int32_t count) const {
        if (kind_.type != NvShengVo::Tree || !offerMissing(token, count)) Prompts::showKuaiJie(kind_.way);
    }

    static constexpr int32_t firstToken = 5, askToPay = 215502;  // what is smaller is money

    const Kind& kind_;
    BaseBoxpanel& treasures_ = list_dajiang.add<BaseBoxpanel>(3, 1, SlotLook{.offx = 24});
    BaseBoxpanel& prizes_ = list_dbjiangli.add<BaseBoxpanel>(4, 2, SlotLook{.offx = 10, .offy = 14});
};
struct ActivityType14View : BlessingView {
    ActivityType14View() : BlessingView(kinds[1]) {}
};
struct ActivityType15View : BlessingView {
    ActivityType15View() : BlessingView(kinds[0]) {}
};

// The goddess's exchanges and everybody's wins by themselves, for scripts. A touch beside them closes them.
struct NvShengDuiHuanView : TapAway<nvshencifu_duihuanUI> {
    NvShengDuiHuanView() { redrawOn(Events::return_god_money_info, &NvShengDuiHuanView::redraw); }
    void opened() override { redraw(); }
    void redraw() { showDrawRewards(shop_listy, exchanges()); }
};
struct NvShengCiFuJiLuView : TapAway<nvshencifu_jiluUI> {
    int32_t type = NvShengVo::Goddess;
    NvShengCiFuJiLuView() {
        addEvent(Events::up_yijiejilu_data, [this] { showWins(list2, recordsOf(type)); });
    }
    void showdata(NvShengVo::Type kind) {
        type = kind;
        show();
        showWins(list1, ownWins(stateOf(kind).gerenlist));
        SendEvent(Events::send_god_money_alljilu);
    }
};
const Controller<BlessingControl> blessingControl;
const Registered<NvShengDuiHuanView, NvShengCiFuJiLuView> popups;
const Offer<&NvShengCiFuJiLuView::showdata> showWinners;

bool treeWaits() { return isAnyDue(milestones()); }
bool isCiFuBoor() { return stateOf(NvShengVo::Goddess).type && canPay(tierOf("back_nvshen")["sub_one"]); }
bool goddessWaits() { return isAnyDue(exchanges()) || isCiFuBoor(); }

// For scripts.
struct Exchanged {
    int32_t itemid, duinum;
};
struct Milestone {
    int32_t nums, state;
};
template <class T, NvShengVo::Type type> std::optional<T> recordWith(int32_t key) {
    const NvShengVo& state = stateOf(type);
    if (!state.knows(key)) return {};
    return T{key, state.timesOf(key)};
}
bool isWonFromTree(int32_t item) { return findIn(stateOf(NvShengVo::Tree).awarlist, item, &ItemCount::cid); }
const OfferAs blessingRulesForScripts[] = {
    {"NvShengCiFuGanS.GodDanwei", [] { return dangwei("back_nvshen"); }},
    {"NvShengCiFuGanS.moneyDangwei", [] { return dangwei("back_yaoqianshu"); }},
    {"NvShengCiFuGanS.dangwei", [](int32_t tier) -> Value { return table("back_nvshen")["choujiang"][tier]; }, 1},
    {"NvShengCiFuGanS.dangwei_yq", [](int32_t tier) -> Value { return table("back_yaoqianshu")["choujiang"][tier]; },
     1},
    {"NvShengCiFuGanS.iscanDuiBoo", goddessWaits},
    {"NvShengCiFuGanS.isCiFuBoor", isCiFuBoor},
    {"NvShengCiFuGanS.zijinBoo", zijinBoo},
    {"NvShengCiFuGanS.cishuBoo", cishuBoo},
    {"NvShengCiFuGanS.cishuDuiObj", recordWith<Exchanged, NvShengVo::Goddess>},
    {"NvShengCiFuGanS.singleDuiboo",
     [](Value row) { return cishuBoo(row.i("itemid"), row.i("limitnum")) && zijinBoo(row.i("suntnum")); }},
    {"NvShengCiFuGanS.isYaoBoo", treeWaits},
    {"NvShengCiFuGanS.yqsDuiboo", yqsDuiboo},
    {"NvShengCiFuGanS.yqsduiSinle", recordWith<Milestone, NvShengVo::Tree>},
    {"NvShengCiFuGanS.isGouBoo", isWonFromTree},
    {"NvShengDuiHuanView.setDatas", [] { session<NvShengDuiHuanView>().show(); }},
};

const ActivityTab<ActivityType14View> goddess(NvShengVo::Goddess, ActivityUtil::isNew);
const ActivityTab<ActivityType15View> tree(NvShengVo::Tree);
const ActivityKind<ActivityType14View> goddessPage(63);
const ActivityKind<ActivityType15View> treePage(64);
const ActivityRule blessingRules[] = {ActivityRule(XinHuoDongGanS::NVShenCiFuId, goddessWaits),
                                      ActivityRule(XinHuoDongGanS::YAOQIANSHUId, treeWaits)};
template <NvShengVo::Type type> ScriptValue blessing() {
    if (!stateOf(type).type) return nullptr;  // the server hasn't told yet
    ScriptValue told = toScript(stateOf(type));
    told.object()->set("dangwei", dangwei(type == NvShengVo::Tree ? "back_yaoqianshu" : "back_nvshen"));
    told.object()->set("alljilurr", toScript(recordsOf(type)));
    return told;
}

// A row of the goddess, the tree or the otherworld, in a list of a script: which of their rewards it means.
const ScriptShape<DrawReward> rewardShape(nullptr, [](const ScriptValue& given) -> DrawReward {
    Value row = toValue(given);
    bool isTreasure = !row["award_item"].isNull(), isExchange = !row["suntnum"].isNull();
    int32_t id = row.i(isTreasure ? "index" : isExchange ? "itemid" : "limitnum");
    for (const DrawReward& reward : isTreasure ? treasureRewards() : isExchange ? exchanges() : milestones())
        if (reward.id == id) return reward;
    return {0, 0, "", "", "", ActivityUtil::Unreached, id, [](int32_t) {}};
});

// The prizes of the pools.
struct A14showListItem : Basebox {
    void dataSource(const Value& prize) override { show(prize.i("item"), prize.i("itemnum")); }
};
struct NsawrdListItem : Basebox {
    void dataSource(const Value& cid) override { show(cid.i()); }
};
struct YaoQianShuList : Basebox {
    void dataSource(const Value& prize) override {
        show(prize.i("itemid"), prize.i("itemnum"));
        itemSelect(isWonFromTree(prize.i("itemid")));
    }
};
const Registered<A14showListItem, NsawrdListItem, YaoQianShuList> prizeRows;

const OfferAs blessingsOnBlackboard[] = {{"GlobalVar.YaoQianS", Told{blessing<NvShengVo::Tree>}},
                                         {"GlobalVar.Nvsheng", Told{blessing<NvShengVo::Goddess>}}};

}  // namespace

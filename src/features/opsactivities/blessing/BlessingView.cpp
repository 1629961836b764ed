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

// Scripts know the same values by different names, depending on whether they belong to the tree or to the goddess.
Value NvShengVo::make() const {
    auto recordsWith = [](const std::vector<ItemCount>& items, const char* idName, const char* countName) {
        Value records = Value::list();
        for (const ItemCount& item : items) records.push(Value::object({{idName, item.cid}, {countName, item.count}}));
        return records;
    };
    Value own = recordsWith(gerenlist, "itemid", "itemnum");
    if (type == Tree)
        return Value::object({{"type", type},
                              {"cinum", cinum},
                              {"cishustateArr", recordsWith(taken, "nums", "state")},
                              {"awarlist", recordsWith(awarlist, "itemid", "itemnum")},
                              {"gerenlist", own}});
    return Value::object({{"type", type},
                          {"zhufu", cinum},
                          {"zijin", zijin},
                          {"duilist", recordsWith(taken, "itemid", "duinum")},
                          {"gerenlist", own}});
}

namespace {

const Refusal blessings(Silent, {Events::send_nvsheng_yaoqianshu_info});

// Sent in addition to `return_god_money_info` while the activity of the table "activity_info" is running.
const ScriptEvent<int32_t> return_god_money_info2("return_god_money_info2");

// Keeps the states of the money tree and of the goddess.
struct BlessingControl : BaseControl {
    std::map<int32_t, NvShengVo> states;  // by the type

    BlessingControl() {
        reply(Events::send_god_money_chou, [this](const std::vector<ItemCount>& won) {  // the player has drawn
            auto [items, counts] = listsOf(won);
            SendEvent(Events::gained, items, counts);
            start();
        });
        reply(Events::send_god_money_dui, [this] { start(); });  // he has claimed a reward
        reply(Events::send_nvsheng_yaoqianshu_info, *this, &BlessingControl::keepState);
    }
    void keepState(const NvShengVo& state) {
        states[state.type] = state;
        SendEvent(Events::return_god_money_info, state.type);
        bool isTree = state.type == NvShengVo::Tree;
        int32_t activity = isTree ? XinHuoDongGanS::YAOQIANSHUId : XinHuoDongGanS::NVShenCiFuId;
        if (session<XinHuoDongGanS>().ActivityHave(activity)) SendEvent(return_god_money_info2, state.type);
        renewDots();
    }
    void start() override {
        for (int32_t type : {NvShengVo::Tree, NvShengVo::Goddess}) con.Send(Events::send_nvsheng_yaoqianshu_info, type);
    }
};
// The `type` in the state is 0 until the server has sent it.
const NvShengVo& stateOf(NvShengVo::Type type) { return session<BlessingControl>().states[type]; }

// The tier of prizes for today, or the first tier. `name` is the table.
int32_t dangwei(const char* name) {
    int32_t today = DateUtil::kfDayNum() + 1;
    for (const Value::Field& tier : table(name)["choujiang"].fields()) {
        const Value& days = tier.value[0]["day"];
        if (days[0].i() <= today && today <= days[1].i()) return tier.key.i();
    }
    return 1;
}
const Value& tierOf(const char* name) { return table(name)["choujiang"][dangwei(name)][0]; }
// Whether the player has enough tokens. `price` has the token's item id and the count.
bool canPay(const Value& price) { return !price.isNull() && heldOf(price[0].i()) >= price[1].i(); }

// Claims a reward of the tree, or exchanges the goddess's funds for an item.
template <NvShengVo::Type type> void claim(int32_t key) {
    SendEvent(Events::send_god_money_dui, static_cast<int32_t>(type), key);
}
// Whether the player can claim the tree's reward for this number of draws.
bool yqsDuiboo(int32_t draws) {
    const NvShengVo& state = stateOf(NvShengVo::Tree);
    if (!state.type) return false;
    return state.knows(draws) ? !state.timesOf(draws) : state.cinum >= draws;
}
// Whether the player has these funds from the goddess.
bool zijinBoo(int32_t cost) {
    const NvShengVo& state = stateOf(NvShengVo::Goddess);
    return state.type && state.zijin >= cost;
}
// Whether the player has exchanged the goddess's funds for this item less than `limit` times.
bool cishuBoo(int32_t item, int32_t limit) {
    const NvShengVo& state = stateOf(NvShengVo::Goddess);
    return state.type && (!state.knows(item) || state.timesOf(item) < limit);
}

// The rewards that the player gets when he has drawn from the money tree often enough.
std::vector<DrawReward> treeRewards() {
    const NvShengVo& state = stateOf(NvShengVo::Tree);
    const Value& rows = tierOf("back_yaoqianshu")["change"];
    std::vector<DrawReward> rewards;
    for (int i = 0; i < static_cast<int>(rows["award_item"].size()); ++i) {
        DrawReward reward{.cid = rows["award_item"][i].i(), .count = rows["award_num"][i].i(), .action = "领取"};
        int32_t neededDraws = rows["award_count"][i].i();
        reward.id = neededDraws;
        reward.take = claim<NvShengVo::Tree>;
        reward.needs = "摇满" + std::to_string(neededDraws) + "次";
        reward.progress = share(std::min(state.cinum, neededDraws), neededDraws);
        reward.state = yqsDuiboo(neededDraws) ? ActivityUtil::Claimable : ActivityUtil::Unreached;
        if (state.timesOf(neededDraws)) reward.state = ActivityUtil::Done;
        rewards.push_back(reward);
    }
    sortBy(rewards, [](const DrawReward& reward) { return ActivityUtil::placeOf(reward.state); });
    return rewards;
}
// The items for which the player can exchange the goddess's funds.
std::vector<DrawReward> goddessRewards() {
    const NvShengVo& state = stateOf(NvShengVo::Goddess);
    const Value& rows = tierOf("back_nvshen")["change"];
    std::vector<DrawReward> rewards;
    for (int i = 0; i < static_cast<int>(rows["change_item"].size()); ++i) {
        DrawReward reward{.cid = rows["change_item"][i].i(), .count = rows["change_num"][i].i(), .action = "兑换"};
        int32_t price = rows["sub_num"][i].i(), limit = rows["limit_num"][i].i(), times = state.timesOf(reward.cid);
        reward.id = reward.cid;
        reward.take = claim<NvShengVo::Goddess>;
        reward.needs = "需要福缘 " + std::to_string(price);
        reward.progress = "已兑换 " + share(times, limit);
        reward.state = zijinBoo(price) ? ActivityUtil::Claimable : ActivityUtil::Unreached;
        if (state.knows(reward.cid) && times >= limit) reward.state = ActivityUtil::Done;
        rewards.push_back(reward);
    }
    return rewards;
}

// The differences between the pages of the money tree and of the goddess.
struct BlessingKind {
    NvShengVo::Type type;
    const char *table, *drawsText, *drawText, *tenDrawsText;
    const char* waysKey;  // the list of ways to get tokens, see Prompts::showKuaiJie
    std::vector<DrawReward> (*rewards)();
};
constexpr BlessingKind kinds[] = {
    {NvShengVo::Tree, "back_yaoqianshu", "已摇次数 ", "摇一次", "摇十次", "yaoqianshu", treeRewards},
    {NvShengVo::Goddess, "back_nvshen", "祝福值 ", "祈福一次", "祈福十次", "nvshencifu", goddessRewards},
};

// The page of the money tree or of the goddess. The player pays for draws with tokens, and gets further rewards for
// many draws.
class BlessingView : public DrawPage {
public:
    explicit BlessingView(const BlessingKind& kind) : DrawPage(kind.type), kind_(kind) {
        addEvent(Events::return_god_money_info, [this](int32_t type) {
            if (type == kind_.type && scene()) updateState();
        });
        addEvent(Events::eqdata_update, [this] { build(); });
    }

private:
    void ask() const override { SendEvent(Events::send_nvsheng_yaoqianshu_info, static_cast<int32_t>(kind_.type)); }
    // Shows the prizes, what the player has reached, and what a draw costs.
    void build() override {
        const Value& tier = tierOf(kind_.table);
        const NvShengVo& state = stateOf(kind_.type);
        setAwaditem(prizes_, tier["show_item"], tier["show_itemnum"], false);  // a draw can bring items of any class
        int32_t token = tier["sub_one"][0].i(), drawsPerTreasure = tier["rate_award"].i("max_num");
        showFacts({kind_.drawsText + std::to_string(state.cinum), "持有" + countText(token, heldOf(token)),
                   kind_.type == NvShengVo::Goddess ? "福缘 " + std::to_string(state.zijin) : "",
                   drawsPerTreasure ? "每摇" + std::to_string(drawsPerTreasure) + "次必得珍品" : ""});
        showTreasures(tier["rate_award"]);
        showMarks(tier["zhufu"]);
        showButtons({{kind_.drawText, priceText(tier["sub_one"]), canPay(tier["sub_one"])},
                     {kind_.tenDrawsText, priceText(tier["sub_ten"]), false}});
        showDrawRewards(rewardList, kind_.rewards());
        showOwn(state.gerenlist);
    }
    static std::string countText(int32_t item, int64_t count) {
        return table("item")[item].s("name") + "x" + std::to_string(count);
    }
    // The tokens for a draw, and the points of blessing that it brings.
    static std::string priceText(const Value& price) {
        std::string text = countText(price[0].i(), price[1].i());
        int32_t blessing = price[2].i();
        if (blessing) text += "\n祝福+" + std::to_string(blessing);
        return text;
    }
    // The numbers of blessing points at which the goddess gives the player funds. The tree has none.
    void showMarks(const Value& marks) {
        showIf(!marks.isNull(), marksBox);
        for (size_t i = 0; i < markBox.size(); ++i) {
            auto row = static_cast<int64_t>(i);
            const Value &neededBlessing = marks["zhufu_num"][row], &funds = marks["award_num"][row];
            showIf(!neededBlessing.isNull(), *markBox[i]);
            blessingLabel[i]->text("祝福" + neededBlessing.s());
            fundsLabel[i]->text("福缘" + funds.s());
            showIf(stateOf(kind_.type).cinum >= neededBlessing.i(), *reachedImage[i]);
        }
    }
    // The tree's treasures, which come after a fixed number of draws. The goddess has none.
    void showTreasures(const Value& treasures) {
        showIf(!treasures.isNull(), treasures_);
        setAwaditem(treasures_, treasures["award_item"], treasures["award_num"], false);
        std::vector<int32_t> won;
        for (const ItemCount& item : stateOf(kind_.type).awarlist) won.push_back(item.cid);
        markItems(treasures_, won);
    }
    // The first button makes one draw, the second one ten.
    void draw(size_t button) override {
        const Value& price = priceOf(kind_.type, button);
        int32_t token = price[0].i();
        if (isItem(token) && !canPay(price)) offerTokens(token, price[1].i());
        else MyAlert({drawing, int32_t{kind_.type}, button});
    }
    static const Value& priceOf(int32_t type, size_t button) {
        const BlessingKind* kind = findIn(kinds, type, &BlessingKind::type);
        return tierOf(kind->table)[button ? "sub_ten" : "sub_one"];
    }
    // The question before a draw. There is none if the draw costs tokens and no money.
    static Asking drawing(int32_t type, size_t button) {
        const Value& price = priceOf(type, button);
        int32_t times = button ? 10 : 1;
        Order order{Events::send_god_money_chou, type, times};
        if (isItem(price[0].i())) return {.yes = order};
        constexpr int32_t askToPay = 215502;
        return paying(price, language(askToPay, Deal::sum, times), order);
    }
    // Tokens for the tree are sold in the mall. For the goddess a window shows several ways to get tokens.
    void offerTokens(int32_t token, int32_t count) const {
        bool isOffered = kind_.type == NvShengVo::Tree && offerMissing(token, count);
        if (!isOffered) Prompts::showKuaiJie(kind_.waysKey);
    }
    // The smallest ids stand for the currencies.
    static bool isItem(int32_t cid) {
        constexpr int32_t firstItem = 5;
        return cid >= firstItem;
    }

    const BlessingKind& kind_;
    BaseBoxpanel& treasures_ = treasuresBox.add<BaseBoxpanel>(3, 1, SlotLook{.offx = 24});
    BaseBoxpanel& prizes_ = prizesBox.add<BaseBoxpanel>(4, 2, SlotLook{.offx = 10, .offy = 14});
};
struct ActivityType14View : BlessingView {
    ActivityType14View() : BlessingView(kinds[1]) {}
};
struct ActivityType15View : BlessingView {
    ActivityType15View() : BlessingView(kinds[0]) {}
};

// Two small windows, which only scripts open: the items for the goddess's funds, and the prizes that players have won.
// A tap beside them closes them.
struct NvShengDuiHuanView : TapAway<nvshencifu_duihuanUI> {
    NvShengDuiHuanView() { redrawOn(Events::return_god_money_info, &NvShengDuiHuanView::redraw); }
    void opened() override { redraw(); }
    void redraw() { showDrawRewards(exchangeList, goddessRewards()); }
};
struct NvShengCiFuJiLuView : TapAway<nvshencifu_jiluUI> {
    int32_t type = NvShengVo::Goddess;  // or Tree
    NvShengCiFuJiLuView() {
        addEvent(Events::up_yijiejilu_data, [this] { showWins(allWinList, recordsOf(type)); });
    }
    void showdata(NvShengVo::Type shownType) {
        type = shownType;
        show();
        showWins(ownWinList, ownWins(stateOf(shownType).gerenlist));
        SendEvent(Events::send_god_money_alljilu);
    }
};
const Controller<BlessingControl> blessingControl;
const Registered<NvShengDuiHuanView, NvShengCiFuJiLuView> popups;
const Offer<&NvShengCiFuJiLuView::showdata> showWinners;

// The red dots of the tree and of the goddess.
bool hasTreeDot() { return isAnyDue(treeRewards()); }
bool isCiFuBoor() { return stateOf(NvShengVo::Goddess).type && canPay(tierOf("back_nvshen")["sub_one"]); }
bool hasGoddessDot() { return isAnyDue(goddessRewards()) || isCiFuBoor(); }

// For scripts.
struct Exchanged {
    int32_t itemid, duinum;
};
struct Milestone {
    int32_t nums, state;
};
// The record of a claimed reward of the tree, or of an item that the player has exchanged. Nothing if there is none.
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
    {"NvShengCiFuGanS.iscanDuiBoo", hasGoddessDot},
    {"NvShengCiFuGanS.isCiFuBoor", isCiFuBoor},
    {"NvShengCiFuGanS.zijinBoo", zijinBoo},
    {"NvShengCiFuGanS.cishuBoo", cishuBoo},
    {"NvShengCiFuGanS.cishuDuiObj", recordWith<Exchanged, NvShengVo::Goddess>},
    {"NvShengCiFuGanS.singleDuiboo",
     [](Value row) { return cishuBoo(row.i("itemid"), row.i("limitnum")) && zijinBoo(row.i("suntnum")); }},
    {"NvShengCiFuGanS.isYaoBoo", hasTreeDot},
    {"NvShengCiFuGanS.yqsDuiboo", yqsDuiboo},
    {"NvShengCiFuGanS.yqsduiSinle", recordWith<Milestone, NvShengVo::Tree>},
    {"NvShengCiFuGanS.isGouBoo", isWonFromTree},
    {"NvShengDuiHuanView.setDatas", [] { session<NvShengDuiHuanView>().show(); }},
};

const ActivityTab<ActivityType14View> goddess(NvShengVo::Goddess, ActivityUtil::isNew);
const ActivityTab<ActivityType15View> tree(NvShengVo::Tree);
const ActivityKind<ActivityType14View> goddessPage(63);
const ActivityKind<ActivityType15View> treePage(64);
const ActivityRule blessingRules[] = {ActivityRule(XinHuoDongGanS::NVShenCiFuId, hasGoddessDot),
                                      ActivityRule(XinHuoDongGanS::YAOQIANSHUId, hasTreeDot)};
// The state as a record for scripts; null until the server has sent it.
template <NvShengVo::Type type> ScriptValue stateForScripts() {
    if (!stateOf(type).type) return nullptr;
    ScriptValue record = toScript(stateOf(type));
    record.object()->set("dangwei", dangwei(type == NvShengVo::Tree ? "back_yaoqianshu" : "back_nvshen"));
    record.object()->set("alljilurr", toScript(recordsOf(type)));
    return record;
}

// Finds the reward that a script means. Its record comes from a table: that of the otherworld's treasure, of the
// goddess or of the tree. Each of these tables has another column for the server's number of the reward.
const ScriptShape<DrawReward> rewardShape(nullptr, [](const ScriptValue& given) -> DrawReward {
    Value row = toValue(given);
    bool isOfTreasure = !row["award_item"].isNull(), isOfGoddess = !row["suntnum"].isNull();
    const char* idColumn = "limitnum";
    if (isOfTreasure) idColumn = "index";
    else if (isOfGoddess) idColumn = "itemid";
    int32_t id = row.i(idColumn);
    for (const DrawReward& reward : isOfTreasure ? treasureRewards() : isOfGoddess ? goddessRewards() : treeRewards())
        if (reward.id == id) return reward;
    return {0, 0, "", "", "", ActivityUtil::Unreached, id, [](int32_t) {}};
});

// The rows for prizes in lists of scripts.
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

const OfferAs blessingsOnBlackboard[] = {{"GlobalVar.YaoQianS", Told{stateForScripts<NvShengVo::Tree>}},
                                         {"GlobalVar.Nvsheng", Told{stateForScripts<NvShengVo::Goddess>}}};

}  // namespace

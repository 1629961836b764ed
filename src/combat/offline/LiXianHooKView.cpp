#include "combat/offline/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "lixianjingyanUI.h"
#include "screens/GMControl.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ShuziGunDong.h"
#include "script/Offer.h"
#include "velm/anew.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/messages.h"

namespace {

constexpr int32_t longestShown = 43200;  // seconds

// The first that suits his level and his time away, or the last one.
const Value& rowFor(int32_t seconds) {
    const Value& rows = table("offline");
    std::vector<int32_t> ids = rowIds(rows);
    auto found = std::ranges::find_if(ids, [&](int32_t id) {
        const Value& row = rows[id];
        return seconds >= row.i("min_sec") && seconds <= row.i("max_sec") && row.i("base_level") <= myself().lvl;
    });
    return rows[found != ids.end() ? *found : ids.empty() ? 0 : ids.back()];
}

struct LiXianHookControl : BaseControl {
    LiXianHookControl() {
        reply(askOffline, [this](const OfflineHook& away) {
            std::vector<int32_t> ids = rowIds(table("offline"));
            const Value& first = table("offline")[ids.empty() ? 0 : ids[0]];
            if (first.isNull() || away.seconds < first.i("min_sec") || myself().lvl <= first.i("base_level")) return;
            last = away;
            offer();
        });
        reply(takeOfflineGains, [] {
            // For a player with two classes `hook` means that he still has to choose the first one.
            if (session<UserData>().funArr.size() < 2) myself().hook = 0;
        });
    }

    OfflineHook last{};

private:
    // Whoever hasn't taken it when the link is lost is told of it again.
    void offer() {
        if (UIopenManager::isOpen("offline") || !takeTurn(Turn::Offer, then(&LiXianHookControl::offer))) return;
        UIopenManager::Open({.type = "offline", .action = MenuParams::OPEN});
    }
};

// What the player has earned while he was away. He leaves it by taking it.
struct LiXianHooKView : lixianjingyanUI {
    ShuziGunDong &exp = digitsAt(clip_js), &heroExp = digitsAt(clip_yx), &money = digitsAt(clip_jb);
    BaseBoxpanel& items = add<BaseBoxpanel>(7, 1);

    ShuziGunDong& digitsAt(Clip& place) {
        auto& digits = add<ShuziGunDong>(place);
        digits.setPosition(place.x(), place.y());
        return digits;
    }

    LiXianHooKView() {
        items.setPosition(44, 254);
        ObjFilterUtil::showEffect(btn_chongzhi, true);
        for (Button* taking : {&btn_chongzhi, &guanbi}) click(*taking, [this] { close("closeThis"); });
    }
    void show() override {
        tell();
        lixianjingyanUI::show();
    }
    void opened() override {
        if (isShownAnew) tell();  // his level has risen
    }
    void tell() {
        OfflineHook away = session<LiXianHookControl>().last;
        if (auto* found = std::any_cast<ScriptValue>(&tag)) away.equips = fromScript<std::vector<int32_t>>(*found);
        const Value& row = rowFor(away.seconds);
        lab_time.text(DateUtil::getPeriodTimes(std::min(away.seconds, longestShown)));
        auto earned = [&](int32_t level) {
            return int64_t{std::max(0, level - row.i("base_level"))} * row.i("offline_exp");
        };
        const auto& heroes = myself().heroId;
        auto hero = std::ranges::find_if(heroes, [](const auto& hero) { return hero != nullptr; });
        int64_t his = hero == heroes.end() ? 0 : earned((*hero)->lvl);
        exp.creatStar(earned(myself().lvl), 200);
        heroExp.creatStar(his, 200);
        showIf(his > 0, heroExp, yxexp, yxjia);
        showRewards(row, away.equips);
    }
    void showRewards(const Value& row, const std::vector<int32_t>& equips) {
        constexpr int32_t coins = 4;
        std::vector<BaseBoxpanel::Item> shown;
        int64_t place = 0;
        money.chongzhi();
        for (const Value& cid : row["award_item"].items()) {
            int32_t count = row["award_num"][place++].i();
            if (cid.i() == coins) {
                money.creatStar(count, 200);
            } else if (auto item = MoreUtil::getVobycid(cid.i())) {
                item->counts = count;
                shown.push_back(item);
            }
        }
        for (int32_t cid : equips) shown.push_back(MoreUtil::getVobycid(cid));
        items.setData(shown);
        showIf(!shown.empty(), img_items);
        // Where there are no things, the window is lower.
        double foot = img_items.y() + (shown.empty() ? 0 : img_items.height());
        btn_chongzhi.y(foot + 12);
        height(foot + 98);
        di.height(foot + 98);
    }
    static void getHookAward() { Send(takeOfflineGains); }
    void close(const std::string& type) override {
        if (type != "closeThis" && type != "unseen") return;
        getHookAward();
        lixianjingyanUI::close(type);
    }
};

const Registered<LiXianHooKView> offline("offline");
const GMWord hook(
    "hook", [](const Value&) { UIopenManager::Open({"offline"}); }, GMOrder::OtherEditions);
const Controller<LiXianHookControl> liXianHookControl;
const OfferAs onBlackboard[] = {
    {"GlobalVar.hookTime", Told{[] { return session<LiXianHookControl>().last.seconds; }}},
    {"GlobalVar.hookTime=", [](int32_t seconds) { session<LiXianHookControl>().last.seconds = seconds; }}};
const Offer<&LiXianHooKView::getHookAward> hookAward("LiXianHookControl");

}  // namespace

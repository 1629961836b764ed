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

constexpr int32_t longestShown = 43200;  // seconds; the window shows at most twelve hours

// The row of the table "offline" with the rewards for so many seconds at the player's level. If none suits, it is the
// last row.
const Value& rowFor(int32_t seconds) {
    const Value& rows = table("offline");
    std::vector<int32_t> ids = rowIds(rows);
    for (int32_t id : ids) {
        const Value& row = rows[id];
        bool hasTime = seconds >= row.i("min_sec") && seconds <= row.i("max_sec");
        if (hasTime && row.i("base_level") <= myself().lvl) return row;
    }
    return rows[ids.empty() ? 0 : ids.back()];
}

// Asks the server after the login how long the player was away, and offers him his rewards if it was long enough.
struct LiXianHookControl : BaseControl {
    // The server says how long the player was away. Rewards are offered from a certain time and level on.
    LiXianHookControl() {
        reply(askOffline, [this](const OfflineHook& away) {
            std::vector<int32_t> ids = rowIds(table("offline"));
            const Value& first = table("offline")[ids.empty() ? 0 : ids[0]];
            bool hasRewards =
                !first.isNull() && away.seconds >= first.i("min_sec") && myself().lvl > first.i("base_level");
            if (!hasRewards) return;
            last = away;
            offer();
        });
        reply(takeOfflineGains, [] {
            // `hook` says that rewards wait for the player. If he has two classes it says something else: that he still
            // has to choose his main class. Then it stays.
            if (session<UserData>().funArr.size() < 2) myself().hook = 0;
        });
    }

    OfflineHook last{};  // how long the player was away, and the equipment that he has got

private:
    // Opens the window when nothing more urgent is on the screen. The server asks again after a lost connection if the
    // player hasn't taken the rewards yet.
    void offer() {
        if (UIopenManager::isOpen("offline") || !takeTurn(Turn::Offer, then(&LiXianHookControl::offer))) return;
        UIopenManager::Open({.type = "offline", .action = MenuParams::OPEN});
    }
};

// The window with the rewards for the time in which the player was offline. Closing it takes the rewards, too.
struct LiXianHooKView : lixianjingyanUI {
    ShuziGunDong &exp = digitsAt(expClip), &heroExp = digitsAt(heroExpClip), &money = digitsAt(moneyClip);
    BaseBoxpanel& items = add<BaseBoxpanel>(7, 1);
    static constexpr int countingTime = 200;  // milliseconds for which each digit runs

    ShuziGunDong& digitsAt(Clip& place) {
        auto& digits = add<ShuziGunDong>(place);
        digits.setPosition(place.x(), place.y());
        return digits;
    }

    LiXianHooKView() {
        items.setPosition(44, 254);
        ObjFilterUtil::showEffect(claimButton, true);
        for (Button* button : {&claimButton, &closeButton}) click(*button, [this] { close("closeThis"); });
    }
    void show() override {
        showAll();
        lixianjingyanUI::show();
    }
    // The window is filled again when the player's level has changed.
    void opened() override {
        if (isShownAnew) showAll();
    }
    // The experience for a role depends on its level. `row` is the one of the table "offline".
    static int64_t expFor(const Value& row, int32_t level) {
        int32_t countedLevels = std::max(0, level - row.i("base_level"));
        return int64_t{countedLevels} * row.i("offline_exp");
    }
    // Shows the time in which the player was away, and his rewards for it.
    void showAll() {
        OfflineHook away = session<LiXianHookControl>().last;
        // A script that opens the window can give it another list of equipment.
        if (auto* list = std::any_cast<ScriptValue>(&tag)) away.equips = fromScript<std::vector<int32_t>>(*list);
        const Value& row = rowFor(away.seconds);
        timeLabel.text(DateUtil::getPeriodTimes(std::min(away.seconds, longestShown)));
        const auto& heroes = myself().heroId;
        auto hero = std::ranges::find_if(heroes, [](const auto& hero) { return hero != nullptr; });
        int64_t expOfHero = hero == heroes.end() ? 0 : expFor(row, (*hero)->lvl);
        // The digits run until they show the number.
        exp.creatStar(expFor(row, myself().lvl), countingTime);
        heroExp.creatStar(expOfHero, countingTime);
        showIf(expOfHero > 0, heroExp, heroExpCaption, heroIcon);
        showRewards(row, away.equips);
    }
    // Shows the money and the items of the row, and the equipment that the player has got.
    void showRewards(const Value& row, const std::vector<int32_t>& equips) {
        constexpr int32_t coins = 4;
        std::vector<BaseBoxpanel::Item> rewards;
        int64_t column = 0;
        money.chongzhi();
        for (const Value& cid : row["award_item"].items()) {
            int32_t count = row["award_num"][column].i();
            ++column;
            if (cid.i() == coins) {
                money.creatStar(count, countingTime);
            } else if (auto item = MoreUtil::getVobycid(cid.i())) {
                item->counts = count;
                rewards.push_back(item);
            }
        }
        for (int32_t cid : equips) rewards.push_back(MoreUtil::getVobycid(cid));
        items.setData(rewards);
        layOut(!rewards.empty());
    }
    // Arranges the window. If the player has got no items, their part of the window is hidden and the window is lower.
    void layOut(bool hasItems) {
        constexpr double gap = 12, buttonArea = 98;  // pixels
        showIf(hasItems, itemsImage);
        double bottom = itemsImage.y() + (hasItems ? itemsImage.height() : 0);
        claimButton.y(bottom + gap);
        height(bottom + buttonArea);
        backgroundImage.height(bottom + buttonArea);
    }
    static void getHookAward() { Send(takeOfflineGains); }
    // Other windows can't close this one, because the player would lose sight of his rewards.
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

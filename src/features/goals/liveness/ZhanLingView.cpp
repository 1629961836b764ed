#include "features/goals/liveness/events.h"
#include "features/goals/liveness/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Period.h"
#include "screens/Deal.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/updates.h"
#include "zhanling_mfUI.h"
#include "zhanlingUI.h"

namespace {

constexpr int32_t needsPrivilege = 215246;  // the text for a player who can't take the second rewards yet

// The player's battle pass (战令). It has levels, for which the player collects experience. Each level has a reward for
// every player, and a second one for players who have unlocked the second rewards.
class ZhanLingControl : public BaseControl {
public:
    enum Award { Claimable = 1, OutOfReach, Claimed };

    // Sends the player's purchases and claims to the server, and keeps the state of his battle pass.
    ZhanLingControl() {
        // The player buys levels of the pass. Then the client asks for the new level.
        addEvent(Events::s_zhangling_buytime, [this] {
            con.Send(buyBattlePass);
            ask();
        });
        addEvent(Events::s_zhanglingallinfo, &ZhanLingControl::ask);
        // The player claims rewards. The server may give only a part of them, when the bag is full. So the client asks
        // for the new state.
        addEvent(Events::s_zhanlingaward, [this](int32_t type, std::optional<int32_t> level) {
            con.Send(claimFromPass, PassClaim{type, level.value_or(0)});
            ask();
        });
        reply(askBattlePass, *this, &ZhanLingControl::stateCame);
        reply(claimFromPass, [] {
            SendEvent(Events::r_zhanlingaward);
            reportDots();
        });
    }
    void start() override { ask(); }
    void ask() { con.Send(askBattlePass); }

    // The levels of this season.
    static const Value& rows() { return Period::rows(table("fighting_exp"), DateUtil::Mydays()); }
    Award award(int level, bool isSecond = false) const {
        const auto& claimedLevels = isSecond ? pass.cqarr : pass.yzarr;
        if (has(claimedLevels, level)) return Claimed;
        bool isReached = static_cast<double>(pass.exp) >= rows()[level].d("exp");
        return isReached ? Claimable : OutOfReach;
    }
    bool hasClaimable(bool isSecond) const {
        for (int level = 0; level < static_cast<int>(rows().size()); ++level)
            if (award(level, isSecond) == Claimable) return true;
        return false;
    }
    // Whether the player has unlocked the second rewards.
    bool isUnlocked() const { return pass.opstate > 0; }
    void changeExp(int64_t exp, int32_t opstate) {
        pass.exp = exp;
        pass.opstate = opstate;
        SendEvent(Events::r_zhanglingallinfo);
        reportDots();
    }

    PassState pass{};

private:
    void stateCame(const PassState& state) {
        pass = state;
        SendEvent(Events::r_zhanglingallinfo);
        reportDots();
    }
    // Tells the buttons to update their red dots.
    static void reportDots() {
        SendEvent(Events::uprichanghuodong_gantan);
        SendEvent(Events::upzhanling_gantan);
    }
};

// The messages about fights also report other values, each under a number. This one is the experience of the battle
// pass.
constexpr int32_t passExperience = 36;
const OnFight experience(passExperience, [](PlayerData&, int32_t, int32_t, int32_t opstate, int64_t exp) {
    session<ZhanLingControl>().changeExp(exp, opstate);
});

template <bool isSecond> bool canClaim() { return session<ZhanLingControl>().hasClaimable(isSecond); }
bool canClaimAny() { return canClaim<false>() || canClaim<true>(); }
constexpr int passTab = 3;
const RedDot passWaits("huoyuedu", passTab, canClaimAny);
const Controller<ZhanLingControl> zhanLingControl;

const OfferAs passRules[] = {
    {"ZhanLingControl.getZlArrId", &ZhanLingControl::rows},
    {"ZhanLingControl.MoneyObj", []() -> Value { return table("fighting_exp")[1][0]; }},
    {"ZhanLingControl.yongzheBoo", canClaim<false>},
    {"ZhanLingControl.isYzBoo", Told{canClaim<false>}},
    {"ZhanLingControl.ChuanQBoo", canClaim<true>},
    {"ZhanLingControl.isChBoo", Told{canClaim<true>}},
    {"ZhanLingControl.zhanLinBoo", canClaimAny},
    {"ZhanLingControl.changeExp",
     [](int64_t exp) {
         auto& control = session<ZhanLingControl>();
         control.changeExp(exp, control.pass.opstate);
     }},
    {"ZhanLingControl.zhanlingTishi", Told{canClaimAny}},
};

// A level of the pass with the states of its two rewards.
struct PassLevel {
    Value row;
    int level;                           // the first one is 0
    ZhanLingControl::Award ling, ling2;  // the first and the second reward; scripts know these names
};

class ZhanLingItemMF : public zhanling_mfUI {
public:
    ZhanLingItemMF() { click(claimButton, &ZhanLingItemMF::claim); }
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        zhanling_mfUI::dataSource(record);
        auto state = [&](const char* name) { return static_cast<ZhanLingControl::Award>(record.i(name)); };
        dataSource(PassLevel{record["data"], record.i("sort"), state("ling"), state("ling2")});
    }
    void dataSource(const PassLevel& level) {
        using enum ZhanLingControl::Award;
        const Value& row = level.row;
        shown_ = level;
        levelLabel.text(std::to_string(level.level + 1) + "级");
        showReward(firstSlot, row["brave_award_item"], row["brave_award_item_num"], level.ling);
        showReward(secondSlot, row["legend_award_item"], row["legend_award_item_num"], level.ling2);
        bool isClaimable = level.ling == Claimable || level.ling2 == Claimable;
        showIf(isClaimable, claimButton);
        ObjFilterUtil::showEffect(claimButton, isClaimable);
        showIf(level.ling == Claimed && level.ling2 == Claimed, claimedLabel);
    }

private:
    // A tick marks a reward that the player has taken.
    static void showReward(Basebox& slot, const Value& items, const Value& counts, ZhanLingControl::Award state) {
        slot.show(items[0].i(), counts[0].d(1));
        if (state == ZhanLingControl::Claimed) slot.itemSelect(true);
    }
    // Claims the rewards of the level. If only the second one is left and the player hasn't unlocked it, a text tells
    // him so.
    void claim() {
        bool canClaim = shown_.ling == ZhanLingControl::Claimable || session<ZhanLingControl>().isUnlocked();
        if (canClaim) SendEvent(Events::s_zhanlingaward, PassClaim::Row, shown_.level);
        else alertLanguage(needsPrivilege);
    }

    PassLevel shown_{};
};

// The fourth tab of the liveness window: the battle pass.
class ZhanLingView : public zhanlingUI {
public:
    ZhanLingView() {
        // After a claim the list scrolls to the next level with a reward. It waits a moment, so that the server can
        // send the new state first.
        constexpr int timeForAnswer = 200;  // in milliseconds
        click(claimAllButton, &ZhanLingView::claimAll);
        click(buyButton, &ZhanLingView::buy);
        redrawOn(Events::r_zhanglingallinfo, &ZhanLingView::showLevels);
        addEvent(Events::r_zhanlingaward, [this] { doOnce(timeForAnswer, &ZhanLingView::scrollToNext); });
    }
    void dataSource(const Value&) override {
        SendEvent(Events::s_zhanglingallinfo);
        showLevels();
        scrollToNext();
    }

private:
    void scrollToNext() { levelList.scrollTo(nextLevel()); }
    void showLevels() {
        std::vector<PassLevel> levels;
        for (const Value& row : ZhanLingControl::rows().items()) {
            int level = static_cast<int>(levels.size());
            levels.push_back({row, level, control_.award(level), control_.award(level, true)});
        }
        levelList.array<ZhanLingItemMF>(std::move(levels));
        timeLeft_.start(Period::left(Period::length(ZhanLingControl::rows())));
        showLevel();
        showTier();
    }
    void showTier() {
        constexpr int32_t tierHints = 216335;  // a text for each tier
        bool isUnlocked = control_.isUnlocked();
        showIf(isUnlocked, secondTierLabel);
        showIf(!isUnlocked, firstTierLabel);
        secondRewardsLabel.gray(!isUnlocked);
        tierHint.text(languageList(tierHints, isUnlocked));
    }
    // The index of the level to which the list scrolls: the first one with a second reward that the player can take. If
    // there is none, it is the first one whose first reward he hasn't taken.
    int nextLevel() const {
        auto find = [this](auto holds) {
            for (int level = 0; level < levelList.length(); ++level)
                if (holds(*levelList.getItem<PassLevel>(level))) return level;
            return -1;
        };
        int second = find([](const PassLevel& level) { return level.ling2 == ZhanLingControl::Claimable; });
        if (control_.isUnlocked() && second >= 0) return second;
        int first = find([](const PassLevel& level) { return level.ling != ZhanLingControl::Claimed; });
        return std::max(0, first);
    }
    // Shows the player's level, his experience for the next one, and the price for buying levels. At the highest level
    // the bar is full, and there is no price.
    void showLevel() {
        const Value& rows = ZhanLingControl::rows();
        int level = Period::reached(rows, control_.pass.exp);  // 0 before the first level
        const Value& next = rows[level];                       // the row of the next level, or null at the highest one
        bool isHighest = level == static_cast<int>(rows.size());
        level_.text(std::to_string(level));
        double levelBegin = level ? rows[level - 1].d("exp") : 0, levelEnd = next.d("exp");
        double progress = std::max(0., static_cast<double>(control_.pass.exp) - levelBegin);
        double needed = levelEnd - levelBegin;
        if (isHighest) experienceLabel.text("Max");
        else experienceLabel.fillIn(progress, needed);
        experienceBar.value(isHighest ? 1 : progress / needed);
        showIf(!isHighest, priceLabel);
        priceLabel.text(MoneyUtil::getMoneyStr(price(next), MoneyUtil::Yuanbao));
    }
    // The price for buying levels, which rises with each purchase. `row` is the row of the player's next level.
    static int32_t price(const Value& row) {
        return Period::price(row["buygold"], session<ZhanLingControl>().pass.buynum);
    }

    void claimAll() {
        constexpr int32_t nothingToClaim = -2809;
        bool hasFirst = control_.hasClaimable(false), hasSecond = control_.hasClaimable(true);
        if (!hasFirst && !hasSecond) AlertCode(nothingToClaim);
        else if (hasFirst || control_.isUnlocked()) SendEvent(Events::s_zhanlingaward, PassClaim::All, std::nullopt);
        else alertLanguage(needsPrivilege);
    }
    void buy() { MyAlert(buying); }
    // The question before the player buys levels. A player with the highest level isn't asked, but told that he has it.
    static Asking buying() {
        constexpr int32_t askToBuyLevels = 215193, isHighestLevel = 215194;
        const Value& rows = ZhanLingControl::rows();
        int32_t level = Period::reached(rows, session<ZhanLingControl>().pass.exp);
        auto highest = static_cast<int32_t>(rows.size());
        if (level >= highest) {
            alertLanguage(isHighestLevel);
            return Asking();
        }
        int32_t levelsPerPurchase = rows[level].i("buylvl");
        int32_t levelsToBuy = std::min(highest - level, levelsPerPurchase);
        return paying({MoneyUtil::Yuanbao, price(rows[level])}, language(askToBuyLevels, Deal::sum, levelsToBuy),
                      Events::s_zhangling_buytime);
    }

    ZhanLingControl& control_ = session<ZhanLingControl>();
    ClipText& level_ = addOver<ClipText>(levelPlace);
    Countdown timeLeft_{timeLabel, DateUtil::getPeriodTimes_b};
};

const Registered<ZhanLingView> zhanLingView;
const OfferAs onBlackboard("GlobalVar.ZhanObj", &ZhanLingControl::pass);

}  // namespace

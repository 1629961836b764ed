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

constexpr int32_t privilegeText = 215246;  // for second awards

// The battle pass: levels that come with its own experience, each with an award for all and one for those who have
// the second tier.
class ZhanLingControl : public BaseControl {
public:
    enum Award { Claimable = 1, OutOfReach, Claimed };

    ZhanLingControl() {
        addEvent(Events::s_zhangling_buytime, [this] {
            con.Send(buyBattlePass);
            ask();  // for the next price
        });
        addEvent(Events::s_zhanglingallinfo, &ZhanLingControl::ask);
        addEvent(Events::s_zhanlingaward, [this](int32_t type, std::optional<int32_t> level) {
            con.Send(claimFromPass, PassClaim{type, level.value_or(0)});
            ask();  // how much there was room for, the server knows
        });
        reply(askBattlePass, *this, &ZhanLingControl::cameAll);
        reply(claimFromPass, [] {
            SendEvent(Events::r_zhanlingaward);
            tell();
        });
    }
    void start() override { ask(); }
    void ask() { con.Send(askBattlePass); }

    // The levels of this season.
    static const Value& rows() { return Period::rows(table("fighting_exp"), DateUtil::Mydays()); }
    Award award(int level, bool isSecond = false) const {
        if (has(isSecond ? now.cqarr : now.yzarr, level)) return Claimed;
        return static_cast<double>(now.exp) >= rows()[level].d("exp") ? Claimable : OutOfReach;
    }
    bool anyDue(bool isSecond) const {
        for (int level = 0; level < static_cast<int>(rows().size()); ++level)
            if (award(level, isSecond) == Claimable) return true;
        return false;
    }
    bool isUnlocked() const { return now.opstate > 0; }
    void changeExp(int64_t exp, int32_t opstate) {
        now.exp = exp;
        now.opstate = opstate;
        SendEvent(Events::r_zhanglingallinfo);
        tell();
    }

    PassState now{};

private:
    void cameAll(const PassState& state) {
        now = state;
        SendEvent(Events::r_zhanglingallinfo);
        tell();
    }
    static void tell() {
        SendEvent(Events::uprichanghuodong_gantan);
        SendEvent(Events::upzhanling_gantan);
    }
};

const OnFight experience(36, [](PlayerData&, int32_t, int32_t, int32_t opstate, int64_t exp) {
    session<ZhanLingControl>().changeExp(exp, opstate);
});

template <bool isSecond> bool isDue() { return session<ZhanLingControl>().anyDue(isSecond); }
bool anythingDue() { return isDue<false>() || isDue<true>(); }
const RedDot waits("huoyuedu", 3, anythingDue);
const Controller<ZhanLingControl> zhanLingControl;

const OfferAs passRules[] = {
    {"ZhanLingControl.getZlArrId", &ZhanLingControl::rows},
    {"ZhanLingControl.MoneyObj", []() -> Value { return table("fighting_exp")[1][0]; }},
    {"ZhanLingControl.yongzheBoo", isDue<false>},
    {"ZhanLingControl.isYzBoo", Told{isDue<false>}},
    {"ZhanLingControl.ChuanQBoo", isDue<true>},
    {"ZhanLingControl.isChBoo", Told{isDue<true>}},
    {"ZhanLingControl.zhanLinBoo", anythingDue},
    {"ZhanLingControl.changeExp",
     [](int64_t exp) {
         auto& control = session<ZhanLingControl>();
         control.changeExp(exp, control.now.opstate);
     }},
    {"ZhanLingControl.zhanlingTishi", Told{anythingDue}},
};

struct PassLevel {
    Value row;
    int level;
    ZhanLingControl::Award ling, ling2;
};

class ZhanLingItemMF : public zhanling_mfUI {
public:
    ZhanLingItemMF() { click(btn_lq, &ZhanLingItemMF::claim); }
    void dataSource(const Value& told) override {
        zhanling_mfUI::dataSource(told);
        auto award = [&](const char* name) { return static_cast<ZhanLingControl::Award>(told.i(name)); };
        dataSource(PassLevel{told["data"], told.i("sort"), award("ling"), award("ling2")});
    }
    void dataSource(const PassLevel& level) {
        using enum ZhanLingControl::Award;
        shown_ = level;
        lab_dj.text(std::to_string(level.level + 1) + "级");
        show(item1, level.row["brave_award_item"], level.row["brave_award_item_num"], level.ling);
        show(item2, level.row["legend_award_item"], level.row["legend_award_item_num"], level.ling2);
        bool isDue = level.ling == Claimable || level.ling2 == Claimable;
        showIf(isDue, btn_lq);
        ObjFilterUtil::showEffect(btn_lq, isDue);
        showIf(level.ling == Claimed && level.ling2 == Claimed, yilingqu);
    }

private:
    static void show(Basebox& slot, const Value& items, const Value& counts, ZhanLingControl::Award award) {
        slot.show(items[0].i(), counts[0].d(1));
        if (award == ZhanLingControl::Claimed) slot.itemSelect(true);
    }
    void claim() {
        auto& control = session<ZhanLingControl>();
        if (shown_.ling == ZhanLingControl::Claimable || control.isUnlocked())
            SendEvent(Events::s_zhanlingaward, PassClaim::Row, shown_.level);
        else alertLanguage(privilegeText);
    }

    PassLevel shown_{};
};

// A tab of the liveness window.
class ZhanLingView : public zhanlingUI {
public:
    ZhanLingView() {
        click(btn_peiyan, &ZhanLingView::claimAll);
        click(btn_gmdj, &ZhanLingView::buy);
        redrawOn(Events::r_zhanglingallinfo, &ZhanLingView::upreAllDates);
        addEvent(Events::r_zhanlingaward, [this] { doOnce(untilTold, &ZhanLingView::goOn); });
    }
    void dataSource(const Value&) override {
        SendEvent(Events::s_zhanglingallinfo);
        upreAllDates();
        goOn();
    }

private:
    static constexpr int untilTold = 200;  // what is left behind a claim

    // Where something can be taken, or else what comes next.
    void goOn() { list_mf.scrollTo(firstOpen()); }
    void upreAllDates() {
        std::vector<PassLevel> levels;
        for (const Value& row : ZhanLingControl::rows().items()) {
            int level = static_cast<int>(levels.size());
            levels.push_back({row, level, control_.award(level), control_.award(level, true)});
        }
        list_mf.array<ZhanLingItemMF>(std::move(levels));
        left_.start(Period::left(Period::length(ZhanLingControl::rows())));
        showLevel();
        showIf(control_.isUnlocked(), chuanqi);
        showIf(!control_.isUnlocked(), yongzhe);
        chuanqizl.gray(!control_.isUnlocked());
        lab_sm.text(languageList(216335, control_.isUnlocked()));
    }
    int firstOpen() const {
        auto find = [this](auto holds) {
            for (int level = 0; level < list_mf.length(); ++level)
                if (holds(*list_mf.getItem<PassLevel>(level))) return level;
            return -1;
        };
        int second = find([](const PassLevel& level) { return level.ling2 == ZhanLingControl::Claimable; });
        if (control_.isUnlocked() && second >= 0) return second;
        return std::max(0, find([](const PassLevel& level) { return level.ling != ZhanLingControl::Claimed; }));
    }
    void showLevel() {
        const Value& rows = ZhanLingControl::rows();
        int level = Period::reached(rows, control_.now.exp);
        bool isTop = level == static_cast<int>(rows.size());
        level_.text(std::to_string(level));
        double from = level ? rows[level - 1].d("exp") : 0, to = rows[level].d("exp");
        double done = std::max(0., static_cast<double>(control_.now.exp) - from);
        isTop ? lab_sh.text("Max") : lab_sh.fillIn(done, to - from);
        pro_exp.value(isTop ? 1 : done / (to - from));
        showIf(!isTop, number_1);
        number_1.text(MoneyUtil::getMoneyStr(price(rows[level]), MoneyUtil::Yuanbao));
    }
    static int32_t price(const Value& row) {
        return Period::price(row["buygold"], session<ZhanLingControl>().now.buynum);
    }

    void claimAll() {
        bool isDue = control_.anyDue(false), isSecondDue = control_.anyDue(true);
        if (!isDue && !isSecondDue) AlertCode(-2809);
        else if (isDue || control_.isUnlocked()) SendEvent(Events::s_zhanlingaward, PassClaim::All, std::nullopt);
        else alertLanguage(privilegeText);
    }
    void buy() {
        MyAlert([]() -> Asking {
            const Value& rows = ZhanLingControl::rows();
            int32_t level = Period::reached(rows, session<ZhanLingControl>().now.exp);
            auto most = static_cast<int32_t>(rows.size());
            if (level >= most) {
                alertLanguage(215194);
                return Asking();
            }
            return paying({MoneyUtil::Yuanbao, price(rows[level])},
                          language(215193, Deal::sum, std::min(most - level, rows[level].i("buylvl"))),
                          Events::s_zhangling_buytime);
        });
    }

    ZhanLingControl& control_ = session<ZhanLingControl>();
    ClipText& level_ = addOver<ClipText>(clip_dj);
    Countdown left_{yb_lab2, DateUtil::getPeriodTimes_b};
};

const Registered<ZhanLingView> zhanLingView;
const OfferAs onBlackboard("GlobalVar.ZhanObj", &ZhanLingControl::now);

}  // namespace

#include "base/lists.h"
#include "bossshoulie_listUI.h"
#include "bossshoulieUI.h"
#include "features/opsactivities/bosses/events.h"
#include "features/opsactivities/bosses/messages.h"
#include "features/opsactivities/window/HostedPage.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/XinHuoDongGanS.h"
#include "net/ScriptRows.h"
#include "screens/hooks.h"
#include "screens/panels/events.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

using All = XinHuoDongGanS;

int32_t& entryOf(std::vector<BossRow>& rows, int32_t index) {
    for (BossRow& row : rows)
        if (row.index == index) return row.value;
    return rows.emplace_back(BossRow{index, 0}).value;
}

// What bosses leave is handed in for rewards. That brings points as well, and they open chests.
struct BossHunt : BaseControl {
    enum Chest { Closed, Claimable, Claimed };
    XinBosslieVo BossShouLie;

    BossHunt() {
        follow(*this, runs).tell([this](bool) { start(); });
        addEvent(Events::send_bosssing_award, [this](int32_t item, int32_t) { con.Send(handInForHunt, item); });
        addEvent(Events::send_bossboxs_award,
                 [this](int32_t, int32_t threshold) { con.Send(openHuntChest, threshold); });
        reply(askBossHunt, [this](const XinBosslieVo& now) {
            BossShouLie = now;
            changed(Events::re_bossshoulie_info);
        });
        reply(handInForHunt, [this](Asked<int32_t> item) {
            BossShouLie.allnum += handedInFor(item);
            ++entryOf(BossShouLie.exchanged, item);
            changed(Events::re_bosssing_award);
        });
        reply(openHuntChest, [this](Asked<int32_t> threshold) {
            entryOf(BossShouLie.boxes, threshold) = 1;
            changed(Events::re_bossboxs_award);
        });
        refused({handInForHunt, openHuntChest}, [this] { start(); });
    }
    void start() override {
        if (runs()) con.Send(askBossHunt);
    }
    static bool runs() {
        const auto& all = session<All>();
        return session<ActivityControlS>().find(ActivityVO::BossHunt) || all.ActivityHave(All::BossShouLieId) ||
               all.ActivityHave(All::BossShouLieId2);
    }
    // Dots of both windows that show it follow.
    static void changed(EventOf<> event) {
        tellHosts(event, {All::BossShouLieId, All::BossShouLieId2});
        SendEvent(Events::return_xinhuodonglist);
    }

    const Value& getBossShouLie() const { return table("exchange_award")[BossShouLie.tier]; }
    int32_t handedInFor(int32_t item) const {
        const Value& tier = getBossShouLie();
        for (int32_t row = 0; row < static_cast<int32_t>(tier["item_id"].size()); ++row)
            if (tier["item_id"][row].i() == item) return tier["sub_num"][row].i();
        return 0;
    }
    Chest chest(int32_t threshold) const {
        if (BossShouLie.allnum < threshold) return Closed;
        return valueOf(BossShouLie.boxes, threshold) == 1 ? Claimed : Claimable;
    }
    int32_t left(int32_t row) const {
        const Value& tier = getBossShouLie();
        return std::max(0, tier["day_count"][row].i() - valueOf(BossShouLie.exchanged, tier["item_id"][row].i()));
    }
    bool canExchange(int32_t row) const {
        const Value& tier = getBossShouLie();
        return left(row) && held(row) >= tier["sub_num"][row].i();
    }
    int64_t held(int32_t row) const { return heldOf(getBossShouLie()["sub_item"][row].i()); }
    bool BossShouListItemBoo() const {
        for (int32_t row = 0; row < static_cast<int32_t>(getBossShouLie()["item_id"].size()); ++row)
            if (canExchange(row)) return true;
        return false;
    }
    bool BossShouBoxsBoo() const {
        return any(getBossShouLie()["max_num"].items(),
                   [this](const Value& one) { return chest(one.i()) == Claimable; });
    }
    bool BossShowLieBoo() const { return BossShouListItemBoo() || BossShouBoxsBoo(); }
};
BossHunt& hunt() { return session<BossHunt>(); }

struct XinBossShoulieListItem : bossshoulie_listUI {
    int32_t row = 0;

    XinBossShoulieListItem() {
        click(btn_duihuan, [this] {
            const Value& tier = hunt().getBossShouLie();
            SendEvent(Events::send_bosssing_award, tier["item_id"][row].i(), tier["sub_num"][row].i());
        });
    }
    void dataSource(const int32_t& shown) {
        row = shown;
        const Value& tier = hunt().getBossShouLie();
        int32_t item = tier["item_id"][row].i();
        int32_t needed = tier["sub_num"][row].i();
        item1.show(item, tier["item_num"][row].i());
        lab_wupin.text(table("item")[item].s("name"));
        item_sy.fillIn(hunt().left(row));
        showShare(lab_bx, hunt().held(row), needed);
        btn_duihuan.disabled(!hunt().canExchange(row));
    }
};

class XinBossShouLeiView : public HostedPage<bossshoulieUI> {
public:
    XinBossShouLeiView() {
        for (int64_t i = 0; i < std::ssize(clip_bx); ++i) {
            const Clip& chest = *clip_bx[static_cast<size_t>(i)];
            glows_.push_back(UIeffadd::addEffect(chest.x() + 40, chest.y() + 40, "baoxiang", this));
            click(*clip_bx[static_cast<size_t>(i)], [this, i] { tapped(i); });
        }
        addEvent({Events::re_bossshoulie_info, Events::re_bosssing_award, Events::re_bossboxs_award},
                 &XinBossShouLeiView::UpShouLieDate);
        addEvent(Events::eqdata_update, &XinBossShouLeiView::UpShouLieDate);
    }
    void addedToStage() override { hunt().start(); }
    void clears() override {
        for (Image* mark : xuanzhong) mark->visible(false);
    }

private:
    void build() override {
        std::vector<int32_t> rows;
        while (rows.size() < hunt().getBossShouLie()["item_id"].size())
            rows.push_back(static_cast<int32_t>(rows.size()));
        list_item.array<XinBossShoulieListItem>(std::move(rows));
        showChests();
    }
    void UpShouLieDate() {
        if (scene()) build();
    }
    void showChests() {
        lab_jifen.fillIn(hunt().BossShouLie.allnum);
        for (size_t i = 0; i < clip_bx.size(); ++i) showChest(i);
    }
    void showChest(size_t place) {
        constexpr int32_t claim = 17006, claimed = 10217;
        bool isThere = place < hunt().getBossShouLie()["max_num"].size();
        showIf(isThere, *clip_bx[place], *lab_bx[place]);
        if (!isThere) {
            if (place) jindutiao_VIP[place - 1]->visible(false);
            return glows_[place]->visible(false);
        }
        int32_t threshold = thresholdOf(place);
        BossHunt::Chest state = hunt().chest(threshold);
        clip_bx[place]->index(state == BossHunt::Claimed);
        glows_[place]->visible(state == BossHunt::Claimable);
        if (place) jindutiao_VIP[place - 1]->visible(state != BossHunt::Closed);
        UILabel& label = *lab_bx[place];
        if (state == BossHunt::Closed) {
            label.text(std::to_string(threshold));
            label.color(normal_);
        }
        if (state == BossHunt::Claimable) {
            label.text(language(claim));
            label.color(Color::GREEN);
        }
        if (state == BossHunt::Claimed) {
            label.text(language(claimed));
            label.color(Color::GRAY);
        }
    }
    static int32_t thresholdOf(size_t place) {
        return hunt().getBossShouLie()["max_num"][static_cast<int64_t>(place)].i();
    }
    // One that is closed or empty shows what it is about.
    void tapped(int64_t place) {
        clears();
        xuanzhong[static_cast<size_t>(place)]->visible(true);
        int32_t threshold = thresholdOf(static_cast<size_t>(place));
        int32_t item = hunt().getBossShouLie()["award_item"][place].i();
        if (hunt().chest(threshold) == BossHunt::Claimable)
            return SendEvent(Events::send_bossboxs_award, item, threshold);
        Hooks::showTips(MoreUtil::getVobycid(item), false, "");
    }

    const uint32_t normal_ = lab_bx1.color();
    std::vector<std::shared_ptr<GameClip2D>> glows_;
};

bool huntWaits() { return hunt().BossShowLieBoo(); }

const Controller<BossHunt> bossHunt;
const ActivityTab<XinBossShouLeiView> huntTab(ActivityVO::BossHunt, [](const ActivityVO&) { return huntWaits(); });
const ActivityKind<XinBossShouLeiView> huntPage(44);
const ActivityRule huntRules[] = {ActivityRule(All::BossShouLieId, huntWaits),
                                  ActivityRule(All::BossShouLieId2, huntWaits)};

// For scripts.
const OfferRow<XinBossShoulieListItem> huntRow([](const Value& told) {
    return indexOf(hunt().getBossShouLie()["item_id"].items(), told.i("itemId"),
                   [](const Value& one) { return one.i(); });
});
const Offer<&BossHunt::getBossShouLie, &BossHunt::BossShowLieBoo, &BossHunt::BossShouListItemBoo,
            &BossHunt::BossShouBoxsBoo>
    huntForScripts("XinHuoDongGanS");
const OfferAs huntRows[] = {
    {"XinHuoDongGanS.send_showLie", &BossHunt::start},
    {"XinHuoDongCotrol.bosslieDang", Told{[] { return hunt().BossShouLie.tier; }}},
};
const ScriptCommand huntEvent("send_bossshoulie_info", askBossHunt);
const ScriptEvent<> hosts[] = {ScriptEvent<>("re_bossshoulie_info2"), ScriptEvent<>("re_bossshoulie_info2_hefu"),
                               ScriptEvent<>("re_bosssing_award2"),   ScriptEvent<>("re_bosssing_award2_hefu"),
                               ScriptEvent<>("re_bossboxs_award2"),   ScriptEvent<>("re_bossboxs_award2_hefu")};
const Offer<&BossHunt::BossShouLie> onBlackboard("GlobalVar");

}  // namespace

Value XinBosslieVo::make() const {
    auto column = [](const std::vector<BossRow>& rows, int32_t BossRow::*field) {
        Value list = Value::list();
        for (const BossRow& row : rows) list.push(row.*field);
        return list;
    };
    return Value::object({{"allnum", allnum},
                          {"boxId", column(boxes, &BossRow::index)},
                          {"boxstate", column(boxes, &BossRow::value)},
                          {"listId", column(exchanged, &BossRow::index)},
                          {"listNum", column(exchanged, &BossRow::value)}});
}

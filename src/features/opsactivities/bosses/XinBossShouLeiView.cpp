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

// The value of the row with this index. A missing row is added with the value 0.
int32_t& entryOf(std::vector<BossRow>& rows, int32_t index) {
    for (BossRow& row : rows)
        if (row.index == index) return row.value;
    return rows.emplace_back(BossRow{index, 0}).value;
}

// Keeps the state of the boss hunt. The player exchanges the trophies of bosses for rewards and gets a point for each
// trophy. The points open chests.
struct BossHunt : BaseControl {
    enum Chest { Closed, Claimable, Claimed };
    XinBosslieVo BossShouLie;

    BossHunt() {
        follow(*this, runs).tell([this](bool) { start(); });
        // Orders of the page and of scripts: exchange trophies, and open a chest.
        addEvent(Events::send_bosssing_award, [this](int32_t item, int32_t) { con.Send(handInForHunt, item); });
        addEvent(Events::send_bossboxs_award,
                 [this](int32_t, int32_t neededPoints) { con.Send(openHuntChest, neededPoints); });
        // Answers of the server.
        reply(askBossHunt, [this](const XinBosslieVo& state) {
            BossShouLie = state;
            reportChange(Events::re_bossshoulie_info);
        });
        reply(handInForHunt, [this](Asked<int32_t> item) { countExchange(item); });
        reply(openHuntChest, [this](Asked<int32_t> neededPoints) {
            entryOf(BossShouLie.boxes, neededPoints) = 1;
            reportChange(Events::re_bossboxs_award);
        });
        refused({handInForHunt, openHuntChest}, [this] { start(); });
    }
    void countExchange(int32_t item) {
        int32_t row = rowOf(item);
        if (row >= 0) BossShouLie.allnum += trophiesFor(row);
        ++entryOf(BossShouLie.exchanged, item);
        reportChange(Events::re_bosssing_award);
    }
    void start() override {
        if (runs()) con.Send(askBossHunt);
    }
    static bool runs() {
        const auto& all = session<All>();
        return session<ActivityControlS>().find(ActivityVO::BossHunt) || all.ActivityHave(All::BossShouLieId) ||
               all.ActivityHave(All::BossShouLieId2);
    }
    // Tells both windows that can show the activity, and renews its red dots.
    static void reportChange(EventOf<> event) {
        tellHosts(event, {All::BossShouLieId, All::BossShouLieId2});
        SendEvent(Events::return_xinhuodonglist);
    }

    // The rewards and chests of the player's tier. The columns are lists, with an entry for each reward or chest.
    const Value& getBossShouLie() const { return table("exchange_award")[BossShouLie.tier]; }
    int32_t rewardCount() const { return static_cast<int32_t>(getBossShouLie()["item_id"].size()); }
    int32_t itemAt(int32_t row) const { return getBossShouLie()["item_id"][row].i(); }
    // The row of the reward with this item, or -1.
    int32_t rowOf(int32_t item) const {
        return indexOf(getBossShouLie()["item_id"].items(), item, [](const Value& id) { return id.i(); });
    }
    int32_t trophiesFor(int32_t row) const { return getBossShouLie()["sub_num"][row].i(); }
    int64_t heldTrophies(int32_t row) const { return heldOf(getBossShouLie()["sub_item"][row].i()); }
    // How often the player can still get the reward today.
    int32_t timesLeft(int32_t row) const {
        int32_t limit = getBossShouLie()["day_count"][row].i();
        return std::max(0, limit - valueOf(BossShouLie.exchanged, itemAt(row)));
    }
    bool canExchange(int32_t row) const { return timesLeft(row) && heldTrophies(row) >= trophiesFor(row); }
    Chest chest(int32_t neededPoints) const {
        if (BossShouLie.allnum < neededPoints) return Closed;
        return valueOf(BossShouLie.boxes, neededPoints) == 1 ? Claimed : Claimable;
    }

    // Whether the player can exchange trophies, whether he can open a chest, and whether he can do either.
    bool BossShouListItemBoo() const {
        for (int32_t row = 0; row < rewardCount(); ++row)
            if (canExchange(row)) return true;
        return false;
    }
    bool BossShouBoxsBoo() const {
        return any(getBossShouLie()["max_num"].items(),
                   [this](const Value& neededPoints) { return chest(neededPoints.i()) == Claimable; });
    }
    bool BossShowLieBoo() const { return BossShouListItemBoo() || BossShouBoxsBoo(); }
};
BossHunt& hunt() { return session<BossHunt>(); }

struct XinBossShoulieListItem : bossshoulie_listUI {
    int32_t row = 0;

    XinBossShoulieListItem() {
        click(exchangeButton,
              [this] { SendEvent(Events::send_bosssing_award, hunt().itemAt(row), hunt().trophiesFor(row)); });
    }
    void dataSource(const int32_t& shownRow) {
        row = shownRow;
        int32_t item = hunt().itemAt(row);
        rewardSlot.show(item, hunt().getBossShouLie()["item_num"][row].i());
        rewardLabel.text(table("item")[item].s("name"));
        timesLabel.fillIn(hunt().timesLeft(row));
        showShare(trophiesLabel, hunt().heldTrophies(row), hunt().trophiesFor(row));
        exchangeButton.disabled(!hunt().canExchange(row));
    }
};

// The page of the boss hunt (首领狩猎): the chests, and below them the exchanges.
class XinBossShouLeiView : public HostedPage<bossshoulieUI> {
public:
    XinBossShouLeiView() {
        for (int64_t i = 0; i < std::ssize(chestClip); ++i) {
            Clip& chest = *chestClip[static_cast<size_t>(i)];
            glows_.push_back(UIeffadd::addEffect(chest.x() + 40, chest.y() + 40, "baoxiang", this));
            click(chest, [this, i] { openOrShow(i); });
        }
        addEvent({Events::re_bossshoulie_info, Events::re_bosssing_award, Events::re_bossboxs_award},
                 &XinBossShouLeiView::UpShouLieDate);
        addEvent(Events::eqdata_update, &XinBossShouLeiView::UpShouLieDate);
    }
    void addedToStage() override { hunt().start(); }
    void clears() override {
        for (Image* mark : selectionImage) mark->visible(false);
    }

private:
    void build() override {
        std::vector<int32_t> rows;
        for (int32_t row = 0; row < hunt().rewardCount(); ++row) rows.push_back(row);
        exchangeList.array<XinBossShoulieListItem>(std::move(rows));
        pointsLabel.fillIn(hunt().BossShouLie.allnum);
        for (size_t i = 0; i < chestClip.size(); ++i) showChest(i);
    }
    // The state has changed.
    void UpShouLieDate() {
        if (scene()) build();
    }
    // The tier can have fewer chests than the layout. Between two chests is a bar, which is full when the player has
    // the points for the right one.
    void showChest(size_t place) {
        bool exists = place < hunt().getBossShouLie()["max_num"].size();
        BossHunt::Chest state = exists ? hunt().chest(neededPoints(place)) : BossHunt::Closed;
        showIf(exists, *chestClip[place], *chestLabel[place]);
        glows_[place]->visible(state == BossHunt::Claimable);
        if (place) progressImage[place - 1]->visible(state != BossHunt::Closed);
        if (!exists) return;
        chestClip[place]->index(state == BossHunt::Claimed);
        showChestText(*chestLabel[place], state, neededPoints(place));
    }
    void showChestText(UILabel& label, BossHunt::Chest state, int32_t neededPoints) const {
        constexpr int32_t claimText = 17006, claimedText = 10217;
        switch (state) {
            case BossHunt::Closed:
                label.text(std::to_string(neededPoints));
                label.color(closedColor_);
                break;
            case BossHunt::Claimable:
                label.text(language(claimText));
                label.color(Color::GREEN);
                break;
            case BossHunt::Claimed:
                label.text(language(claimedText));
                label.color(Color::GRAY);
                break;
        }
    }
    static int32_t neededPoints(size_t place) {
        return hunt().getBossShouLie()["max_num"][static_cast<int64_t>(place)].i();
    }
    // Opens the chest if the player has enough points. Otherwise the tip of the chest's item is shown.
    void openOrShow(int64_t place) {
        clears();
        selectionImage[static_cast<size_t>(place)]->visible(true);
        int32_t points = neededPoints(static_cast<size_t>(place));
        int32_t item = hunt().getBossShouLie()["award_item"][place].i();
        if (hunt().chest(points) == BossHunt::Claimable) return SendEvent(Events::send_bossboxs_award, item, points);
        Hooks::showTips(MoreUtil::getVobycid(item), false, "");
    }

    const uint32_t closedColor_ = chestLabel1.color();
    std::vector<std::shared_ptr<GameClip2D>> glows_;  // the effects behind the chests
};

bool hasHuntDot() { return hunt().BossShowLieBoo(); }

const Controller<BossHunt> bossHunt;
const ActivityTab<XinBossShouLeiView> huntTab(ActivityVO::BossHunt, [](const ActivityVO&) { return hasHuntDot(); });
const ActivityKind<XinBossShouLeiView> huntPage(44);
const ActivityRule huntRules[] = {ActivityRule(All::BossShouLieId, hasHuntDot),
                                  ActivityRule(All::BossShouLieId2, hasHuntDot)};

// For scripts.
const OfferRow<XinBossShoulieListItem> huntRow([](const Value& record) { return hunt().rowOf(record.i("itemId")); });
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

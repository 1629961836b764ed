#include "base/lists.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/messages.h"
#include "features/bosses/personal/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "meirihuodong_boss_itemUI.h"
#include "net/BaseControl.h"
#include "screens/hooks.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "yongzhezhilu_gerenfubenUI.h"

namespace {

// The bosses that each player fights alone, a few times a day. Each has a dungeon of its own, a row of the table
// "duplicate". Some are only for VIPs or for players with a privilege.
class GeRenfuBenGan : public BaseControl {
public:
    struct Boss {
        int32_t id;
        const Value* row;
    };

    // Reads the bosses from the table, and keeps how often the player has beaten each of them today.
    GeRenfuBenGan() {
        for (const Boss& boss : everyone()) {
            if (vipOf(boss)) vipBossdata_.push_back(boss);
            else ordinaryBosses_.push_back(boss);
        }
        sortBy(vipBossdata_, vipOf);
        reply(Events::S_GeRenFuBenData, [](const std::vector<PersonalBoss>& counts) {
            upGenrenFuBenDatas(counts);
            SendEvent(Events::upgerenfuben_datas, counts);
        });
        // The player has finished a dungeon. The server's list of all dungeons may leave out those of personal bosses,
        // so their counts are asked for separately.
        addEvent(Events::funbenOver, [this](int32_t id) {
            if (GameStatic::isPersonalBoss(id)) con.Send(Events::S_GeRenFuBenData);
        });
    }
    void start() override { con.Send(Events::S_GeRenFuBenData); }
    static void upGenrenFuBenDatas(const std::vector<PersonalBoss>& counts) {
        for (const PersonalBoss& boss : counts)
            session<FubenDataControl>().keep({.id = boss.id, .completenum = boss.finishNum});
    }

    // All bosses, also those that the player doesn't see.
    static std::vector<Boss> everyone() {
        std::vector<Boss> bosses;
        for (const Value::Field& row : table("duplicate").fields())
            if (GameStatic::isPersonalBoss(row.key.i())) bosses.push_back({row.key.i(), &row.value});
        sortBy(bosses, [](const Boss& boss) { return std::pair(boss.row->i("tq_level"), boss.row->i("level")); });
        return bosses;
    }
    // The bosses that the player sees. Those for the highest privilege stand first, and those that he has beaten often
    // enough today stand last.
    std::vector<Boss> listArr() const {
        std::vector<Boss> bosses = ordinaryBosses_;
        for (const Boss& boss : vipBossdata_)
            if (isSeen(vipOf(boss))) bosses.push_back(boss);
        sortBy(bosses, [](const Boss& boss) {
            constexpr int32_t withoutPrivilege = 4, last = 5;
            bool isDone = !vipOf(boss) && reachLvl(boss.row->i("level"), Silently) && isOver(boss);
            int32_t order = isDone ? last : withoutPrivilege - boss.row->i("tq_level");
            return std::pair(order, boss.row->i("level"));
        });
        return bosses;
    }
    const std::vector<Boss>& vipBossdata() const { return vipBossdata_; }
    // How often the player has beaten the boss today.
    static int32_t finishNum(int32_t id) {
        const DupInfoVo* dungeon = session<FubenDataControl>().find(id);
        return dungeon ? dungeon->completenum : 0;
    }
    static bool isOver(const Boss& boss) { return finishNum(boss.id) >= boss.row->i("times"); }
    // Whether the player has the VIP level and the privilege for it.
    static bool isAllowed(const Value& row) {
        return session<UserData>().vipNum() >= row.i("vip_level") && myself().tequanLvl >= row.i("tq_level");
    }
    // Whether the player can fight the boss now: he has the level, the privileges and the ticket, and hasn't beaten it
    // often enough today.
    static bool canEnter(const Boss& boss) {
        const Value& row = *boss.row;
        int32_t ticket = row.i("item");
        bool hasTicket = !ticket || heldOf(ticket) >= row.i("item_num");
        return hasTicket && reachLvl(row.i("level"), Silently) && isAllowed(row) && !isOver(boss);
    }
    // How often the player can still beat bosses today, all of them together.
    int32_t getSurplusCnt() const {
        int32_t timesLeft = 0;
        for (const auto* bosses : {&ordinaryBosses_, &vipBossdata_})
            for (const Boss& boss : *bosses) timesLeft += boss.row->i("times") - finishNum(boss.id);
        return timesLeft;
    }
    // Whether there is a boss that the player can fight now. Bosses of which the server hasn't sent today's count yet
    // are left out.
    bool isGerenBoo() const {
        return any(listArr(), [](const Boss& boss) {
            bool isCountKnown = session<FubenDataControl>().find(boss.id);
            return isCountKnown && canEnter(boss);
        });
    }

private:
    static int32_t vipOf(const Boss& boss) { return boss.row->i("vip_level"); }
    // Whether the player sees the boss for this VIP level. He sees the boss for his own level, and the one for the next
    // level, so that he knows what he could get.
    bool isSeen(int32_t vipLevel) const {
        int32_t highestLevel = vipOf(vipBossdata_.back());
        int32_t ownLevel = std::clamp(session<UserData>().vipNum(), 1, highestLevel);
        if (vipLevel == ownLevel) return true;
        bool hasOwnBoss = any(vipBossdata_, [&](const Boss& boss) { return vipOf(boss) == ownLevel; });
        auto next = std::ranges::find_if(vipBossdata_, [&](const Boss& boss) { return vipOf(boss) > ownLevel; });
        return hasOwnBoss && next != vipBossdata_.end() && vipOf(*next) == vipLevel;
    }

    std::vector<Boss> ordinaryBosses_;
    std::vector<Boss> vipBossdata_;  // the bosses for VIPs, by their levels
};
// Writes a condition in green if the player fulfils it, otherwise in red.
void write(Label& label, const std::string& text, bool isEnough) {
    label.text(text);
    label.color(isEnough ? Color::GREEN : Color::RED);
}

// A boss in the list on the left side, with how often the player has beaten it today.
struct GeRenFuBenItem : meirihuodong_boss_itemUI {
    GeRenFuBenItem() {
        img_kn.clipY(12);
        img_kn.skin("png.beibao.clip_tequan");
        img_kn.setSize(clip_vip.width(), clip_vip.height());
        clip_vip.setPosition(img_kn.x(), img_kn.y());
    }
    // Fills the row from a record that a script has put into its list.
    void dataSource(const Value& record) override {
        meirihuodong_boss_itemUI::dataSource(record);
        dataSource(GeRenfuBenGan::Boss{record.i("id"), &table("duplicate")[record.i("id")]});
    }
    void dataSource(const GeRenfuBenGan::Boss& boss) {
        const Value& row = *boss.row;
        lab_name.text(row.s("name"));
        lab_lvl.text("(" + std::to_string(GeRenfuBenGan::finishNum(boss.id)) + "/" + row.s("times") + ")");
        showMark(img_kn, row.i("tq_level"));
        showMark(clip_vip, row.i("vip_level"));
        gray(GeRenfuBenGan::isOver(boss));
        followTishi(*this, width() - 26, height() - 26, [id = boss.id, row = boss.row] {
            return GeRenfuBenGan::canEnter({id, row});
        });
    }
    static void showMark(Clip& mark, int32_t level) {
        mark.visible(level > 0);
        mark.index(level - 1);
    }
};

// The page with the bosses that the player fights alone.
class BossGeRenView : public yongzhezhilu_gerenfubenUI {
public:
    // Connects the list and the button, and the events after which the page is drawn again.
    BossGeRenView() {
        BossActionControl(podium.figure);
        bossesList.selectHandler(then([this](int row) {
            showBoss();
            if (selectedBoss()) SendEvent(Events::GenRenFuBenBoss, selectedBoss()->id, row);
        }));
        click(enterButton, &BossGeRenView::enter);
        // The player has beaten a boss, his scrolls or his items have changed, or the stars of the boss have come.
        addEvent({Events::upgerenfuben_datas, Events::GeRenFuBenIntoNum}, &BossGeRenView::showAll);
        addEvent({Events::bossjuanzhou_info, Events::eqdata_update}, &BossGeRenView::showNeeds);
        addEvent(Events::upanimer_xinglvldatafb, [this](const BossStars& stars) {
            if (selectedBoss() && stars.mapid == selectedBoss()->id) showStars(stars.xinglvl);
        });
    }
    void addedToStage() override {
        showAll();
        session<NewbieControl>().show("yongzhezhilu", enterButton);
    }

private:
    const GeRenfuBenGan::Boss* selectedBoss() const { return bossesList.selectedItem<GeRenfuBenGan::Boss>(); }

    // Fills the list. The fourth boss is selected first, because the bosses for privileges stand before it.
    void showAll() {
        constexpr int firstWithoutPrivilege = 3;
        bossesList.array<GeRenFuBenItem>(session<GeRenfuBenGan>().listArr());
        bossesList.keep(bossesList.length() > firstWithoutPrivilege ? firstWithoutPrivilege : 0);
        session<NewbieControl>().show("yongzhezhilu", enterButton, 1);
    }
    // Shows the selected boss with its drops and conditions, and asks the server for its stars.
    void showBoss() {
        showStars(0);
        showIf(selectedBoss() != nullptr, nameLabel, award_, podium, enterButton);
        if (!selectedBoss()) return;
        const Value& script = table("script")[selectedBoss()->id];
        int32_t monster = script["finish"]["boss"][0].i();
        const Value& row = table("robot")[monster];
        nameLabel.text(row.s("name") + "  " + zhuanHuan(row.i("lvl")));
        podium.show(std::to_string(monster));
        setAwaditem(award_, script["show_item"], {});
        showNeeds();
        SendEvent(Events::sendanimerxing_lvl, selectedBoss()->id, monster);
    }
    void showStars(int count) {
        constexpr double halfAStar = 13, top = 60;
        stars_.show(count, count);
        stars_.setPosition(backgroundImage.x() + backgroundImage.width() / 2 - halfAStar * count, top);
    }

    void showNeeds() {
        if (!selectedBoss()) return;
        const Value& row = *selectedBoss()->row;
        int32_t level = row.i("level"), scrolls = table("script")[selectedBoss()->id].i("xiangmo");
        bool isHighEnough = reachLvl(level, Silently);
        write(levelLabel, zhuanHuan(level), isHighEnough);
        write(scrollsLabel, std::to_string(scrolls), MoneyUtil::bossScrolls() >= scrolls);
        showTicket(row);
        bool canFight = isHighEnough && GeRenfuBenGan::isAllowed(row) && !GeRenfuBenGan::isOver(*selectedBoss());
        enterButton.disabled(!canFight);
    }
    // Shows a condition for fighting the boss, in green if the player meets it and otherwise in red. Of several
    // conditions the first of these is shown: a VIP level, a privilege, tickets, or the player's level.
    void showTicket(const Value& row) {
        constexpr int32_t privilegeText = 215290, vipText = 180215;
        int32_t vipLevel = row.i("vip_level"), privilege = row.i("tq_level");
        int32_t ticket = row.i("item"), ticketsNeeded = row.i("item_num");
        if (vipLevel || privilege) ticketCaption.text(language(privilegeText));
        else ticketCaption.fillIn();
        bool isAllowed = GeRenfuBenGan::isAllowed(row);
        if (vipLevel) return write(ticketLabel, language(vipText) + std::to_string(vipLevel), isAllowed);
        if (privilege) return write(ticketLabel, ItemConst::TeQuanName(size_t(privilege - 1)), isAllowed);
        if (ticketsNeeded <= 0)
            return write(ticketLabel, zhuanHuan(row.i("level")), reachLvl(row.i("level"), Silently));
        int64_t tickets = heldOf(ticket);
        std::string share = std::to_string(tickets) + "/" + std::to_string(ticketsNeeded);
        write(ticketLabel, table("item")[ticket].s("name") + " " + share, tickets >= ticketsNeeded);
    }

    // Takes the player to the boss if he has the tickets and the scrolls for it. His level and privileges are
    // sufficient, because otherwise the button is disabled.
    void enter() {
        const GeRenfuBenGan::Boss* boss = selectedBoss();
        if (!boss) return;
        int32_t ticket = boss->row->i("item");
        bool hasTicket = !ticket || heldOf(ticket) >= boss->row->i("item_num");
        if (!hasTicket) {
            AlertCode(Texts::itemIsMissing);
            if (auto ware = Hooks::getShopVo(ticket)) Hooks::buy(*ware);  // offers the ticket if a shop sells it
            return;
        }
        int32_t scrollsNeeded = table("script")[boss->id].i("xiangmo");
        if (MoneyUtil::bossScrolls() < scrollsNeeded) return AlertCode(Texts::mayNotGo);
        SendEvent(Events::s_jinrufuben, boss->id);
    }

    Regxing& stars_ = add<Regxing>();
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 2);
};

const Controller<GeRenfuBenGan> geRenfuBenGan;
const RedDot waits("yongzhezhilu", 3, [] { return session<GeRenfuBenGan>().isGerenBoo(); });
const Registered<BossGeRenView> bossGeRenView;
// For scripts, which expect the rows of the table with the ids of the bosses.
std::vector<Value> rowsOf(const std::vector<GeRenfuBenGan::Boss>& bosses) {
    std::vector<Value> rows;
    for (const GeRenfuBenGan::Boss& boss : bosses) {
        rows.push_back(*boss.row);
        rows.back().set("id", boss.id);
    }
    return rows;
}
const Offer<&GeRenfuBenGan::isGerenBoo, &GeRenfuBenGan::upGenrenFuBenDatas> countsOfBosses;
const OfferAs personalBosses[] = {
    {"BossGeRenView.getSurplusCnt", [] { return session<GeRenfuBenGan>().getSurplusCnt(); }},
    {"GeRenfuBenGan.isGenrenBoo", &GameStatic::isPersonalBoss},
    {"GeRenfuBenGan.isBossOver",
     [](Value row) {
         return row.i("vip_level") <= 0 && reachLvl(row.i("level"), Silently) &&
                GeRenfuBenGan::isOver({row.i("id"), &row});
     }},
    {"GeRenfuBenGan.vipBossdata", Told{[] { return rowsOf(session<GeRenfuBenGan>().vipBossdata()); }}},
    {"GeRenfuBenGan.listArr", Told{[] { return rowsOf(GeRenfuBenGan::everyone()); }}},
};

}  // namespace

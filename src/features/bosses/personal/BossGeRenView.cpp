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

// Bosses that one fights alone, each a few times a day. They are dungeons: rows of the table "duplicate".
class GeRenfuBenGan : public BaseControl {
public:
    struct Boss {
        int32_t id;
        const Value* row;
    };

    GeRenfuBenGan() {
        for (const Boss& boss : everyone()) (vipOf(boss) ? vipBossdata_ : all_).push_back(boss);
        sortBy(vipBossdata_, vipOf);
        reply(Events::S_GeRenFuBenData, [](const std::vector<PersonalBoss>& counts) {
            upGenrenFuBenDatas(counts);
            SendEvent(Events::upgerenfuben_datas, counts);
        });
        // The list of all dungeons needn't have these.
        addEvent(Events::funbenOver, [this](int32_t id) {
            if (GameStatic::isPersonalBoss(id)) con.Send(Events::S_GeRenFuBenData);
        });
    }
    void start() override { con.Send(Events::S_GeRenFuBenData); }
    static void upGenrenFuBenDatas(const std::vector<PersonalBoss>& counts) {
        for (const PersonalBoss& boss : counts)
            session<FubenDataControl>().keep({.id = boss.id, .completenum = boss.finishNum});
    }

    // Also those that the player doesn't see.
    static std::vector<Boss> everyone() {
        std::vector<Boss> all;
        for (const Value::Field& row : table("duplicate").fields())
            if (GameStatic::isPersonalBoss(row.key.i())) all.push_back({row.key.i(), &row.value});
        sortBy(all, [](const Boss& boss) { return std::pair(boss.row->i("tq_level"), boss.row->i("level")); });
        return all;
    }
    // Those that are for the player, the ones for his privileges first and what is done last.
    std::vector<Boss> listArr() const {
        std::vector<Boss> shown = all_;
        for (const Boss& boss : vipBossdata_)
            if (isSeen(vipOf(boss))) shown.push_back(boss);
        sortBy(shown, [](const Boss& boss) {
            constexpr int32_t ordinary = 4, done = 5;
            bool isDone = !vipOf(boss) && reachLvl(boss.row->i("level"), Silently) && isOver(boss);
            return std::pair(isDone ? done : ordinary - boss.row->i("tq_level"), boss.row->i("level"));
        });
        return shown;
    }
    const std::vector<Boss>& vipBossdata() const { return vipBossdata_; }
    // Times that he has beaten it today.
    static int32_t finishNum(int32_t id) {
        const DupInfoVo* today = session<FubenDataControl>().find(id);
        return today ? today->completenum : 0;
    }
    static bool isOver(const Boss& boss) { return finishNum(boss.id) >= boss.row->i("times"); }
    // His privileges are enough; and all else that he needs is there.
    static bool isAllowed(const Value& row) {
        return session<UserData>().vipNum() >= row.i("vip_level") && myself().tequanLvl >= row.i("tq_level");
    }
    static bool canEnter(const Boss& boss) {
        const Value& row = *boss.row;
        int32_t ticket = row.i("item");
        return reachLvl(row.i("level"), Silently) && isAllowed(row) && !isOver(boss) &&
               (!ticket || heldOf(ticket) >= row.i("item_num"));
    }
    // How often all of them can still be beaten today.
    int32_t getSurplusCnt() const {
        int32_t left = 0;
        for (const auto* bosses : {&all_, &vipBossdata_})
            for (const Boss& boss : *bosses) left += boss.row->i("times") - finishNum(boss.id);
        return left;
    }
    // Of one that the server hasn't told of nobody knows whether it is left.
    bool isGerenBoo() const {
        return any(listArr(),
                   [](const Boss& boss) { return session<FubenDataControl>().find(boss.id) && canEnter(boss); });
    }

private:
    static int32_t vipOf(const Boss& boss) { return boss.row->i("vip_level"); }
    // A VIP sees the boss of his level and the next one, which he could have.
    bool isSeen(int32_t wanted) const {
        const auto& bosses = vipBossdata_;
        int32_t vip = session<UserData>().vipNum(), top = vipOf(bosses.back()), own = std::clamp(vip, 1, top);
        if (wanted == own) return true;
        bool hasOwn = any(bosses, [&](const auto& boss) { return vipOf(boss) == own; });
        auto next = std::ranges::find_if(bosses, [&](const auto& boss) { return vipOf(boss) > own; });
        return hasOwn && next != bosses.end() && vipOf(*next) == wanted;
    }

    std::vector<Boss> all_, vipBossdata_;  // the second only for VIPs, from the lowest level
};
void write(Label& label, const std::string& text, bool isEnough) {
    label.text(text);
    label.color(isEnough ? Color::GREEN : Color::RED);
}

struct GeRenFuBenItem : meirihuodong_boss_itemUI {
    GeRenFuBenItem() {
        img_kn.clipY(12);
        img_kn.skin("png.beibao.clip_tequan");
        img_kn.setSize(clip_vip.width(), clip_vip.height());
        clip_vip.setPosition(img_kn.x(), img_kn.y());
    }
    void dataSource(const Value& told) override {
        meirihuodong_boss_itemUI::dataSource(told);
        dataSource(GeRenfuBenGan::Boss{told.i("id"), &table("duplicate")[told.i("id")]});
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

// The bosses that one fights alone.
class BossGeRenView : public yongzhezhilu_gerenfubenUI {
public:
    BossGeRenView() {
        BossActionControl(podium.figure);
        list_boss.selectHandler(then([this](int row) {
            showBoss();
            if (chosen()) SendEvent(Events::GenRenFuBenBoss, chosen()->id, row);
        }));
        click(intomap, &BossGeRenView::enter);
        addEvent({Events::upgerenfuben_datas, Events::GeRenFuBenIntoNum}, &BossGeRenView::showAll);
        addEvent({Events::bossjuanzhou_info, Events::eqdata_update}, &BossGeRenView::showNeeds);
        addEvent(Events::upanimer_xinglvldatafb, [this](const BossStars& stars) {
            if (chosen() && stars.mapid == chosen()->id) showStars(stars.xinglvl);
        });
    }
    void addedToStage() override {
        showAll();
        session<NewbieControl>().show("yongzhezhilu", intomap);
    }

private:
    const GeRenfuBenGan::Boss* chosen() const { return list_boss.selectedItem<GeRenfuBenGan::Boss>(); }

    void showAll() {
        constexpr int first = 3;  // it opens with the fourth one
        list_boss.array<GeRenFuBenItem>(session<GeRenfuBenGan>().listArr());
        list_boss.keep(list_boss.length() > first ? first : 0);
        session<NewbieControl>().show("yongzhezhilu", intomap, 1);
    }
    void showBoss() {
        showStars(0);
        showIf(chosen() != nullptr, boss_img, award_, podium, intomap);
        if (!chosen()) return;
        const Value& script = table("script")[chosen()->id];
        int32_t boss = script["finish"]["boss"][0].i();
        boss_img.text(table("robot")[boss].s("name") + "  " + zhuanHuan(table("robot")[boss].i("lvl")));
        podium.show(std::to_string(boss));
        setAwaditem(award_, script["show_item"], {});
        showNeeds();
        SendEvent(Events::sendanimerxing_lvl, chosen()->id, boss);
    }
    void showStars(int count) {
        stars_.show(count, count);
        stars_.setPosition(di.x() + di.width() / 2 - 13 * count, 60);
    }

    void showNeeds() {
        if (!chosen()) return;
        const Value& row = *chosen()->row;
        int32_t level = row.i("level"), scrolls = table("script")[chosen()->id].i("xiangmo");
        write(intolvl, zhuanHuan(level), reachLvl(level, Silently));
        write(lab_sl, std::to_string(scrolls), MoneyUtil::bossScrolls() >= scrolls);
        showTicket(row);
        intomap.disabled(!reachLvl(level, Silently) || !GeRenfuBenGan::isAllowed(row) ||
                         GeRenfuBenGan::isOver(*chosen()));
    }
    void showTicket(const Value& row) {
        constexpr int32_t privilege = 215290, vip = 180215;
        int32_t vipLevel = row.i("vip_level"), level = row.i("tq_level"), count = row.i("item_num");
        vipLevel || level ? lab_yy_title.text(language(privilege)) : lab_yy_title.fillIn();
        if (vipLevel) return write(lab_yy, language(vip) + std::to_string(vipLevel), GeRenfuBenGan::isAllowed(row));
        if (level) return write(lab_yy, ItemConst::TeQuanName(size_t(level - 1)), GeRenfuBenGan::isAllowed(row));
        if (count <= 0) return write(lab_yy, zhuanHuan(row.i("level")), reachLvl(row.i("level"), Silently));
        int64_t have = heldOf(row.i("item"));
        std::string share = std::to_string(have) + "/" + std::to_string(count);
        write(lab_yy, table("item")[row.i("item")].s("name") + " " + share, have >= count);
    }

    // The button is out of reach as long as privileges or entries are missing.
    void enter() {
        const GeRenfuBenGan::Boss* boss = chosen();
        if (!boss) return;
        int32_t ticket = boss->row->i("item");
        if (ticket && heldOf(ticket) < boss->row->i("item_num")) {
            AlertCode(Texts::itemIsMissing);
            if (auto sold = Hooks::getShopVo(ticket)) Hooks::buy(*sold);
            return;
        }
        if (MoneyUtil::bossScrolls() < table("script")[boss->id].i("xiangmo")) return AlertCode(Texts::mayNotGo);
        SendEvent(Events::s_jinrufuben, boss->id);
    }

    Regxing& stars_ = add<Regxing>();
    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item0, 4, 2);
};

const Controller<GeRenfuBenGan> geRenfuBenGan;
const RedDot waits("yongzhezhilu", 3, [] { return session<GeRenfuBenGan>().isGerenBoo(); });
const Registered<BossGeRenView> bossGeRenView;
// For scripts, which know them by their rows.
std::vector<Value> rowsOf(const std::vector<GeRenfuBenGan::Boss>& bosses) {
    std::vector<Value> all;
    for (const GeRenfuBenGan::Boss& boss : bosses) {
        all.push_back(*boss.row);
        all.back().set("id", boss.id);
    }
    return all;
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

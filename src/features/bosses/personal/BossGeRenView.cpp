#include "features/bosses/hub/events.h"
#include "features/bosses/personal/events.h"
#include "features/bosses/personal/GeRenfuBenGan.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "meirihuodong_boss_itemUI.h"
#include "screens/hooks.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/setAwaditem.h"
#include "session/hud/events.h"
#include "yongzhezhilu_gerenfubenUI.h"

namespace {

using PersonalBosses = GeRenfuBenGan;

void write(Label& label, const std::string& text, bool isEnough) {
    label.text(text);
    label.color(isEnough ? Color::GREEN : Color::RED);
}

struct GeRenFuBenItem : meirihuodong_boss_itemUI {
    GeRenFuBenItem() { img_kn.clipY(12), img_kn.skin("png.beibao.clip_tequan"); }
    void dataSource(const PersonalBosses::Boss& boss) {
        const Value& row = *boss.row;
        lab_name.text(row.s("name"));
        lab_lvl.text("(" + std::to_string(PersonalBosses::finishNum(boss.id)) + "/" + row.s("times") + ")");
        showMark(img_kn, row.i("tq_level"));
        showMark(clip_vip, row.i("vip_level"));
        gray(PersonalBosses::isOver(boss));
        followTishi(*this, width() - 26, height() - 26, [id = boss.id, row = boss.row] {
            return PersonalBosses::canEnter({id, row});
        });
    }
    static void showMark(Clip& mark, int32_t level) {
        mark.visible(level > 0);
        if (level) mark.index(level);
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
    const PersonalBosses::Boss* chosen() const { return list_boss.selectedItem<PersonalBosses::Boss>(); }

    void showAll() {
        constexpr int first = 3;  // it opens with the fourth one
        int32_t before = chosen() ? chosen()->id : 0;
        auto bosses = session<PersonalBosses>().listArr();
        int row = indexOf(bosses, before, &PersonalBosses::Boss::id);
        if (row < 0) row = std::ssize(bosses) > first ? first : 0;
        list_boss.array<GeRenFuBenItem>(std::move(bosses));
        list_boss.choose(row);
        session<NewbieControl>().show(MenuParams::braveRoad, intomap, 1);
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
        write(intolvl, zhuanHuan(level), reachLvl(level));
        write(lab_sl, std::to_string(scrolls), MoneyUtil::bossScrolls() >= scrolls);
        showTicket(row);
        intomap.disabled(!reachLvl(level) || !PersonalBosses::isAllowed(row) || PersonalBosses::isOver(*chosen()));
    }
    void showTicket(const Value& row) {
        constexpr int32_t privilege = 215290, vip = 180215;
        int32_t vipLevel = row.i("vip_level"), level = row.i("tq_level"), count = row.i("item_num");
        vipLevel || level ? lab_yy_title.text(language(privilege)) : lab_yy_title.fillIn();
        if (vipLevel) return write(lab_yy, language(vip) + std::to_string(vipLevel), PersonalBosses::isAllowed(row));
        if (level) return write(lab_yy, ItemConst::TeQuanName(size_t(level - 1)), PersonalBosses::isAllowed(row));
        if (count <= 0) return write(lab_yy, zhuanHuan(row.i("level")), reachLvl(row.i("level")));
        int64_t have = heldOf(row.i("item"));
        write(lab_yy, std::to_string(have) + "/" + std::to_string(count), have >= count);
    }

    // The button is out of reach as long as privileges or entries are missing.
    void enter() {
        const PersonalBosses::Boss* boss = chosen();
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

const Registered<BossGeRenView> bossGeRenView;

}  // namespace

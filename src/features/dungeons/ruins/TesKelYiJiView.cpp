#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/ruins/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "screens/Deal.h"
#include "screens/panels/NpcService.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "teskelyiji1UI.h"
#include "teskelyijiUI.h"
#include "tkyjjl_listUI.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t asks = 215224, keeperOfRuins = 399;
constexpr const char* ruinsKey = "teskelyiji";

const Value& placeOf(const RuinsFind& find) { return table("scene")[find.mapid]; }
const Value& itemOf(const RuinsFind& find) { return table("item")[find.itemid]; }

struct TeskelYijiJiluListItem : tkyjjl_listUI {
    void dataSource(const RuinsFind& find) {
        var_need.fillIn(find.name, placeOf(find).s("name"), itemOf(find).s("name"));
    }
};

// The boss of the ruins, the ways to him, and what others have brought back.
class TesKelYiJiView : public teskelyiji1UI {
public:
    TesKelYiJiView() {
        BossActionControl(podium.figure);
        click(lab_jr, &TesKelYiJiView::enterFree);
        click(lab_jr1, [this] { enterPaid(teskelmapId[1], lab_jr1.label()); });
        click(lab_jr2, [this] { enterPaid(teskelmapId[2], lab_jr2.label()); });
        showPrice(teskelmapId[1], yuanbao, xiaohao);
        showPrice(teskelmapId[2], yuanbao1, xiaohao1);
        redrawOn(Events::updata_teskelyijifuben_info, &TesKelYiJiView::showFree);
        addEvent(Events::updata_teskelyiji_jiluinfo, [this](std::vector<RuinsFind> finds) {
            drop(finds, [](const RuinsFind& find) { return placeOf(find).isNull() || itemOf(find).isNull(); });
            list1.array<TeskelYijiJiluListItem>(finds);
        });
        showFree();
    }
    void dataSource(const Value&) override {
        SendEvent(Events::send_teskelyiji_jiluinfo);
        SendEvent(Events::send_teskelyijifuben_info);
    }

private:
    static constexpr int32_t free_ = teskelmapId[0];

    static void showPrice(int32_t id, Image& icon, UILabel& amount) {
        const Value& row = table("duplicate")[id];
        icon.skin(MoneyUtil::showMoneyIcon(row.i("item")));
        amount.text(row.s("item_num"));
    }
    static int32_t left() { return std::max(session<FubenDataControl>().entriesLeft(DupVo(free_)), 0); }

    void showFree() {
        const Value& place = table("script")[free_];
        int32_t boss = place["finish"]["boss"][0].i();
        boss_img.text(table("robot")[boss].s("name") + "  " + table("robot")[boss].s("lvl") + language(Texts::level));
        podium.show(std::to_string(boss));
        setAwaditem(award_, place["show_item"], {});
        cishu.text("每日" + std::to_string(left()) + "/" + std::to_string(DupVo(free_).maxnum));
    }
    void enterFree() {
        if (left() <= 0) return AlertCode(Texts::noneLeftToday);
        SendEvent(Events::s_jinrufuben, free_);
    }
    void enterPaid(int32_t id, const std::string& how) {
        auto entering = [](int32_t id, const std::string& how) -> Asking {
            const Value& row = table("duplicate")[id];
            return paying({row.i("item"), row.i("item_num")}, language(asks, Deal::sum, how),
                          {Events::s_jinrufuben, id});
        };
        MessageAlert({entering, id, how}, {.id = Again::Ruins});
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item0, 4, 1);
};

class TesKelYiJiDiView : public teskelyijiUI {
public:
    TesKelYiJiDiView() {
        tabs_.setPosition(20, 104);
        tabs_.additem<TesKelYiJiView>(but_fuben);
        tabs_.additem(but_paiming, "TesKelXueMaiView");
    }
    void opened() override {
        tabs_.setindex(index, true);
        SendEvent(Events::send_teskelxueji_lvl);
    }

private:
    TabPane& tabs_ = add<TabPane>();
};

const Registered<TesKelYiJiDiView> ruins(ruinsKey);
const OfferRow<TeskelYijiJiluListItem> findRow;  // for scripts
const NpcService watcher(keeperOfRuins,
                         [](int32_t npc) { openAt(npc, {.type = ruinsKey, .action = MenuParams::OPEN}); });

}  // namespace

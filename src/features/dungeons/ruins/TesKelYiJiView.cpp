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

constexpr int32_t askToEnterText = 215224, keeperOfRuins = 399;
constexpr const char* ruinsKey = "teskelyiji";

const Value& sceneOf(const RuinsFind& find) { return table("scene")[find.mapid]; }
const Value& itemOf(const RuinsFind& find) { return table("item")[find.itemid]; }

// Says which player has got which item in the ruins.
struct TeskelYijiJiluListItem : tkyjjl_listUI {
    void dataSource(const RuinsFind& find) {
        findLabel.fillIn(find.name, sceneOf(find).s("name"), itemOf(find).s("name"));
    }
};

// The page of the ruins: their boss, buttons for entering their three parts, and the finds of other players.
class TesKelYiJiView : public teskelyiji1UI {
public:
    // Connects a button for each of the three parts of the ruins. The first part is free, the others have a price.
    TesKelYiJiView() {
        BossActionControl(podium.figure);
        click(freeButton, &TesKelYiJiView::enterFree);
        click(depthsButton, [this] { enterPaid(teskelmapId[1], depthsButton.label()); });
        click(coreButton, [this] { enterPaid(teskelmapId[2], coreButton.label()); });
        showPrice(teskelmapId[1], depthsMoneyIcon, depthsPriceLabel);
        showPrice(teskelmapId[2], coreMoneyIcon, corePriceLabel);
        // The server has sent how often the player has been there today, and what other players have found.
        redrawOn(Events::updata_teskelyijifuben_info, &TesKelYiJiView::showFree);
        addEvent(Events::updata_teskelyiji_jiluinfo, [this](std::vector<RuinsFind> finds) {
            drop(finds, [](const RuinsFind& find) { return sceneOf(find).isNull() || itemOf(find).isNull(); });
            findsList.array<TeskelYijiJiluListItem>(finds);
        });
        showFree();
    }
    void dataSource(const Value&) override {
        SendEvent(Events::send_teskelyiji_jiluinfo);
        SendEvent(Events::send_teskelyijifuben_info);
    }

private:
    static constexpr int32_t freePart = teskelmapId[0];

    static void showPrice(int32_t id, Image& icon, UILabel& amount) {
        const Value& row = table("duplicate")[id];
        icon.skin(MoneyUtil::showMoneyIcon(row.i("item")));
        amount.text(row.s("item_num"));
    }
    static int32_t freeEntriesLeft() { return std::max(session<FubenDataControl>().entriesLeft(DupVo(freePart)), 0); }

    void showFree() {
        const Value& script = table("script")[freePart];
        int32_t boss = script["finish"]["boss"][0].i();
        bossLabel.text(table("robot")[boss].s("name") + "  " + table("robot")[boss].s("lvl") + language(Texts::level));
        podium.show(std::to_string(boss));
        setAwaditem(award_, script["show_item"], {});
        std::string entries = std::to_string(freeEntriesLeft()) + "/" + std::to_string(DupVo(freePart).maxnum);
        entriesLabel.text("每日" + entries);
    }
    void enterFree() {
        if (freeEntriesLeft() <= 0) return AlertCode(Texts::noneLeftToday);
        SendEvent(Events::s_jinrufuben, freePart);
    }
    void enterPaid(int32_t id, const std::string& name) { MessageAlert({askToEnter, id, name}, {.id = Again::Ruins}); }
    static Asking askToEnter(int32_t id, const std::string& name) {
        const Value& row = table("duplicate")[id];
        return paying({row.i("item"), row.i("item_num")}, language(askToEnterText, Deal::sum, name),
                      {Events::s_jinrufuben, id});
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 1);
};

// The window with the pages of the ruins and of the bloodline.
class TesKelYiJiDiView : public teskelyijiUI {
public:
    TesKelYiJiDiView() {
        tabs_.setPosition(20, 104);
        tabs_.additem<TesKelYiJiView>(ruinsTab);
        tabs_.additem(bloodlineTab, "TesKelXueMaiView");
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

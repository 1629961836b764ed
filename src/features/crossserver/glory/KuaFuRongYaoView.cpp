#include "features/bosses/hub/events.h"
#include "features/crossserver/duels/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "kuafurongyao_birnalUI.h"
#include "kuafurongyaoUI.h"
#include "pelmarshanzhuangUI.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/TaskUtil.h"
#include "session/events.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t npcType = 453;
constexpr int campTab = 4;

// A page about a place in which players of all servers meet: its rewards, and a button that takes the player there.
template <class Layout> class PlacePage : public Layout {
public:
    explicit PlacePage(const char* awards) : awards_(awards) {
        award_.targetObj(0, this->width());
        this->click(this->goButton, [this] { TaskUtil::flyByauto(getAutoVobyTaskStr(this->goButton.name)); });
    }
    void dataSource(const Value&) override { setAwaditem(award_, table("award_show")[awards_], {}); }

private:
    const char* const awards_;
    BaseBoxpanel& award_ = this->template addOver<BaseBoxpanel>(this->rewardSlot, 5, 1, SlotLook{.offx = 3});
};
struct BirNalDaoMap : PlacePage<kuafurongyao_birnalUI> {
    BirNalDaoMap() : PlacePage("kuafurongyao_birnal") {}
};
struct PelMarShanZhuangMap : PlacePage<pelmarshanzhuangUI> {
    PelMarShanZhuangMap() : PlacePage("pelmarshanzhuang") {}
};

// The window with all places and battles in which players of several servers meet, a page for each.
class KuaFuRongYaoView : public kuafurongyaoUI {
public:
    // Creates a tab for each page, and asks the server for the data that the pages show.
    KuaFuRongYaoView() {
        tabs_.setPosition(20, 104);
        constexpr const char* pages[] = {"SangShiView",  "KuaFu1V1MaxView", "BossLieBiaoView",
                                         "BirNalDaoMap", "PelMarView",      "PelMarShanZhuangMap"};
        UIButton* buttons[] = {&siegeTab, &duelsTab, &bossesTab, &islandTab, &campsTab, &villaTab};
        for (size_t i = 0; i < std::size(pages); ++i) tabs_.additem(*buttons[i], pages[i]);
        // Entering a dungeon or a battle closes the window. It stays open when the player walks through the open world.
        sceneLeft().add(then([this] {
            if (!MapUtil::isBaseScene()) close();
        }));
        // When a boss of this window was killed, the server is asked which of them are alive.
        addEvent(Events::boss_died, [](int32_t scene, int32_t) {
            if (MapUtil::isShowkfBoss(scene)) SendEvent(Events::boss_refresh_info, MAP_KFBOSS);
        });
        SendEvent(Events::S_1v1Task);
    }
    void opened() override {
        SendEvent(Events::boss_refresh_info, MAP_KFBOSS);
        tabs_.setindex(index, true);
    }

private:
    TabPane& tabs_ = add<TabPane>();
};

const Registered<KuaFuRongYaoView, BirNalDaoMap, PelMarShanZhuangMap> sangshi("sangshi");
const NpcService gloryHerald(npcType, [](int32_t npc) { openAt(npc, {"sangshi", campTab, MenuParams::OPEN}); });

}  // namespace

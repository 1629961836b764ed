#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/xiuluo/XiuluoChest.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "richangfuben_xiuluobaozangUI.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/session.h"

namespace {

// The page about the treasure chest of the temple of asuras and the boss that guards it. It is a page of the bosses'
// window.
class RichangShenMiView : public richangfuben_xiuluobaozangUI {
public:
    RichangShenMiView() {
        BossActionControl(podium.figure);
        click(enterButton, [] {
            if (reachLvl(sceneRow().i("lvl"), Aloud))
                SendEvent(Events::s_jinrufuben, FubenDataControl::dungeonOf(MAP_XIULUO));
        });
        follow(*this, [] { return session<XiuluoChest>().left(); }).tell([this](int32_t seconds) {
            if (seconds) returnTimeLabel.fillIn(DateUtil::getPeriodTimes(seconds));
            else returnTimeLabel.text("已复活");
        });
    }
    void addedToStage() override {
        int32_t lvl = sceneRow().i("lvl");
        levelLabel.text(zhuanHuan(lvl));
        levelLabel.color(reachLvl(lvl, Silently) ? Color::GREEN : Color::RED);
        if (int32_t boss = MonstId()) {
            nameLabel.text(sceneRow().s("name") + "  " + table("robot")[boss].s("lvl") + "级");
            podium.show(std::to_string(boss));
        }
        const Value& prizes = XiuluoChest::today()[0];
        setAwaditem(award_, prizes["item"], prizes["item_num"]);
    }

    // The boss that guards the chest: the last monster in the row of the scene, or 0.
    static int32_t MonstId() {
        auto monsters = sceneRow()["monster"].fields();
        return monsters.empty() ? 0 : monsters.back().key.i();
    }

private:
    static const Value& sceneRow() { return table("scene")[MAP_XIULUO]; }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 4, 2);
};

const Registered<RichangShenMiView> richangShenMiView;
const OfferAs boss("RichangShenMiView.MonstId", Told{&RichangShenMiView::MonstId});  // for scripts

}  // namespace

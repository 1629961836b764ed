#include "combat/events.h"
#include "features/social/targets/TargetFrame.h"
#include "gamedata/FriendVO.h"
#include "gamedata/MoneyUtil.h"
#include "othermanUI.h"
#include "screens/widgets/MobileOtherView.h"
#include "script/Offer.h"
#include "world/map/MapUtil.h"

namespace {

// Another player. A tap on his head offers what one can do with him.
class Mother3DView : public TargetFrame<othermanUI, UsData> {
public:
    Mother3DView() {
        kuang.removeSelf();
        click(chakan, &Mother3DView::offer);
        addEvent(Events::Click_other, &Mother3DView::setData);
    }
    void setData(const AnData* other) { choose(other); }

private:
    void refresh(UsData& data) override {
        std::string face = "png.zuoshang." + std::to_string(data.faction) + "_" + std::to_string(data.gender);
        if (chakan.skin() != face) chakan.skin(face);
        name_lab.text(MapUtil::getKfName(data.id, data.nickname));
        level.text(std::to_string(data.lvl) + "级");
        lingpai1.text(shown(data.hp) + "/" + shown(data.maxhp));
        hp_bar.value(data.maxhp > 0 ? static_cast<double>(data.hp) / static_cast<double>(data.maxhp) : 0);
    }
    // There is room for twice eight digits.
    static std::string shown(int64_t life) { return MoneyUtil::getMoneyShowStr(static_cast<double>(life), 1e8); }
    void offer() {
        if (MapUtil::isKFmap()) return alertLanguage(1001400);
        if (UsData* data = target())
            session<MobileOtherView>().showOther(
                FriendVO{.id = data->id, .name = MapUtil::getKfName(data->id, data->nickname)},
                {UserGNControl::LOOK, UserGNControl::Team, UserGNControl::Jiaoyi, UserGNControl::ADDfriend});
    }
};

const Registered<Mother3DView> motherFrame;
const OfferMember shows("setData", &Mother3DView::setData);  // for scripts

}  // namespace

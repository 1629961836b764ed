#include "combat/events.h"
#include "features/social/targets/TargetFrame.h"
#include "gamedata/FriendVO.h"
#include "gamedata/MoneyUtil.h"
#include "othermanUI.h"
#include "screens/widgets/MobileOtherView.h"
#include "script/Offer.h"
#include "world/map/MapUtil.h"

namespace {

// The frame for another player as the target. A tap on his face opens a menu with actions for him.
class Mother3DView : public TargetFrame<othermanUI, UsData> {
public:
    Mother3DView() {
        frameImage.removeSelf();
        click(faceImage, &Mother3DView::openMenu);
        addEvent(Events::Click_other, &Mother3DView::setData);
    }
    void setData(const AnData* player) { choose(player); }

private:
    void refresh(UsData& data) override {
        std::string face = "png.zuoshang." + std::to_string(data.faction) + "_" + std::to_string(data.gender);
        if (faceImage.skin() != face) faceImage.skin(face);
        nameLabel.text(MapUtil::getKfName(data.id, data.nickname));
        levelLabel.text(std::to_string(data.lvl) + "级");
        lifeLabel.text(shortNumber(data.hp) + "/" + shortNumber(data.maxhp));
        lifeBar.value(data.maxhp > 0 ? static_cast<double>(data.hp) / static_cast<double>(data.maxhp) : 0);
    }
    // The label has room for two numbers with eight digits. Longer ones are shortened.
    static std::string shortNumber(int64_t life) { return MoneyUtil::getMoneyShowStr(static_cast<double>(life), 1e8); }
    void openMenu() {
        constexpr int32_t notBetweenServers = 1001400;
        using Do = UserGNControl;
        if (MapUtil::isKFmap()) return alertLanguage(notBetweenServers);
        UsData* data = target();
        if (!data) return;
        FriendVO player{.id = data->id, .name = MapUtil::getKfName(data->id, data->nickname)};
        session<MobileOtherView>().showOther(player, {Do::LOOK, Do::Team, Do::Jiaoyi, Do::ADDfriend});
    }
};

const Registered<Mother3DView> motherFrame;
const OfferMember setData("setData", &Mother3DView::setData);  // for scripts

}  // namespace

#include "login/WallowAlert.h"

#include "config/ServerConfig.h"
#include "fangchenmi1UI.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "login/TamselUtil.h"
#include "screens/panels/room.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

namespace {

constexpr int mostAwards = 7;

// What one gets for giving his real name, in the place of a picture of the layout.
BaseBoxpanel& addAwards(UIBase3D& window, const Image& place) {
    auto& awards = window.add<BaseBoxpanel>(mostAwards, 1);
    awards.y(place.y() + (place.height() - awards.height()) / 2);
    awards.targetObj(place.x(), place.width());
    setAwaditem(awards, table("fangchenmi")["award_item"], table("fangchenmi")["award_num"]);
    return awards;
}

// The award by itself. No button leads here: a server or a script may open it.
struct FangChenmiView : fangchenmi1UI {
    FangChenmiView() {
        addAwards(*this, item1);
        click(but_tijiao, [this] {
            SendEvent(Events::s_wallow, ServerConfig::cm, 1);
            close({});
        });
    }
};
const Registered<FangChenmiView> fangchenmi("fangchenmi");

}  // namespace

WallowAlert::WallowAlert() : awards_(addAwards(*this, item1)) {
    item1.removeSelf();
    click(but_2, &WallowAlert::act);
    addEvent(Events::updatecm, [this] {
        if (action_ == Verify && ServerConfig::cm) close({});  // he has given his name
    });
}

void WallowAlert::alertText(const std::string& text, bool isAsked) {
    zt1.text(text);
    updateState();
    if (isAsked) show();
    else comeBack();
}

// Whoever hasn't answered it sees it again when he has time; what takes its place now isn't there yet.
void WallowAlert::close(const std::string& type) {
    fangchenmitishiUI::close(type);
    if (type == "other") callLater(&WallowAlert::comeBack);
}

void WallowAlert::comeBack() {
    if (!isPopup() && takeTurn(Turn::News, then(&WallowAlert::comeBack), this)) show();
}

void WallowAlert::updateState() {
    bool isQualified = ServerConfig::cmObj["gift_qualification"].truthy();
    if (!ServerConfig::cm) action_ = Verify;
    else action_ = isQualified && session<UserData>().fangAwardState == 0 ? TakeAward : Close;
    constexpr const char* labels[] = {"前往认证", "领取奖励", "我知道了"};
    but_2.label(labels[action_]);
    awards_.visible(action_ != Close);
}

void WallowAlert::act() {
    if (action_ == Verify) return TamselUtil::openCM();
    if (action_ == TakeAward) SendEvent(Events::s_wallow, ServerConfig::cm, 1);
    close({});
}

static const Offer<&WallowAlert::updateState> forScripts;
static const OfferAs limits("WallowAlert.alertText", [](std::string text) { session<WallowAlert>().alertText(text); });

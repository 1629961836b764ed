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

constexpr int slotCount = 7;  // the items of the reward that are visible without scrolling

// Adds the items that the player gets for giving his real name. `place` is a picture in the layout that marks their
// place.
BaseBoxpanel& addAwards(UIBase3D& window, const Image& place) {
    auto& awards = window.add<BaseBoxpanel>(slotCount, 1);
    awards.y(place.y() + (place.height() - awards.height()) / 2);
    awards.targetObj(place.x(), place.width());
    setAwaditem(awards, table("fangchenmi")["award_item"], table("fangchenmi")["award_num"]);
    return awards;
}

// The window in which the player takes the reward for giving his real name. The game itself never opens it, but the
// server or a package's script can do so.
struct FangChenmiView : fangchenmi1UI {
    FangChenmiView() {
        addAwards(*this, awardsImage);
        click(claimButton, [this] {
            SendEvent(Events::s_wallow, ServerConfig::cm, 1);
            close({});
        });
    }
};
const Registered<FangChenmiView> fangchenmi("fangchenmi");

}  // namespace

WallowAlert::WallowAlert() : awards_(addAwards(*this, awardsImage)) {
    awardsImage.removeSelf();
    click(actionButton, &WallowAlert::act);
    addEvent(Events::updatecm, [this] {
        bool hasGivenName = action_ == Verify && ServerConfig::cm;
        if (hasGivenName) close({});
    });
}

void WallowAlert::alertText(const std::string& text, bool isAsked) {
    messageLabel.text(text);
    updateState();
    if (isAsked) show();
    else showWhenFree();
}

// If the message was closed because another window needed its place, it is shown again later. The other window isn't
// open yet when this function runs, so showWhenFree() has to be called afterwards.
void WallowAlert::close(const std::string& type) {
    fangchenmitishiUI::close(type);
    bool isDisplaced = type == "other";
    if (isDisplaced) callLater(&WallowAlert::showWhenFree);
}

// Shows the message as soon as the player has time to read it.
void WallowAlert::showWhenFree() {
    if (isPopup()) return;
    bool mayShow = takeTurn(Turn::News, then(&WallowAlert::showWhenFree), this);
    if (mayShow) show();
}

void WallowAlert::updateState() {
    bool isNameKnown = ServerConfig::cm != 0;
    bool isAwardReady = ServerConfig::cmObj["gift_qualification"].truthy() && session<UserData>().fangAwardState == 0;
    if (!isNameKnown) action_ = Verify;
    else action_ = isAwardReady ? TakeAward : Close;
    constexpr const char* labels[] = {"前往认证", "领取奖励", "我知道了"};
    actionButton.label(labels[action_]);
    awards_.visible(action_ != Close);
}

void WallowAlert::act() {
    if (action_ == Verify) return TamselUtil::openCM();
    if (action_ == TakeAward) SendEvent(Events::s_wallow, ServerConfig::cm, 1);
    close({});
}

static const Offer<&WallowAlert::updateState> forScripts;
static const OfferAs limits("WallowAlert.alertText", [](std::string text) { session<WallowAlert>().alertText(text); });

#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/window/events.h"
#include "gamedata/UserData.h"
#include "hanghuiUI.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "script/Screen.h"
#include "world/replication/events.h"

namespace {

const Screen<UIBase3D> pages[] = {"HinfoNew", "Hhanghuihongbao", "HCangku", "HangHuiJianZhuNew", "Hlist"};
const Screen<UIBase3D> founding("Hcreat");

// The window of the guild (行会). A player without a guild sees a page in its place, where he can join or found one.
class HanghuiViewNew : public hanghuiUI {
public:
    HanghuiViewNew() {
        UIButton* buttons[] = {&infoTab, &benefitsTab, &storeTab, &buildingsTab, &guildsTab};
        for (size_t i = 0; i < std::size(pages); ++i)
            tabs_.additem(*buttons[i], *pages_.emplace_back(pages[i].fresh()));
        foundingPage_->setPosition(pageBox.x(), pageBox.y());
        redrawOn(Events::s_familychange, &HanghuiViewNew::showPages);  // the player has joined or left a guild
        // This isn't a RedDot, because a red packet doesn't mark the button of the guild on the main screen as well. A
        // prompt on the main screen reports it.
        followTishi(benefitsTab, benefitsTab.width() - 24, -2, [] {
            const auto& guild = session<HanghuiNewControl>();
            return !guild.packets.empty() || guild.yaotimes().left > 0;
        });
        addEvent(Events::s_gethongbaojie, [this] { tabs_.setindex(Benefits); });  // a tap on a red packet in the chat
    }
    // The caller says in `tag` where the window opens. A number is the page inside the tab `index`; prompts on the main
    // screen give it. Any text means the red packets; a red packet in the chat gives it.
    void opened() override {
        if (const auto* page = std::any_cast<int>(&tag); page && myself().familyId) {
            tabs_.setindex(-1);  // the tab reads `viewData` when it is selected again
            pages_[static_cast<size_t>(index)]->viewData = *page;
        }
        SendEvent(Events::s_myfamilyinfo);       // requests the record of the guild,
        SendEvent(Events::s_h_tuteng);           // the buildings,
        SendEvent(Events::s_sendonlinetimenum);  // and the dice game
        bool isForPackets = std::any_cast<std::string>(&tag);
        tag.reset();
        showPages();
        if (!myself().familyId) return;
        tabs_.setindex(isForPackets ? Benefits : index);
        if (isForPackets) SendEvent(Events::s_gethongbaojie);
    }

private:
    enum Tab { Info, Benefits };

    // Shows the tabs of the guild, or the page for players without a guild.
    void showPages() {
        bool isMember = myself().familyId != 0;
        showIf(isMember, tabs_, infoTab, benefitsTab, storeTab, buildingsTab, guildsTab);
        if (isMember) {
            foundingPage_->removeSelf();
            if (tabs_.index() < 0) tabs_.setindex(Info);
        } else {
            if (!foundingPage_->parent()) addChild(foundingPage_);
            tabs_.setindex(-1);  // the pages still show the player's last guild
        }
    }

    std::vector<std::shared_ptr<UIBase3D>> pages_;
    std::shared_ptr<UIBase3D> foundingPage_ = founding.fresh();
    TabPane& tabs_ = addOver<TabPane>(pageBox);
};

const Registered<HanghuiViewNew> hanghui("hanghui");

}  // namespace

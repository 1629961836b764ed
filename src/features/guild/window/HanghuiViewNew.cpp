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

// The window of the guild. Who has none finds others there, or founds one.
class HanghuiViewNew : public hanghuiUI {
public:
    HanghuiViewNew() {
        UIButton* buttons[] = {&but_xinxi, &but_hongbao, &but_cangku, &but_jianzhu, &but_liebiao};
        for (size_t i = 0; i < std::size(pages); ++i)
            tabs_.additem(*buttons[i], *pages_.emplace_back(pages[i].fresh()));
        cearte_->setPosition(vie_page.x(), vie_page.y());
        redrawOn(Events::s_familychange, &HanghuiViewNew::setCreat);
        // Red packets are told of by a prompt, and have a dot here alone.
        followTishi(but_hongbao, but_hongbao.width() - 24, -2, [] {
            const auto& guild = session<HanghuiNewControl>();
            return !guild.packets.empty() || guild.yaotimes().left > 0;
        });
        addEvent(Events::s_gethongbaojie, [this] { tabs_.setindex(Packets); });
    }
    // Prompts lead to a page of a tab, and a red packet in the chat to where those are.
    void opened() override {
        if (const auto* page = std::any_cast<int>(&tag); page && myself().familyId) {
            tabs_.setindex(-1);  // one that was open before hears of it when it comes on the stage
            pages_[static_cast<size_t>(index)]->viewData = *page;
        }
        SendEvent(Events::s_myfamilyinfo);
        SendEvent(Events::s_h_tuteng);
        SendEvent(Events::s_sendonlinetimenum);
        bool isForPacket = std::any_cast<std::string>(&tag);
        tag.reset();
        setCreat();
        if (!myself().familyId) return;
        tabs_.setindex(isForPacket ? Packets : index);
        if (isForPacket) SendEvent(Events::s_gethongbaojie);
    }

private:
    enum Tab { Info, Packets };

    void setCreat() {
        bool isIn = myself().familyId != 0;
        showIf(isIn, tabs_, but_xinxi, but_hongbao, but_cangku, but_jianzhu, but_liebiao);
        if (isIn) cearte_->removeSelf();
        else if (!cearte_->parent()) addChild(cearte_);
        if (!isIn) tabs_.setindex(-1);  // the pages show the guild that he was in
        else if (tabs_.index() < 0) tabs_.setindex(Info);
    }

    std::vector<std::shared_ptr<UIBase3D>> pages_;
    std::shared_ptr<UIBase3D> cearte_ = founding.fresh();
    TabPane& tabs_ = addOver<TabPane>(vie_page);
};

const Registered<HanghuiViewNew> hanghui("hanghui");

}  // namespace

#include "chengweivipUI.h"
#include "features/mall/privileges/Privileges.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "vipshengjitishiUI.h"
#include "viptieyanUI.h"
#include "viptiyanjieshuUI.h"

namespace {

enum Tab { OfPrivileges, OfVip };

void openTab(Tab tab) {
    if (!UIopenManager::isOpen("quanli")) UIopenManager::Open({"quanli", tab, MenuParams::OPEN});
}

// The message that the player has reached a VIP level. It stands above the fight and closes by itself.
struct VipAlert : vipshengjitishiUI {
    VipAlert() {
        popupCenter(false);
        click(vipButton, [] { UIopenManager::Open({"quanli", OfVip, MenuParams::OPEN}); });
        click(closeButton, [this] { close("close"); });
    }
    void show() override {
        constexpr int readingTime = 6000;
        constexpr double aboveFights = 113;
        standInColumn(*this, Rank::Gain, Anchor::Near, aboveFights);
        if (!takeTurn(Turn::News, then(&VipAlert::show), this)) return;
        closeOther = false;
        vipshengjitishiUI::show();
        whenRead(*this, readingTime, then([this] { close(); }));
        fill(myself().vip);
    }
    void fill(int32_t level) {
        constexpr int combatPower = 3;  // an index in the list of attributes
        titleLabel.text("恭喜成为VIP" + std::to_string(level));
        const Value& row = table("VIP")["vip_item"][level - 1];
        showIf(!row.isNull(), powerLabel, perkList);
        powerLabel.text("VIP战斗力 +" + row["property"][combatPower].s());
        showPerks(perkList, row.s(perksColumn));
    }
};

// The player can have a VIP level on trial for some time. These two windows open when it begins and when it ends.
struct VipTiYanStart : viptieyanUI {
    VipTiYanStart() {
        click(vipButton, [] { openTab(OfVip); });
    }
};
struct VipTiYanJieShu : viptiyanjieshuUI {
    VipTiYanJieShu() {
        closeOther = false;
        click(vipButton, [this] {
            openTab(OfPrivileges);
            close("ok");
        });
    }
    // Shows the window. If the trial ends during a fight, the window waits until the fight is over.
    void show() override {
        if (takeTurn(Turn::News, then(&VipTiYanJieShu::show), this, !isInFight())) viptiyanjieshuUI::show();
    }
};

// The window for a player who wants to use something that needs a higher VIP level.
struct VipTishiView : chengweivipUI {
    VipTishiView() {
        closeOther = false;
        click(vipButton, [this] {
            close("ok");
            UIopenManager::Open({"quanli", OfVip, MenuParams::OPEN});
        });
    }
};

const Registered<VipAlert> rose("vipshengji", BesideTheWorld);
const Registered<VipTiYanStart> begins("viptiyan", BesideTheWorld);
const Registered<VipTiYanJieShu> ends("chengweivip", BesideTheWorld);
const Registered<VipTishiView> wanted("viptishi");

}  // namespace

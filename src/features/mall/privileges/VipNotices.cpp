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

// Another VIP level, and what it brings. It comes in the middle of a fight: above it, and only for a moment.
struct VipAlert : vipshengjitishiUI {
    VipAlert() {
        popupCenter(false);
        click(btn_qianwang, [] { UIopenManager::Open({"quanli", OfVip, MenuParams::OPEN}); });
        click(but_guanbi, [this] { close("close"); });
    }
    void show() override {
        constexpr int toRead = 6000;
        standInColumn(*this, Rank::Gain, Anchor::Near, 113);
        if (!takeTurn(Turn::News, then(&VipAlert::show), this)) return;
        closeOther = false;
        vipshengjitishiUI::show();
        whenRead(*this, toRead, then([this] { close(); }));
        int32_t level = myself().vip;
        clip_yishengji2.text("恭喜成为VIP" + std::to_string(level));
        const Value& row = table("VIP")["vip_item"][level - 1];
        showIf(!row.isNull(), vip_zhanli, vip_list);
        vip_zhanli.text("VIP战斗力 +" + row["property"][3].s());
        showPerks(vip_list, row.s("xxx"));
    }
};

// A level to try for a while: its beginning and its end.
struct VipTiYanStart : viptieyanUI {
    VipTiYanStart() {
        click(lab_chengweivip, [] { openTab(OfVip); });
    }
};
struct VipTiYanJieShu : viptiyanjieshuUI {
    VipTiYanJieShu() {
        closeOther = false;
        click(but_vip, [this] {
            openTab(OfPrivileges);
            close("ok");
        });
    }
    // The time runs out whatever he is doing.
    void show() override {
        if (takeTurn(Turn::News, then(&VipTiYanJieShu::show), this, !isInFight())) viptiyanjieshuUI::show();
    }
};

// Something asks for a higher level.
struct VipTishiView : chengweivipUI {
    VipTishiView() {
        closeOther = false;
        click(but_vip, [this] {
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

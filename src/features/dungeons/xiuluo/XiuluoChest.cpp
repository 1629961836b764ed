#include "features/dungeons/xiuluo/XiuluoChest.h"

#include "config/GlobalConfig.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "script/session.h"
#include "world/notices/events.h"

static const ScriptEvent<bool> s_xiuluostate("s_xiuluostate");  // the guard is back

XiuluoChest::XiuluoChest() {
    follow(*this, [this] { return isOpen(); }).tell([](bool isOpen) {
        if (!isOpen) UIopenManager::closeDialog("xiuluochest");
        SendEvent(s_xiuluostate, !isOpen);
    });
    addEvent(Events::XIULUOBAOZANG_UPDATE, [this](int32_t back) { xiuluoBaozang_time = back; });
    addEvent(Events::funbenOver, [this](int32_t id) {
        auto now = GlobalConfig::serverSeconds();
        if (id == FubenDataControl::dungeonOf(MAP_XIULUO))
            xiuluoBaozang_time = now + table("union")[1][0].i("open_time");
    });
}

int32_t XiuluoChest::left() const { return std::max(GlobalConfig::daojishi(xiuluoBaozang_time), 0); }

const Value& XiuluoChest::today() {
    static const Value none;
    const Value* found = &none;
    for (const Value::Field& set : table("union").fields()) {
        const Value& days = set.value[0]["day"];
        if (days[0].i() <= DateUtil::Mydays() && DateUtil::Mydays() <= days[1].i()) found = &set.value;
    }
    return *found;
}

static const Controller<XiuluoChest> xiuluoChest;
static const RedDot isBack("yongzhezhilu", 4, [] {
    const Value& scene = table("scene")[MAP_XIULUO];
    return !scene.isNull() && reachLvl(scene.i("lvl"), Silently) && !session<XiuluoChest>().isOpen();
});

static const Offer<&XiuluoChest::xiuluoBaozang_time> onBlackboard("GlobalVar");
static const OfferAs guard[] = {
    {"GlobalVar.xiuluoBaozang_time=", [](int32_t back) { session<XiuluoChest>().xiuluoBaozang_time = back; }},
    {"GlobalVar.xiuluoBossKill", Told{[] { return int32_t{session<XiuluoChest>().isOpen()}; }}},
    {"GlobalVar.xiuluoBossKill=", [](int32_t) {}},  // follows from the time
};

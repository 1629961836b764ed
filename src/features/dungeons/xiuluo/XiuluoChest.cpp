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

static const ScriptEvent<bool> s_xiuluostate("s_xiuluostate");  // whether the boss that guards the chest is alive

XiuluoChest::XiuluoChest() {
    follow(*this, [this] { return isOpen(); }).tell([](bool isOpen) {
        if (!isOpen) UIopenManager::closeDialog("xiuluochest");
        SendEvent(s_xiuluostate, !isOpen);
    });
    addEvent(Events::XIULUOBAOZANG_UPDATE, [this](int32_t returnTime) { xiuluoBaozang_time = returnTime; });
    addEvent(Events::funbenOver, [this](int32_t dungeon) {
        if (dungeon != FubenDataControl::dungeonOf(MAP_XIULUO)) return;
        xiuluoBaozang_time = GlobalConfig::serverSeconds() + table("union")[1][0].i("open_time");
    });
}

int32_t XiuluoChest::left() const { return std::max(GlobalConfig::daojishi(xiuluoBaozang_time), 0); }

// Returns the rules for opening the chest today. The table has several sets of rules, each for a range of days of the
// server.
const Value& XiuluoChest::today() {
    static const Value none;
    const Value* rules = &none;
    int32_t day = DateUtil::Mydays();
    for (const Value::Field& set : table("union").fields()) {
        const Value& days = set.value[0]["day"];
        if (days[0].i() <= day && day <= days[1].i()) rules = &set.value;
    }
    return *rules;
}

static const Controller<XiuluoChest> xiuluoChest;
// The red dot on the bosses' window: the boss that guards the chest is alive, and the player can fight it.
static const RedDot isBack("yongzhezhilu", 4, [] {
    const Value& scene = table("scene")[MAP_XIULUO];
    bool mayEnter = !scene.isNull() && reachLvl(scene.i("lvl"), Silently);
    return mayEnter && !session<XiuluoChest>().isOpen();
});

static const Offer<&XiuluoChest::xiuluoBaozang_time> onBlackboard("GlobalVar");
static const OfferAs guard[] = {
    {"GlobalVar.xiuluoBaozang_time=", [](int32_t time) { session<XiuluoChest>().xiuluoBaozang_time = time; }},
    {"GlobalVar.xiuluoBossKill", Told{[] { return int32_t{session<XiuluoChest>().isOpen()}; }}},
    {"GlobalVar.xiuluoBossKill=", [](int32_t) {}},  // the value isn't kept, because it follows from the time
};

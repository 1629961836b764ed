#include "features/chat/ChatLinks.h"

#include "base/lists.h"
#include "base/number.h"
#include "base/owner.h"
#include "base/text.h"
#include "features/chat/events.h"
#include "features/guild/window/events.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/FriendVO.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/MobileOtherView.h"
#include "screens/widgets/TaskUtil.h"
#include "world/replication/FlyControl.h"

namespace {

using Parts = std::vector<std::string_view>;

int32_t numberAt(const Parts& parts, size_t i) { return i < parts.size() ? toInt(toNumber(parts[i])) : 0; }

bool isRoute(const Parts& parts) {
    auto isNumber = [](std::string_view part) {
        return !part.empty() && part.find_first_not_of("0123456789") == part.npos;
    };
    return parts.size() == 4 && !any(parts, [&](std::string_view part) { return !isNumber(part); });
}

// Stations of a scene may open some days after the server, or after it was merged.
bool checkOpeningDay(int32_t scene) {
    for (const Value::Field& station : table("post").fields()) {
        if (!any(station.value["scene"].items(), [&](const Value& served) { return served.i() == scene; })) continue;
        int32_t opened = station.value.i("kaifu_zhihou"), merged = station.value.i("hefu_zhihou");
        if (opened > 0 && !DateUtil::isHeOrOpen() && DateUtil::kfDayNum() + 1 < opened) {
            Alert(language(200779, opened));
            return false;
        }
        if (merged > 0 && DateUtil::isHeOrOpen() && DateUtil::hfDayNum() < merged) {
            Alert(language(207779, merged));
            return false;
        }
        return true;
    }
    return true;
}

// Into another scene he flies to where one arrives there, and walks on.
void travel(int32_t scene, Cell cell) {
    AutoRouteVO goal{.sceneId = scene, .cell = cell};
    if (scene == myself().sceneId) return SendEvent(Events::player_automove, goal, false, true);
    if (!checkOpeningDay(scene)) return;
    const Value& entry = table("cszb")[scene];
    if (entry.isNull()) return Alert("不同场景无法寻路");
    AutoRouteVO way = goal;
    way.cell = Cell{entry.i("postx"), entry.i("posty")};
    session<FlyControl>().Fly(way, FlyControl::OnWay, goal, true);
}

void openPanel(const std::string& key, int tab, const ChatObjVO& line) {
    if (key != "paimaihang" || line.otherName.empty()) return TaskUtil::openTab(key, tab);
    UIopenManager::Open({.type = key, .index = tab, .action = MenuParams::OPEN, .tag = line.otherName});
}

void openRedPackets() {
    if (UIopenManager::isOpen("hanghui")) return SendEvent(Events::s_gethongbaojie);
    UIopenManager::Open({.type = "hanghui", .action = MenuParams::OPEN, .tag = std::string("hongbao")});
}

}  // namespace

void exeChatLink(const std::string& data, const ChatObjVO& line) {
    Parts parts = split(data, ',');
    if (isRoute(parts)) return TaskUtil::exeStr(data);
    if (parts.size() == 1 && any(line.Flauntarr, [&](auto& item) { return std::to_string(item.id) == data; }))
        return SendEvent(Events::s_flauntinfo, numberAt(parts, 0));
    if (data.find("&&") != data.npos) return travel(numberAt(parts, 0), {numberAt(parts, 1), numberAt(parts, 2)});

    std::string argument(parts.size() > 1 ? parts[1] : "");
    if (parts[0] == "open") openPanel(argument, numberAt(parts, 2), line);
    else if (parts[0] == "pro") Hooks::showTips(MoreUtil::getVobycid(numberAt(parts, 1)), false, "chat");
    else if (parts[0] == "hongbao") openRedPackets();
    else if (parts[0] == "user" && line.id && line.id != myself().id) {
        FriendVO other;
        other.id = line.id;
        other.name = line.sendName;
        other.gender = line.sex;
        other.faction = line.faction;
        other.lvl = line.lvl;
        session<MobileOtherView>().showOther(other);
    }
}

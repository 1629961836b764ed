#include "screens/widgets/TaskUtil.h"

#include "base/HtmlUtil.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/events.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/RegExp.h"
#include "velm/Label.h"

#include <algorithm>

namespace {

constexpr std::string_view opening = "<mb>", closing = "</mb>";

bool isKey(std::string_view key) {
    auto isAllowed = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) || c == '_'; };
    return !key.empty() && std::ranges::all_of(key, isAllowed);
}
bool isNumber(std::string_view digits) {
    return !digits.empty() && std::ranges::all_of(digits, [](char c) { return c >= '0' && c <= '9'; });
}

// Replaces parts of a text by what `replacementOf` returns for each. It begins with the last part, so that the
// positions of the others stay valid.
template <class Part, class F>
std::string replaceParts(std::string text, const std::vector<Part>& parts, F replacementOf) {
    for (auto part = parts.rbegin(); part != parts.rend(); ++part)
        text.replace(part->at, part->size, replacementOf(*part));
    return text;
}

std::string linkTo(const RouteTarget& target) {
    auto route = target.route();
    if (!route) return "";
    std::string link = std::to_string(target.scene);
    for (int32_t number : {route->thingId, route->cell->x, route->cell->y}) link += "," + std::to_string(number);
    return link;
}

// The state of a task as a text, such as "[可接取]". Empty for entries of the list that aren't real tasks.
std::string stateName(const TaskTrackItemVO& task) {
    using Task = TaskTrackItemVO;
    constexpr int32_t names[] = {10030, 10032, 10033, 100353, 100352};
    constexpr int32_t lastOfSideTasks = 400000005, lastOfOthers = 900000130;  // larger ids have no state
    if (task.tState < Task::ACCEPT || task.tState > Task::DELIVER) return "";
    if (task.typeindex() == Task::T_tafang && task.tID > lastOfSideTasks) return "";
    if (task.typeindex() == Task::T_OTHER && task.tID > lastOfOthers) return "";
    return "[" + language(names[task.tState]) + "]";
}

}  // namespace

// Finds the links to panels in a text: "<mb>beibao,背包,2</mb>" opens tab 2 of the panel "beibao", and the player reads
// "背包". Links that are written wrongly are skipped.
std::vector<TaskUtil::OpenVo> TaskUtil::getOpenVo(std::string_view text) {
    std::vector<OpenVo> panels;
    for (size_t at = text.find(opening); at != text.npos; at = text.find(opening, at + 1)) {
        size_t end = text.find(closing, at);
        if (end == text.npos) break;
        std::string_view content = text.substr(at + opening.size(), end - at - opening.size());
        size_t firstComma = content.find(','), lastComma = content.rfind(',');
        bool hasThreeParts = firstComma != lastComma;
        if (!hasThreeParts) continue;
        std::string_view key = content.substr(0, firstComma), index = content.substr(lastComma + 1);
        std::string_view label = content.substr(firstComma + 1, lastComma - firstComma - 1);
        bool isValid = isKey(key) && isNumber(index) && label.find_first_of("</") == label.npos;
        if (!isValid) continue;
        panels.push_back({std::string(key), std::string(label), Value(index).i(), at, end + closing.size() - at});
    }
    return panels;
}

std::string TaskUtil::regView(std::string text, std::string_view color) {
    auto panels = getOpenVo(text);
    return replaceParts(std::move(text), panels, [&](const OpenVo& panel) {
        return hrefAndU(panel.label, "open," + panel.key + "," + std::to_string(panel.index), color).markup;
    });
}

std::string TaskUtil::RegTrakName(std::string text, std::string_view color, bool asLink) {
    auto targets = RouteTarget::in(text);
    return replaceParts(std::move(text), targets, [&](const RouteTarget& target) {
        return asLink ? hrefAndU(target.name(), linkTo(target), color).markup : colored(color, target.name()).markup;
    });
}

std::string TaskUtil::genTrackHtml(std::string text, int32_t value, int32_t total) {
    constexpr int32_t transmigrations = 1000;  // a level to reach may be a transmigration level, above this number
    constexpr std::string_view placeholder = "$1";
    text = RegTrakName(std::move(text), GREEN);
    int32_t done = value % transmigrations, wanted = total % transmigrations;
    size_t at = text.find(placeholder);
    if (wanted && at != text.npos)
        text.replace(at, placeholder.size(), " " + std::to_string(done) + "/" + std::to_string(wanted));
    return regView(std::move(text));
}

std::string TaskUtil::getTaskHeadtext(const TaskTrackItemVO& task) {
    Html name = colored("#f8b551", task.taskname() + " ");
    if (task.maxNum > 1)
        return name + colored("#fff100", "(" + std::to_string(task.num) + "/" + std::to_string(task.maxNum) + ")");
    return name + colored(GREEN, stateName(task));
}

std::string TaskUtil::getStrName(const std::string& text) {
    std::string name;
    for (const RouteTarget& target : RouteTarget::in(text))
        if (std::string found = target.name(); !found.empty()) name = found;
    auto panels = getOpenVo(text);
    return name.empty() && !panels.empty() ? panels.back().label : name;
}

// Follows a link that the player has tapped. There are three kinds: "open,beibao,2" opens tab 2 of the panel "beibao",
// "(scene,thing,x,y)" leads the role to a place, and "<mb>" opens panels, see getOpenVo().
void TaskUtil::exeStr(const std::string& text, const PropsVO* item) {
    // If there are brackets, they contain the link, and a name stands before them.
    size_t bracket = text.find('('), closingBracket = text.find(')', bracket);
    std::string_view link = text;
    if (bracket != link.npos) link = link.substr(bracket + 1, closingBracket - bracket - 1);
    auto words = split(link, ',');
    bool opensPanel = words.size() > 1 && words[0] == "open";
    if (opensPanel) {
        int tab = words.size() > 2 ? Value(words[2]).i() : 0;
        return openTab(std::string(words[1]), tab);
    }
    auto route = getAutoVobyTaskStr(text);  // the way to the place, or nothing if the text has none
    if (!route) route = getAutoVobyTaskStr("(" + text + ")");
    if (route) flyByauto(route);
    else exeOpenParams(text, item);
}

void TaskUtil::exeOpenParams(const std::string& text, const PropsVO* item) {
    for (const OpenVo& panel : getOpenVo(text)) {
        if (panel.key != "xuanzejiangli") UIopenManager::Open({panel.key, panel.index, MenuParams::OPEN});
        else if (item) UIopenManager::Open({.type = panel.key, .tag = *item});
    }
}

void TaskUtil::flyByauto(const std::optional<AutoRouteVO>& route) {
    if (route) Prompts::Fly(*route);
    else Alert("飞行错误");
}

// Whether the player wears one of the treasures that have a skill.
static bool wearsTreasure() {
    constexpr int32_t firstPart = 19, lastPart = 23;
    return std::ranges::any_of(session<ItemDataManager>().EQarr(), [](const auto& item) {
        return item && item->part >= firstPart && item->part <= lastPart;
    });
}

// Opens a tab of a panel if the player has the level for it in the table "system_open".
void TaskUtil::openTab(const std::string& key, int tab) {
    constexpr int32_t levelTooLow = 140080, transmigrationTooLow = 140083, noTreasure = 1900167;
    constexpr int32_t transmigrations = 1000;  // levels above this number are transmigration levels
    if (key == "weiduan") return SendEvent(Events::suffer_button_open, key);
    if (key == "ZhenBaoJiNeng" && !wearsTreasure()) return AlertCode(noTreasure);
    int32_t level = table("system_open")[key]["open_realm"][tab].i();
    if (hasReached(level)) return UIopenManager::Open({key, tab, MenuParams::OPEN});
    if (level > transmigrations) Alert(language(transmigrationTooLow, level % transmigrations));
    else Alert(language(levelTooLow, level));
}

static const Answer follows(Prompts::exeStr, [](const std::string& text) { TaskUtil::exeStr(text); });

// For scripts.
static const Offer<&TaskUtil::getStrName, &TaskUtil::getTaskHeadtext, &TaskUtil::GREEN> leadsTo;
static const Offer<&getThingVo, &getAutoVobyTaskStr> routes("TaskUtil");
static ScriptValue pattern(const char* source, std::string_view flags) {
    return std::make_shared<RegExp>(source, flags);
}
static const OfferAs taskLinks[] = {
    {"TaskUtil.regTaget", Told{[] { return pattern("\\(([0-9]+),([0-9]+),([0-9]+),([0-9]+)\\)", "g"); }}},
    {"TaskUtil.regView", Told{[] { return pattern("<mb>([a-zA-Z_]+),([^</]*),([0-9]+)</mb>", "g"); }}},
    {"TaskUtil.chuanSongReg", Told{[] { return pattern("\\(.*\\)", ""); }}},
    {"TaskUtil.exeStr", [](std::string text) { TaskUtil::exeStr(text); }},
    {"TaskUtil.exeOpenParams", [](std::string text) { TaskUtil::exeOpenParams(text); }},
    {"TaskUtil.flyByauto", [](std::optional<AutoRouteVO> route) { TaskUtil::flyByauto(route); }},
    {"TaskUtil.RegTrakName", &TaskUtil::RegTrakName, true},
    {"TaskUtil.getThingpos",
     [](int32_t scene, int32_t thing) {
         return linkTo({scene, thing});
     }},
    {"TaskUtil.getAutoVoByid",
     [](int32_t scene, int32_t thing) {
         return RouteTarget{scene, thing}.route();
     }},
    {"TaskUtil.getexeName",
     [](int32_t thing) {
         return RouteTarget{0, thing}.name();
     }},
    {"TaskUtil.getLongChengAutoVo",
     [](int32_t thing) {
         return RouteTarget{MAP_LONGCHENG, thing}.route();
     }},
    {"TaskUtil.getLongChengNpcPos",
     [](int32_t thing) {
         auto route = RouteTarget{MAP_LONGCHENG, thing}.route();
         return route ? route->cell : std::nullopt;
     }},
    // Returns an array with the key and the tab of each panel: [key, tab, key, tab].
    {"TaskUtil.getOpenVo",
     [](std::string text) {
         std::vector<std::string> all;
         for (const TaskUtil::OpenVo& panel : TaskUtil::getOpenVo(text))
             all.insert(all.end(), {panel.key, std::to_string(panel.index)});
         return all;
     }},
    {"TaskUtil.regTaskCompTarget",
     [](std::string text, int32_t npc) {
         return replaceParts(text, RouteTarget::in(text), [npc](const RouteTarget& at) {
             return "(" + std::to_string(at.scene) + "," + std::to_string(npc) + "," + std::to_string(at.x) + "," +
                    std::to_string(at.y) + ")";
         });
     }},
    {"TaskUtil.equalTaskVo",
     [](ScriptValue one, ScriptValue other) {
         return one.truthy() && other.truthy() && one.get("tID").looselyEquals(other.get("tID"));
     }},
    {"TaskUtil.isSuperTask", [](int32_t id, std::string kind) { return TaskTrackItemVO{.tID = id}.isSuperTask(kind); }},
    {"TaskUtil.getScenceEnterPos",
     [](int32_t scene) {
         const Value& row = table("cszb")[scene];
         return row.isNull() ? std::nullopt : std::optional(Cell{row.i("postx"), row.i("posty")});
     }},
    // A label for the words of an NPC.
    {"TaskUtil.getNpclistText",
     []() -> std::shared_ptr<Owner> {
         auto words = make<Label>();
         words->width(200);
         words->isHtml(true);
         words->wordWrap(true);
         words->size(12);
         words->color(0xDCE0CB);
         words->align("left");
         words->leading(7);
         return words;
     }},
    {"TaskUtil.isShowOtherEff", [] { return table("fight_sundry")[23].truthy(); }},
    {"TaskUtil.isShowZhanli", [] { return table("fight_sundry")[24].i() == 9999; }},
};

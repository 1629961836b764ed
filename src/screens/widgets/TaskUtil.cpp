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
    auto isOfKey = [](char c) { return std::isalpha(static_cast<unsigned char>(c)) || c == '_'; };
    return !key.empty() && std::ranges::all_of(key, isOfKey);
}
bool isNumber(std::string_view digits) {
    return !digits.empty() && std::ranges::all_of(digits, [](char c) { return c >= '0' && c <= '9'; });
}

// What stands in the places of some parts of a text, from behind so that the others stay where they are.
template <class Part, class F> std::string replaceParts(std::string text, const std::vector<Part>& parts, F shown) {
    for (auto part = parts.rbegin(); part != parts.rend(); ++part) text.replace(part->at, part->size, shown(*part));
    return text;
}

std::string linkTo(const RouteTarget& target) {
    auto route = target.route();
    if (!route) return "";
    std::string link = std::to_string(target.scene);
    for (int32_t number : {route->thingId, route->cell->x, route->cell->y}) link += "," + std::to_string(number);
    return link;
}

// How far a task is; nothing for those that only explain something.
std::string stateName(const TaskTrackItemVO& task) {
    using Task = TaskTrackItemVO;
    constexpr int32_t names[] = {10030, 10032, 10033, 100353, 100352}, explained = 400000005, shown = 900000130;
    if (task.tState < Task::ACCEPT || task.tState > Task::DELIVER) return "";
    if (task.typeindex() == Task::T_tafang && task.tID > explained) return "";
    if (task.typeindex() == Task::T_OTHER && task.tID > shown) return "";
    return "[" + language(names[task.tState]) + "]";
}

}  // namespace

std::vector<TaskUtil::OpenVo> TaskUtil::getOpenVo(std::string_view text) {
    std::vector<OpenVo> all;
    for (size_t at = text.find(opening); at != text.npos; at = text.find(opening, at + 1)) {
        size_t end = text.find(closing, at);
        if (end == text.npos) break;
        std::string_view inside = text.substr(at + opening.size(), end - at - opening.size());
        size_t first = inside.find(','), last = inside.rfind(',');
        if (first == last) continue;
        std::string_view key = inside.substr(0, first), label = inside.substr(first + 1, last - first - 1),
                         index = inside.substr(last + 1);
        if (!isKey(key) || !isNumber(index) || label.find_first_of("</") != label.npos) continue;
        all.push_back({std::string(key), std::string(label), Value(index).i(), at, end + closing.size() - at});
    }
    return all;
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
    text = RegTrakName(std::move(text), GREEN);
    size_t counter = text.find("$1");
    if (total % 1000 && counter != text.npos)
        text.replace(counter, 2, " " + std::to_string(value % 1000) + "/" + std::to_string(total % 1000));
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

void TaskUtil::exeStr(const std::string& text, const PropsVO* item) {
    // A panel may have its name before it, and stands in brackets then.
    size_t opens = text.find('('), closes = text.find(')', opens);
    std::string_view panel = text;
    if (opens != panel.npos) panel = panel.substr(opens + 1, closes - opens - 1);
    auto words = split(panel, ',');
    if (words.size() > 1 && words[0] == "open")
        return openTab(std::string(words[1]), words.size() > 2 ? Value(words[2]).i() : 0);
    auto route = getAutoVobyTaskStr(text);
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

// Tabs of some panels open at levels of their own.
void TaskUtil::openTab(const std::string& key, int tab) {
    if (key == "weiduan") return SendEvent(Events::suffer_button_open, key);
    constexpr int32_t tooLow = 140080, tooFewRebirths = 140083, noTreasure = 1900167;
    bool hasTreasure = std::ranges::any_of(session<ItemDataManager>().EQarr(), [](const auto& item) {
        return item && item->part >= 19 && item->part <= 23;
    });
    if (key == "ZhenBaoJiNeng" && !hasTreasure) return AlertCode(noTreasure);
    int32_t level = table("system_open")[key]["open_realm"][tab].i();
    if (hasReached(level)) return UIopenManager::Open({key, tab, MenuParams::OPEN});
    Alert(level > 1000 ? language(tooFewRebirths, level % 1000) : language(tooLow, level));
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
    // Key and tab of each panel, one after the other.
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
    // For what an NPC says.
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

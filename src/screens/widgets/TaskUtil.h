#pragma once
#include "gamedata/RouteTarget.h"

#include <string>
#include <string_view>
#include <vector>

struct PropsVO;
struct TaskTrackItemVO;

// Texts of tasks and tables say where to go and which panel helps: "击杀哥布林(10110,500910001,0,0)" and
// "<mb>beibao,打开背包,0</mb>" become links.
struct TaskUtil {
    static constexpr const char* GREEN = "#42cf1c";

    // A panel that a text offers to open.
    struct OpenVo {
        std::string key, label;
        int index = 0;
        size_t at = 0, size = 0;  // where it stands in the text
    };
    static std::vector<OpenVo> getOpenVo(std::string_view text);
    // With links in their places.
    static std::string regView(std::string text, std::string_view color = GREEN);

    // As it is shown. "$1" is where it says how much is done.
    static std::string genTrackHtml(std::string text, int32_t value = 0, int32_t total = 0);
    // With the names of its places, which are links.
    static std::string RegTrakName(std::string text, std::string_view color, bool asLink = true);
    // The first line of a task in lists, with how far it is.
    static std::string getTaskHeadtext(const TaskTrackItemVO& task);
    // What a text leads to, for a button.
    static std::string getStrName(const std::string& text);

    // Does what a text says, or a link in it: travels to its place, or else opens its panels. Links are the same
    // without brackets, and "open,KEY,TAB". Panels that give a choice of rewards need the item that holds them.
    static void exeStr(const std::string& text, const PropsVO* item = nullptr);
    static void exeOpenParams(const std::string& text, const PropsVO* item = nullptr);
    static void flyByauto(const std::optional<AutoRouteVO>& route);
    static void openTab(const std::string& key, int tab);
};

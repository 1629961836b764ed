#pragma once
#include "gamedata/RouteTarget.h"

#include <string>
#include <string_view>
#include <vector>

struct PropsVO;
struct TaskTrackItemVO;

// Handles the links in the texts of tasks and tables. There are two kinds:
// - places: "击杀哥布林(10110,500910001,0,0)" has a scene, the id of an NPC or monster, and a cell;
// - panels: "<mb>beibao,打开背包,0</mb>" has the key of a panel, a label, and a tab.
struct TaskUtil {
    static constexpr const char* GREEN = "#42cf1c";

    // A link to a panel in a text.
    struct OpenVo {
        std::string key, label;
        int index = 0;            // the tab
        size_t at = 0, size = 0;  // the position of the link in the text
    };
    static std::vector<OpenVo> getOpenVo(std::string_view text);
    // Turns the links to panels into HTML.
    static std::string regView(std::string text, std::string_view color = GREEN);

    // Turns all links in the text of a task into HTML, and replaces "$1" by the player's progress.
    static std::string genTrackHtml(std::string text, int32_t value = 0, int32_t total = 0);
    // Turns the links to places into HTML, or with `asLink` false only into coloured names.
    static std::string RegTrakName(std::string text, std::string_view color, bool asLink = true);
    // The name of a task with its state or its progress, as the first line in lists.
    static std::string getTaskHeadtext(const TaskTrackItemVO& task);
    // The name of the place or panel to which a text leads, for the label of a button.
    static std::string getStrName(const std::string& text);

    // Follows the link in a text: leads the player to the place, or else opens the panels. `text` may also be the
    // address of an HTML link that this class has made: a place without its brackets, or "open,KEY,TAB". `item` is
    // needed only for panels in which the player chooses one of the rewards in that item.
    static void exeStr(const std::string& text, const PropsVO* item = nullptr);
    static void exeOpenParams(const std::string& text, const PropsVO* item = nullptr);
    static void flyByauto(const std::optional<AutoRouteVO>& route);
    static void openTab(const std::string& key, int tab);
};

#pragma once
#include "base/HtmlUtil.h"
#include "base/Tell.h"
#include "gamedata/ChatObjVO.h"

// How a line of the chat reads. All that players said is shown as plain text; of its markup only places, shown items
// and what they stand for come back as links.
struct ChatUtil {
    static Html getChatstr(const ChatObjVO& line);
    // Who says it: the sign of his sex, his VIP level, and his name, which can be tapped.
    static Html getSendName(const ChatObjVO& line);
    // "[世界]:", or of camps the name of the speaker's.
    static Html getChatTypeStr(const ChatObjVO& line);
    static std::string channelName(const ChatObjVO& line);

    // The place that a player shares, as it travels.
    static std::string dingWeiStr(int32_t scene, int x, int y);
    static std::string placeName(int32_t scene, int x, int y);

    // The camp of a role, from 0 to 7, and whether this scene has camps.
    static int32_t getZhenIndex(int64_t role);
    static bool isShowZhen();

    // Voice messages keep a distance on some channels.
    static bool meliaotime(int32_t channel, Tell tell);
    static void setLiaoTime(int32_t channel);

    // "!@#record$true$ADDRESS$MILLISECONDS"
    struct Voice {
        std::string url;
        int32_t seconds;
    };
    static std::string voiceText(const std::string& url, double milliseconds);
    static std::optional<Voice> voiceOf(std::string_view text);
};

#pragma once
#include "base/HtmlUtil.h"
#include "base/Tell.h"
#include "gamedata/ChatObjVO.h"

// Turns the lines of the chat into texts for the screen.
struct ChatUtil {
    // The text of a line as markup. What players have typed is shown as plain text: they can't use markup. Only places
    // and items that they share become links.
    static Html getChatstr(const ChatObjVO& line);
    // The speaker of a line: the sign of his gender, his VIP level, and his name, which can be tapped.
    static Html getSendName(const ChatObjVO& line);
    // The name of the channel: "[世界]:". In the channels of camps it is the name of the speaker's camp.
    static Html getChatTypeStr(const ChatObjVO& line);
    static std::string channelName(const ChatObjVO& line);

    // The markup for a place that the player shares in his message, and the text that he reads for it.
    static std::string dingWeiStr(int32_t scene, int x, int y);
    static std::string placeName(int32_t scene, int x, int y);

    static int32_t getZhenIndex(int64_t role);  // the camp of a player, from 0 to 7
    static bool isShowZhen();                   // whether the present scene has camps

    // Whether the player may send a voice message on this channel again. Some channels require a pause between them,
    // which begins with setLiaoTime().
    static bool meliaotime(int32_t channel, Tell tell);
    static void setLiaoTime(int32_t channel);

    // A voice message is sent as a text with the address of its file: "!@#record$true$ADDRESS$MILLISECONDS". voiceOf()
    // returns nothing for other texts.
    struct Voice {
        std::string url;
        int32_t seconds;
    };
    static std::string voiceText(const std::string& url, double milliseconds);
    static std::optional<Voice> voiceOf(std::string_view text);
};

#pragma once
#include "base/bytes.h"
#include "base/HtmlUtil.h"

// What announcements have in common, whether a server tells of something or the client makes it up.
enum class NoticeColour { Plain, Player, Number, Monster, Scene };
Html inColour(NoticeColour colour, const Html& text);

// What a notice has told of, for those who show more of it than its text.
struct Announced {
    std::string sname, mname, pname;  // scene, monster, player
    int32_t mid = 0, icid = 0;
    int32_t notice = 0;  // its own
    int32_t scene = 0;   // of a new hero, who is named before the values of the text
    int64_t guild = 0;   // that escorts something
};
// A text with what the message says in the places of its tags.
std::string checkSeverStr(const std::string& text, Reader& values, Announced& told);

// For the middle of the screen, where nothing can be tapped.
std::string centerGong(std::string text);

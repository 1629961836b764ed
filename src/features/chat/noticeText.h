#pragma once
#include "base/bytes.h"
#include "base/HtmlUtil.h"

// Functions for the texts of announcements, whether they come from a server or from the client itself.

// The meaning of a part of the text, which decides about its colour.
enum class NoticeColour { Plain, Player, Number, Monster, Scene };
Html inColour(NoticeColour colour, const Html& text);

// The names and ids that belong to an announcement. They are inserted into its text, and some announcements open a
// window with them.
struct Announced {
    std::string sname, mname, pname;  // the names of the scene, the monster and the player
    int32_t mid = 0, icid = 0;        // the ids of the monster and of the item
    int32_t notice = 0;               // the id of the announcement: its row in the table "language_client"
    int32_t scene = 0;                // only for a new hero: the scene with his statue
    int64_t guild = 0;                // only for an escort: the guild to which it belongs
};
// Replaces the tags in a text, such as "{scid}", by values from the message. The values are also stored in `announced`.
std::string checkSeverStr(const std::string& text, Reader& values, Announced& announced);

// Removes the links to panels from a text. It is for texts in the middle of the screen, which can't be tapped.
std::string centerGong(std::string text);

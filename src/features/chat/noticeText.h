#pragma once
#include "base/HtmlUtil.h"

// What announcements have in common, whether a server tells of something or the client makes it up.
enum class NoticeColour { Plain, Player, Number, Monster, Scene };
Html inColour(NoticeColour colour, const Html& text);

// For the middle of the screen, where nothing can be tapped.
std::string centerGong(std::string text);

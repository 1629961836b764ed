#pragma once
#include "gamedata/ChatObjVO.h"

// Carries out the link `data` that the player has tapped in a line of the chat. A link can lead to a place, open a
// panel, or show an item, a red packet or the menu for the speaker.
void exeChatLink(const std::string& data, const ChatObjVO& line);

#pragma once
#include "gamedata/ChatObjVO.h"

// Does what a link in a line of the chat stands for.
void exeChatLink(const std::string& data, const ChatObjVO& line);

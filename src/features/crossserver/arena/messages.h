/*
 * Declares the server message that brings a team battle's result.
 */
#pragma once
#include "features/crossserver/battles/messages.h"
#include "net/Message.h"

inline constexpr Push<void(TeamBattleResult)> teamBattleEnded{801114};

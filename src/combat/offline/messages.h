/*
 * Declares the command that claims the offline rewards; it carries no data.
 */
#pragma once
#include "net/Message.h"

inline constexpr Command<void()> takeOfflineGains{102704};

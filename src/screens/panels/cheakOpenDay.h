#pragma once

// Some features wait for a day of the server, as row 33 of "fight_sundry" says. Before it the player is told when.
enum class DayFeature { Awakening = 6 };
bool cheakOpenDay(DayFeature feature);

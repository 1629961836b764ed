#pragma once

// Whether a feature is open already. Row 33 of the table "fight_sundry" has the day for each feature, counted from the
// opening of the server. Before that day the function tells the player when the feature opens, and returns false.
enum class DayFeature { Awakening = 6 };
bool cheakOpenDay(DayFeature feature);

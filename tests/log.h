#pragma once
#include <string>

// A test fails if the game logs a warning or an error during it. These functions allow some lines.
// The log must get a line that contains this text before the test ends.
void expectLog(const std::string& part);
// The log may get a line that contains this text.
void mayLog(const std::string& part);
// Whether the log has only allowed lines so far. For tests that run for a long time and want to stop at a fault.
bool isLogClean();

#pragma once
#include <string>

// A test fails if the game logs a warning or an error during it, unless the test has allowed the line.

// The log must get a line that contains this text before the test ends.
void expectLog(const std::string& part);
// The log may get a line that contains this text.
void mayLog(const std::string& part);
// Returns whether the log has only allowed lines so far. Long tests use this to stop at the first fault.
bool isLogClean();

#pragma once
#include <string>

// A warning or error in the log fails the test, unless the test said before that a line with this text would come.
void expectLog(const std::string& part);
void mayLog(const std::string& part);  // the same for what needn't come
// Whether nothing else has come so far, for a test that goes on and on.
bool isLogClean();

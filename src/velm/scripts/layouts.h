#pragma once
#include <string>
#include <string_view>

// The name of the layout at a path, as scripts give it: "test/youjian.xml" becomes "youjian".
std::string layoutAt(std::string_view path);

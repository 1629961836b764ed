#pragma once
#include <string>
#include <string_view>

// Of the layout "youjian", which scripts call "test/youjian.xml".
std::string layoutAt(std::string_view path);

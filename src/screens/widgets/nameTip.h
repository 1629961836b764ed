#pragma once
#include <string>
#include <string_view>

// What is wrong with a name that somebody typed, as markup that begins with the subject; "" when it can be used.
std::string nameTip(const std::string& name, const std::string& subject, std::string_view color, int minimum = 2,
                    int maximum = 12);
// The same for names of Latin letters and digits.
std::string nameTip1(const std::string& name, const std::string& subject, std::string_view color, int minimum = 2,
                     int maximum = 12);
// So many characters of its beginning.
std::string nameSub(std::string_view text, int maximum = 12);

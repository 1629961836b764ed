#pragma once
#include <string>
#include <string_view>

// Tells the player why he can't use a name that he has typed. Returns an HTML text that begins with `subject`, or an
// empty text if the name is allowed or empty. `minimum` and `maximum` are the allowed lengths.
std::string nameTip(const std::string& name, const std::string& subject, std::string_view color, int minimum = 2,
                    int maximum = 12);
// Tells the player why he can't use a name that may consist only of Latin letters and digits. The parameters and the
// result are those of nameTip().
std::string nameTip1(const std::string& name, const std::string& subject, std::string_view color, int minimum = 2,
                     int maximum = 12);
// Cuts a text to this length.
std::string nameSub(std::string_view text, int maximum = 12);

#include "screens/widgets/nameTip.h"

#include "base/HtmlUtil.h"
#include "base/text.h"
#include "gamedata/FilterText.h"

namespace {

bool isLatin(char32_t c) { return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }
bool isBlank(char32_t c) { return c == U' ' || c == U'\u3000'; }  // the second one is as wide as an ideograph
bool isIdeograph(char32_t c) { return c >= 0x4E00 && c <= 0x9FA5; }

// Returns the first reason why the player can't use this name, or an empty text if he can. With `ideographs` the name
// may have Chinese characters, and else only Latin letters and digits. `minimum` and `maximum` are the allowed lengths.
std::string complaint(const std::string& name, bool ideographs, int minimum, int maximum) {
    // The length is checked first: the filter takes a long name of Latin letters for the address of an account, and the
    // player would read that it has forbidden characters.
    int length = static_cast<int>(unitLength(name));
    if (length < minimum || length > maximum)
        return "长度应为" + std::to_string(minimum) + "-" + std::to_string(maximum) + "个字符";
    if (FilterText::validate(name)) return "不能含非法字符";
    auto isAllowed = [&](char32_t c) { return isLatin(c) || (ideographs && isIdeograph(c)); };
    std::u32string letters = characters(name);
    if (std::ranges::any_of(letters, isBlank)) return "不能包含空格字符";
    if (!std::ranges::all_of(letters, isAllowed)) return ideographs ? "只能输入中文,字母,数字" : "只能输入字母,数字";
    return "";
}

std::string tip(const std::string& name, const std::string& subject, std::string_view color, bool ideographs,
                int minimum, int maximum) {
    std::string why = name.empty() ? "" : complaint(name, ideographs, minimum, maximum);
    return why.empty() ? "" : colored(color, subject + why).markup;
}

}  // namespace

std::string nameTip(const std::string& name, const std::string& subject, std::string_view color, int minimum,
                    int maximum) {
    return tip(name, subject, color, true, minimum, maximum);
}

std::string nameTip1(const std::string& name, const std::string& subject, std::string_view color, int minimum,
                     int maximum) {
    return tip(name, subject, color, false, minimum, maximum);
}

std::string nameSub(std::string_view text, int maximum) {
    std::string beginning;
    for (size_t at = 0, from = 0; at < text.size(); from = at) {
        nextCharacter(text, at);
        if (static_cast<int>(unitLength(text.substr(0, at))) > maximum) break;
        beginning += text.substr(from, at - from);
    }
    return beginning;
}

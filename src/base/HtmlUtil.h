#pragma once
#include <string>
#include <string_view>

// Text with markup, for labels that read markup. A plain string is escaped when it is converted to Html, so that a
// player's name "<b>" is shown as "<b>". Html::of() takes a string that contains markup itself, such as some texts of
// the language table, and doesn't escape it.
struct Html {
    Html(std::string_view plain);
    Html(const std::string& plain) : Html(std::string_view(plain)) {}
    Html(const char* plain) : Html(std::string_view(plain)) {}
    static Html of(std::string markup);

    operator const std::string&() const { return markup; }
    operator std::string_view() const { return markup; }
    friend Html operator+(Html first, const Html& second) {
        first.markup += second.markup;
        return first;
    }

    std::string markup;
};

// The following functions put markup around `content`:
//   colored("#ffc617", mail.title) + colored("#00ff00", "(未读)")
Html colored(std::string_view color, const Html& content);
Html sizeColor(const Html& content, std::string_view color = {}, int size = 0);
// Puts the colour between two "&" in front of the text: "&#ff0000&text".
std::string customColor(std::string_view content, std::string_view color);
Html bold(const Html& content);
Html MakeLeading(const Html& content, int leading = 5);
// A link. When the player taps it, the listeners of the label's link event get `data`. hrefAndU() also underlines it.
Html href(const Html& content, const std::string& data, std::string_view color = "#FF0000");
Html hrefAndU(const Html& content, const std::string& data, std::string_view color = "#FF0000");
// The colours of a link under the mouse, after it was visited, and while it is pressed.
struct LinkColors {
    std::string_view hover, visited, active;
};
inline constexpr LinkColors hrefSheet{"#FAE113", "#FFFFFF", "#FFFFFF"};
// Removes the markup, and also all blanks and line ends.
std::string removeHtml(std::string_view markup);

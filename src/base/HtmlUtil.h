#pragma once
#include <string>
#include <string_view>

// A text for labels that read markup. Plain text becomes part of it as it reads: what a player calls "<b>" stays a
// "<b>". Texts that bring their own markup, such as some of the language table, come in by Html::of().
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

// colored("#ffc617", mail.title) + colored("#00ff00", "(未读)")
Html colored(std::string_view color, const Html& content);
Html sizeColor(const Html& content, std::string_view color = {}, int size = 0);
// For texts that have colours between "&".
std::string customColor(std::string_view content, std::string_view color);
Html bold(const Html& content);
Html MakeLeading(const Html& content, int leading = 5);
// A text that can be tapped; whoever listens to the label's links gets the data.
Html href(const Html& content, const std::string& data, std::string_view color = "#FF0000");
Html hrefAndU(const Html& content, const std::string& data, std::string_view color = "#FF0000");
// How links look under the mouse, once they were visited, and while they are pressed.
struct LinkColors {
    std::string_view hover, visited, active;
};
inline constexpr LinkColors hrefSheet{"#FAE113", "#FFFFFF", "#FFFFFF"};
// Without markup, blanks and line ends.
std::string removeHtml(std::string_view markup);

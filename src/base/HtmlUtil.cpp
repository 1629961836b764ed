#include "base/HtmlUtil.h"

#include "base/text.h"

namespace {

Html element(const std::string& name, const std::string& attributes, const Html& content) {
    return Html::of("<" + name + attributes + ">" + content.markup + "</" + name + ">");
}

std::string attribute(const std::string& name, std::string_view value) {
    return " " + name + "='" + replaceAll(Html(value).markup, "'", "&apos;") + "'";
}

}  // namespace

Html::Html(std::string_view plain) : markup(plain) {
    if (markup.find_first_of("&<") != markup.npos)
        markup = replaceAll(replaceAll(std::move(markup), "&", "&amp;"), "<", "&lt;");
}

Html Html::of(std::string markup) {
    Html html("");
    html.markup = std::move(markup);
    return html;
}

Html colored(std::string_view color, const Html& content) {
    return element("font", attribute("color", color), content);
}

Html sizeColor(const Html& content, std::string_view color, int size) {
    std::string attributes = size ? attribute("size", std::to_string(size)) : "";
    return element("font", attributes + (color.empty() ? "" : attribute("color", color)), content);
}

std::string customColor(std::string_view content, std::string_view color) {
    return "&" + std::string(color) + "&" + std::string(content);
}

Html bold(const Html& content) { return element("b", "", content); }

Html MakeLeading(const Html& content, int leading) {
    return element("textformat", attribute("leading", std::to_string(leading)), content);
}

Html href(const Html& content, const std::string& data, std::string_view color) {
    return colored(color, element("a", attribute("href", "event:" + data), content));
}

Html hrefAndU(const Html& content, const std::string& data, std::string_view color) {
    return element("u", "", href(content, data, color));
}

std::string removeHtml(std::string_view markup) {
    std::string text;
    for (size_t at = 0; at < markup.size(); ++at) {
        char c = markup[at];
        size_t tagEnd = c == '<' ? markup.find('>', at) : markup.npos;
        bool isBlank = c == '\r' || c == '\n' || c == ' ';
        if (tagEnd != markup.npos) at = tagEnd;
        else if (!isBlank) text += c;
    }
    return text;
}

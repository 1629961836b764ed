#include "engine/text/markup.h"

#include "base/number.h"
#include "base/text.h"

namespace {

constexpr std::string_view blanks = " \t\r\n";

struct Entity {
    std::string_view name, text;
};
constexpr Entity entities[] = {{"nbsp", " "}, {"lt", "<"}, {"gt", ">"}, {"amp", "&"}, {"quot", "\""}, {"apos", "'"}};

// The text of "&name;" or "&#code;"; empty when it is no such thing.
std::string entityText(std::string_view name) {
    for (const Entity& known : entities)
        if (known.name == name) return std::string(known.text);
    std::string text;
    if (!name.starts_with('#')) return text;
    std::string code = (name.starts_with("#x") ? "0x" : "") + std::string(name.substr(name.starts_with("#x") ? 2 : 1));
    if (int32_t character = toInt(toNumber(code)); character > 0) appendCharacter(text, character);
    return text;
}

std::string decode(std::string_view text) {
    std::string decoded;
    for (size_t at = 0; at < text.size();) {
        size_t end = text[at] == '&' ? text.find(';', at) : text.npos;
        std::string entity = end == text.npos ? "" : entityText(text.substr(at + 1, end - at - 1));
        if (entity.empty()) decoded += text[at++];
        else {
            decoded += entity;
            at = end + 1;
        }
    }
    return replaceAll(std::move(decoded), "\uFFA0", " ");
}

// What stands between "<" and ">".
struct Tag {
    std::string_view all;

    bool closes() const { return all.starts_with('/'); }
    std::string_view name() const {
        std::string_view rest = all.substr(closes());
        return rest.substr(0, rest.find_first_of(" \t\r\n/"));
    }
    std::optional<std::string> attribute(std::string_view name) const {
        for (size_t at = all.find(name, 1); at != all.npos; at = all.find(name, at + 1)) {
            size_t equals = behindBlanks(at + name.size()), from = behindBlanks(equals + 1);
            if (blanks.find(all[at - 1]) == blanks.npos || from >= all.size() || all[equals] != '=') continue;
            bool quoted = all[from] == '"' || all[from] == '\'';
            size_t end = quoted ? all.find(all[from], from + 1) : all.find_first_of(" \t\r\n/", from);
            from += quoted;
            return decode(all.substr(from, end == all.npos ? end : end - from));
        }
        return std::nullopt;
    }
    size_t behindBlanks(size_t at) const { return std::min(all.find_first_not_of(blanks, at), all.size()); }
};

class MarkupReader {
public:
    MarkupReader(std::string_view text, const TextStyle& plain) : text_(text), open_{{"", plain}} {}

    Markup read() {
        while (at_ < text_.size()) {
            if (text_[at_] == '\n') lineBreak(1);
            else if (text_.substr(at_).starts_with("\\n")) lineBreak(2);
            else if (size_t length = commentHere()) {
                endText();
                at_ = start_ = at_ + length;
            } else if (auto tag = text_[at_] == '<' ? tagHere() : std::nullopt) element(*tag);
            else ++at_;
        }
        endText();
        return std::move(read_);
    }

private:
    struct Element {
        std::string_view name;
        TextStyle style;
    };

    size_t commentHere() const {
        size_t end = text_.substr(at_).starts_with("<!--") ? text_.find("-->", at_ + 4) : text_.npos;
        return end == text_.npos ? 0 : end + 3 - at_;
    }
    // A name in "<>" is also what players call themselves or how they frown: elements begin with a Latin letter.
    std::optional<Tag> tagHere() const {
        size_t end = text_.find('>', at_);
        if (end == text_.npos) return std::nullopt;
        Tag tag{text_.substr(at_ + 1, end - at_ - 1)};
        bool named = !tag.name().empty() && std::isalpha(static_cast<unsigned char>(tag.name()[0]));
        return named ? std::optional(tag) : std::nullopt;
    }
    void element(const Tag& tag) {
        endText();
        at_ = start_ = at_ + tag.all.size() + 2;
        if (tag.closes()) return close(tag.name());
        if (tag.name() == "br") return add("\n");
        if (tag.name() == "img") return picture(tag);
        if (!tag.all.ends_with('/')) open_.push_back({tag.name(), styleOf(tag)});
    }
    TextStyle styleOf(const Tag& tag) {
        TextStyle style = open_.back().style;
        if (tag.name() == "u") style.underline = 1;
        if (tag.name() == "font") {
            if (auto size = tag.attribute("size")) style.fontSize = toInt(toNumber(*size, style.fontSize));
            if (auto color = tag.attribute("color"))
                style.color =
                    toInt(toNumber(color->starts_with('#') || color->starts_with("0x") ? *color : '#' + *color));
        }
        if (auto link = tag.name() == "a" ? tag.attribute("href") : std::nullopt) {
            read_.links.push_back(*link);
            style.link = static_cast<int>(read_.links.size());
        }
        return style;
    }
    void picture(const Tag& tag) {
        read_.runs.push_back(
            {"", open_.back().style, tag.attribute("src").value_or(""), toNumber(tag.attribute("width").value_or(""))});
    }
    // Ends also what was opened in it. What isn't open can't be closed.
    void close(std::string_view name) {
        size_t last = open_.size() - 1;
        while (last > 0 && open_[last].name != name) --last;
        if (last > 0) open_.resize(last);
    }
    void lineBreak(size_t length) {
        endText();
        at_ = start_ = at_ + length;
        add("\n");
    }
    void endText() {
        std::string_view text = trim(text_.substr(start_, at_ - start_));
        if (!text.empty()) add(decode(text));
    }
    void add(std::string text) { read_.runs.push_back({std::move(text), open_.back().style, "", 0}); }

    std::string_view text_;
    size_t at_ = 0, start_ = 0;  // of the text that isn't added yet
    std::vector<Element> open_;
    Markup read_;
};

}  // namespace

Markup readMarkup(std::string_view text, const TextStyle& plain) { return MarkupReader(text, plain).read(); }

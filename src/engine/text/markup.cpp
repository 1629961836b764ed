#include "engine/text/markup.h"

#include "base/number.h"
#include "base/text.h"

namespace {

constexpr std::string_view blanks = " \t\r\n";

struct Entity {
    std::string_view name, text;
};
constexpr Entity entities[] = {{"nbsp", " "}, {"lt", "<"}, {"gt", ">"}, {"amp", "&"}, {"quot", "\""}, {"apos", "'"}};

// The character for an entity such as "&lt;", "&#60;" or "&#x3c;". `name` is the part between "&" and ";". The result
// is empty if there is no such entity.
std::string entityText(std::string_view name) {
    for (const Entity& entity : entities)
        if (entity.name == name) return std::string(entity.text);
    std::string text;
    if (!name.starts_with('#')) return text;
    bool isHexadecimal = name.starts_with("#x");
    std::string code = isHexadecimal ? "0x" + std::string(name.substr(2)) : std::string(name.substr(1));
    if (int32_t character = toInt(toNumber(code)); character > 0) appendCharacter(text, character);
    return text;
}

// Replaces all entities by their characters.
std::string decode(std::string_view text) {
    std::string decoded;
    for (size_t at = 0; at < text.size();) {
        size_t end = text[at] == '&' ? text.find(';', at) : text.npos;
        std::string entity = end == text.npos ? "" : entityText(text.substr(at + 1, end - at - 1));
        if (entity.empty()) {
            decoded += text[at];
            ++at;
        } else {
            decoded += entity;
            at = end + 1;
        }
    }
    constexpr const char* hangulFiller = "\uFFA0";  // an invisible character that texts use in place of a space
    return replaceAll(std::move(decoded), hangulFiller, " ");
}

// A tag such as <font color='#ff0000'>.
struct Tag {
    std::string_view all;  // the text between "<" and ">"

    bool closes() const { return all.starts_with('/'); }
    std::string_view name() const {
        std::string_view rest = all.substr(closes());
        return rest.substr(0, rest.find_first_of(" \t\r\n/"));
    }
    // The value of an attribute, or nothing if the tag has no such attribute. The name may also occur elsewhere in the
    // tag, so it counts only after a blank and before "=".
    std::optional<std::string> attribute(std::string_view name) const {
        for (size_t at = all.find(name, 1); at != all.npos; at = all.find(name, at + 1)) {
            size_t equals = skipBlanks(at + name.size()), value = skipBlanks(equals + 1);
            bool isAfterBlank = blanks.find(all[at - 1]) != blanks.npos;
            bool hasValue = value < all.size() && all[equals] == '=';
            if (isAfterBlank && hasValue) return valueAt(value);
        }
        return std::nullopt;
    }
    // Reads the value of an attribute, with or without quotation marks.
    std::string valueAt(size_t start) const {
        char quotationMark = all[start];
        bool isQuoted = quotationMark == '"' || quotationMark == '\'';
        if (isQuoted) ++start;
        size_t end = isQuoted ? all.find(quotationMark, start) : all.find_first_of(" \t\r\n/", start);
        return decode(all.substr(start, std::min(end, all.size()) - start));
    }
    // The index of the next character that isn't a blank.
    size_t skipBlanks(size_t at) const { return std::min(all.find_first_not_of(blanks, at), all.size()); }
};

class MarkupReader {
public:
    MarkupReader(std::string_view text, const TextStyle& plain) : text_(text), open_{{"", plain}} {}

    Markup read() {
        while (at_ < text_.size()) readNext();
        endText();
        return std::move(read_);
    }

private:
    struct Element {
        std::string_view name;
        TextStyle style;
    };

    // Reads a line break, a comment, a tag or a plain character.
    void readNext() {
        if (text_[at_] == '\n') return lineBreak(1);
        if (text_.substr(at_).starts_with("\\n")) return lineBreak(2);
        size_t commentLength = commentHere();
        if (commentLength > 0) {
            endText();
            skip(commentLength);
            return;
        }
        std::optional<Tag> tag = tagHere();
        if (tag) element(*tag);
        else ++at_;  // a plain character, which endText() adds to the result
    }
    // Moves on without adding the skipped characters to the text.
    void skip(size_t length) {
        at_ += length;
        start_ = at_;
    }
    // The length of the comment that begins at the present place, or 0.
    size_t commentHere() const {
        size_t end = text_.substr(at_).starts_with("<!--") ? text_.find("-->", at_ + 4) : text_.npos;
        return end == text_.npos ? 0 : end + 3 - at_;
    }
    // The tag that begins at the present place. Only names that begin with a Latin letter count, because players also
    // write "<" and ">" in their names and in smileys.
    std::optional<Tag> tagHere() const {
        size_t end = text_[at_] == '<' ? text_.find('>', at_) : text_.npos;
        if (end == text_.npos) return std::nullopt;
        Tag tag{text_.substr(at_ + 1, end - at_ - 1)};
        bool hasName = !tag.name().empty() && std::isalpha(static_cast<unsigned char>(tag.name()[0]));
        return hasName ? std::optional(tag) : std::nullopt;
    }
    void element(const Tag& tag) {
        endText();
        skip(tag.all.size() + 2);  // with "<" and ">"
        if (tag.closes()) return close(tag.name());
        if (tag.name() == "br") return add("\n");
        if (tag.name() == "img") return picture(tag);
        bool isEmpty = tag.all.ends_with('/');
        if (!isEmpty) open_.push_back({tag.name(), styleOf(tag)});
    }
    // The style of the text in this element: that of the element around it, with the changes that the tag makes. The
    // address of a link is added to the result as well.
    TextStyle styleOf(const Tag& tag) {
        TextStyle style = open_.back().style;
        if (tag.name() == "u") style.underline = 1;
        if (tag.name() == "font") {
            auto size = tag.attribute("size"), color = tag.attribute("color");
            if (size) style.fontSize = toInt(toNumber(*size, style.fontSize));
            if (color) style.color = readColor(*color);
        }
        auto address = tag.name() == "a" ? tag.attribute("href") : std::nullopt;
        if (address) {
            read_.links.push_back(*address);
            style.link = static_cast<int>(read_.links.size());
        }
        return style;
    }
    // The number may begin with "#" or "0x", or have neither.
    static uint32_t readColor(const std::string& text) {
        bool hasPrefix = text.starts_with('#') || text.starts_with("0x");
        return toInt(toNumber(hasPrefix ? text : '#' + text));
    }
    void picture(const Tag& tag) {
        read_.runs.push_back({.text = "",
                              .style = open_.back().style,
                              .picture = tag.attribute("src").value_or(""),
                              .width = toNumber(tag.attribute("width").value_or(""))});
    }
    // Closes the last open element with this name, together with all elements that were opened in it. Does nothing if
    // there is none.
    void close(std::string_view name) {
        size_t index = open_.size() - 1;
        while (index > 0 && open_[index].name != name) --index;
        bool isFound = index > 0;  // the first element stands for the text outside all tags, and stays open
        if (isFound) open_.resize(index);
    }
    void lineBreak(size_t length) {
        endText();
        skip(length);
        add("\n");
    }
    // Adds the text since the last tag or line break.
    void endText() {
        std::string_view text = trim(text_.substr(start_, at_ - start_));
        if (!text.empty()) add(decode(text));
    }
    void add(std::string text) { read_.runs.push_back({std::move(text), open_.back().style, "", 0}); }

    std::string_view text_;
    size_t at_ = 0;              // the present place in `text_`
    size_t start_ = 0;           // where the text begins that wasn't added to the result yet
    std::vector<Element> open_;  // the open elements; the first one stands for text outside all tags
    Markup read_;
};

}  // namespace

Markup readMarkup(std::string_view text, const TextStyle& plain) { return MarkupReader(text, plain).read(); }

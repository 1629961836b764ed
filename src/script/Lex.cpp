/*
 * Turns the text of a script into tokens, all within the constructor. The constructor stores the
 * lines for error messages, then alternates between skipping blanks and comments and reading one
 * token, until the text ends. The methods share the position `at_`, the line index `line_` and the
 * list `words`. The first character decides which reader takes a token, but the tokens already in
 * `words` also count: they show whether a sign ends a type, and four of them can merge into one.
 * An error ends the reading with a ScriptError.
 */
#include "script/Lex.h"

#include "base/number.h"
#include "base/text.h"

namespace {

constexpr std::string_view keywords[] = {"const",  "static",   "extends",  "implements", "package", "for",     "var",
                                         "new",    "class",    "function", "if",         "else",    "while",   "return",
                                         "import", "public",   "private",  "protected",  "dynamic", "switch",  "case",
                                         "break",  "continue", "default",  "try",        "catch",   "finally", "each"};
// These are compared with a complete name in readName(), so "index" isn't split at its "in".
constexpr std::string_view comparisons[] = {"as", "is", "in", "instanceof"};

struct Operator {
    std::string_view word;
    TokenType type;
};
// The first operator that matches is taken, so a longer one stands before the shorter one with which it begins.
constexpr Operator operators[] = {
    {">>>", TokenType::MOP},   {"++", TokenType::INCREMENT}, {"--", TokenType::INCREMENT}, {"+=", TokenType::Assign},
    {"-=", TokenType::Assign}, {"*=", TokenType::Assign},    {"/=", TokenType::Assign},    {"%=", TokenType::Assign},
    {"^=", TokenType::Assign}, {"&&", TokenType::LOP},       {"||", TokenType::LOP},       {"==", TokenType::COP},
    {"!=", TokenType::COP},    {"<=", TokenType::COP},       {">=", TokenType::COP},       {"<<", TokenType::MOP},
    {">>", TokenType::MOP},    {"<", TokenType::COP},        {">", TokenType::COP},        {"=", TokenType::Assign},
    {"!", TokenType::LOPNot},  {"+", TokenType::MOP},        {"-", TokenType::MOP},        {"*", TokenType::MOP},
    {"/", TokenType::MOP},     {"%", TokenType::MOP},        {"&", TokenType::MOP},        {"|", TokenType::MOP},
    {"^", TokenType::MOP}};

template <class List> bool has(const List& list, std::string_view word) {
    return std::ranges::find(list, word) != std::end(list);
}

bool isDigit(char c) { return c >= '0' && c <= '9'; }
// Takes a decoded code point and not a byte, because these characters have three bytes each in
// UTF-8.
bool isIdeograph(char32_t c) { return c >= 0x4E00 && c <= 0x9FA5; }

}  // namespace

// "\r\n" is replaced first. Otherwise it would become two line breaks, and the lines behind it
// would be counted wrongly.
Lex::Lex(std::string_view text, bool undot)
    : text_(replaceAll(replaceAll(std::string(text), "\r\n", "\n"), "\r", "\n")), undot_(undot) {
    // The lines must be stored before the loop starts, because fail() reads the current one.
    for (std::string_view line : split(text_, '\n')) lines.push_back(std::make_shared<const std::string>(line));
    // Blanks are skipped before each test of the end, so readToken() always has a character to
    // look at, even if the text ends with a comment.
    for (skipBlanks(); at_ < text_.size(); skipBlanks()) {
        // Kept from before the reading, because a quoted text can span several lines and move
        // `line_`. The token gets the line on which it begins.
        size_t line = line_;
        words.push_back(readToken());
        words.back().line = line;
        joinConfig();
    }
}

void Lex::fail(const std::string& why) const {
    throw ScriptError(*lines.at(line_) + "词法分析出错:" + why + "当前位置=" + std::to_string(line_) +
                      "行:" + std::to_string(at_ + 1));
}

void Lex::skipBlanks() {
    constexpr std::string_view blanks[] = {" ", "\t", "\n", "\u00A0", "\u3000", "\uFEFF"};
    std::string_view rest = std::string_view(text_).substr(at_);
    // Counts the line breaks in the part before removing it, so `line_` also stays right behind a
    // comment of several lines.
    auto skip = [&](size_t size) {
        line_ += static_cast<size_t>(std::ranges::count(rest.substr(0, size), '\n'));
        rest.remove_prefix(size);
    };
    // Blanks and comments can follow each other in any order, so the passes repeat until one
    // removes nothing.
    size_t sizeBefore = 0;
    do {
        sizeBefore = rest.size();
        for (std::string_view blank : blanks)
            if (rest.starts_with(blank)) skip(blank.size());
        // The line break itself stays and is counted as a blank in the next pass. On the last line
        // find() returns npos, which min() limits to the rest of the text.
        if (rest.starts_with("//")) skip(std::min(rest.find('\n'), rest.size()));
        if (rest.starts_with("/*")) {
            size_t end = rest.find("*/", 2);
            if (end == rest.npos) fail("Multi-line comment not closed");
            skip(end + 2);
        }
    } while (rest.size() < sizeBefore);
    at_ = text_.size() - rest.size();
}

Token Lex::readToken() {
    constexpr std::string_view marks = "{}()[].,;:?";
    char c = text_[at_];
    if (c == '"' || c == '\'') return readText(c);
    if (c == '#') return readColour(1);
    bool isHex = text_.compare(at_, 2, "0x") == 0;
    if (isDigit(c)) return isHex ? readColour(2) : readNumber();
    auto readCharacter = [&](TokenType type) {
        ++at_;
        return Token{type, std::string(1, c), {}};
    };
    // The point is a mark, so ".5" gives the mark "." and then the number 5.
    if (marks.find(c) != marks.npos) return readCharacter(TokenType::mark);
    // Must come before the search in `operators`, which would take the sign together with a
    // following "=".
    if (endsType()) return readCharacter(c == '>' ? TokenType::COP : TokenType::MOP);
    for (const Operator& known : operators)
        if (text_.compare(at_, known.word.size(), known.word) == 0) {
            at_ += known.word.size();
            return Token{known.type, std::string(known.word), {}};
        }
    return readName();
}

// Whether the current character is the end of a type: the "*" in `var a:*=5` or the ">" in `var a:Vector.<int>=[1]`.
// Together with the "=" behind it, it would otherwise be read as the operator "*=" or ">=".
bool Lex::endsType() const {
    size_t count = words.size();
    auto hasBefore = [&](size_t distance, std::string_view word) {
        if (count < distance) return false;
        const Token& token = words[count - distance];
        // A quoted text can have the same word as a mark, such as ":", so constants don't count.
        return token.type != TokenType::constant && token.word == word;
    };
    if (text_[at_] == '*') return hasBefore(1, ":");
    // In `Vector.<int>` the tokens before ">" are ".", "<" and "int", so "<" is two tokens back
    // and "." three. Exactly one token may stand between the brackets.
    return text_[at_] == '>' && hasBefore(2, "<") && hasBefore(3, ".");
}

// Reads a hexadecimal number behind a prefix of this length: "#" or "0x".
Token Lex::readColour(size_t prefix) {
    size_t from = at_ + prefix;
    at_ = std::min(text_.find_first_not_of("0123456789abcdefABCDEF", from), text_.size());
    std::string digits = text_.substr(from, at_ - from);
    return {TokenType::constant, digits, toNumber("0x" + digits)};
}

// Reads a number. If it contains a "_", it is a name instead.
Token Lex::readNumber() {
    size_t from = at_;
    at_ = std::min(text_.find_first_not_of("0123456789._", from), text_.size());
    std::string word = text_.substr(from, at_ - from);
    if (word.find('_') != word.npos) return {TokenType::ident, word, word};
    // A word with more than one point, such as "1.2.3", is still one token, with NaN as its value.
    return {TokenType::constant, word, std::ranges::count(word, '.') > 1 ? ScriptValue(NAN) : toNumber(word)};
}

Token Lex::readName() {
    size_t from = at_;
    while (at_ < text_.size()) {
        size_t next = at_;
        char32_t c = nextCharacter(text_, next);
        bool isFirst = at_ == from;
        // Setting bit 32 turns a capital letter into a small one: "A" is 65 and becomes 97, which
        // is "a".
        bool isLetter = (c | 32) >= 'a' && (c | 32) <= 'z' && c < 128;
        bool canBegin = isLetter || c == '_' || isIdeograph(c);
        // The test for 128 comes before the cast, which would cut U+0130 down to 0x30, the digit
        // "0". With `undot_`, a name such as a.b.c becomes a single token.
        bool canFollow = (c < 128 && isDigit(static_cast<char>(c))) || (undot_ && c == '.');
        bool belongsToName = canBegin || (canFollow && !isFirst);
        if (!belongsToName) break;
        at_ = next;
    }
    if (at_ == from) {
        constexpr int shownCharacters = 10;
        size_t end = at_;
        // Moves by whole characters, so that the message doesn't end in the middle of one.
        for (int i = 0; i < shownCharacters && end < text_.size(); ++i) nextCharacter(text_, end);
        fail(std::to_string(at_ + 1) + "Unexpected " + text_.substr(at_, end - at_) + " encountered");
    }
    std::string word = text_.substr(from, at_ - from);
    if (word.ends_with('.')) fail("ID不允许后后缀");
    if (has(comparisons, word)) return {TokenType::COP, word, word};
    // "const" gets the word "var", so both declare alike for code that compares the word. Its
    // value remains "const".
    if (has(keywords, word)) return {TokenType::keyword, word == "const" ? "var" : word, word};
    if (word == "true" || word == "false") return {TokenType::constant, word, word == "true"};
    if (word == "null") return {TokenType::constant, word, nullptr};
    return {TokenType::ident, word, word};
}

// Reads a text in quotes. A backslash before a character that isn't in `escapes` belongs to the text.
Token Lex::readText(char quote) {
    // Both texts have the same order: "n" is at index 5 of `escapes`, and index 5 of `meanings` is
    // the line break.
    constexpr std::string_view escapes = "\"/\\bfnrt", meanings = "\"/\\\b\f\n\r\t";
    std::string content;
    for (++at_; at_ < text_.size() && text_[at_] != quote; ++at_) {
        char c = text_[at_];
        if (c == '\n') ++line_;
        // A backslash at the very end of the text is no escape, since no character follows it. The
        // loop then ends, and the text counts as unterminated.
        bool isEscape = c == '\\' && at_ + 1 < text_.size();
        if (!isEscape) {
            content += c;
            continue;
        }
        // Steps over the escaped character, so an escaped quote doesn't end the text.
        ++at_;
        size_t known = escapes.find(text_[at_]);
        if (known == escapes.npos) {
            content += '\\';
            content += text_[at_];
        } else content += meanings[known];
    }
    if (at_ == text_.size()) fail("Unterminated string literal");
    ++at_;
    return {TokenType::constant, content, content};
}

// If the last four tokens are a name, two colons and a name, replaces them by one token of the type `config`.
void Lex::joinConfig() {
    // Without this test the subtraction below would wrap around for a short list.
    if (words.size() < 4) return;
    size_t first = words.size() - 4;
    auto isName = [&](size_t i) { return words[i].type == TokenType::ident; };
    auto isColon = [&](size_t i) { return words[i].type == TokenType::mark && words[i].word == ":"; };
    if (!isName(first) || !isColon(first + 1) || !isColon(first + 2) || !isName(first + 3)) return;
    std::string word = words[first].word + "::" + words[first + 3].word;
    // The tokens a, ":", ":" and b become "a::b" on the line of a. The result is no `ident`, so a
    // further "::c" isn't joined to it.
    words[first] = {TokenType::config, word, word, words[first].line};
    words.resize(first + 1);
}

#include "gamedata/FilterText.h"

#include "base/bytes.h"
#include "base/lists.h"
#include "base/number.h"
#include "base/Pattern.h"
#include "base/text.h"
#include "gamedata/GZIPBytesEncoder.h"
#include "script/Offer.h"

#include <pugixml.hpp>

#include <deque>

namespace {

struct BannedPattern {
    std::string_view sign;  // the pattern is only applied to texts that contain this; "" for all texts
    Pattern pattern;

    bool isFor(std::string_view text) const { return text.find(sign) != text.npos; }
};

// Nearly all banned words are plain ones without a pattern. They are stored by their first character, which makes the
// search much faster than with a regular expression for each word.
struct Words {
    std::unordered_map<char32_t, std::vector<std::string>> plain;
    // The patterns of alwaysBanned() come last. They would replace parts of web addresses by stars, so that the
    // patterns for web addresses wouldn't match any more.
    std::deque<BannedPattern> patterns;
    std::vector<std::pair<Pattern, double>> points;  // for getPoint()
};

Words alwaysBanned() {
    Words words;
    words.patterns.push_back({"", Pattern("[a-z][-_a-z0-9]{5,19}")});  // names of accounts
    words.patterns.push_back({"", Pattern("1[3-9]\\d{9}")});           // numbers of mobile phones
    return words;
}

Words& banned() {
    static Words words = alwaysBanned();
    return words;
}

std::string withoutBlanks(std::string_view text) {
    std::string kept;
    for (char32_t c : characters(text))
        if (c != ' ' && (c < '\t' || c > '\r')) appendCharacter(kept, c);
    return kept;
}

std::string stars(std::string_view text) { return std::string(characters(text).size(), '*'); }

// The length of the plain banned word that begins at `at`; 0 if there is none.
size_t wordAt(std::string_view lower, size_t at) {
    size_t next = at;
    auto words = banned().plain.find(nextCharacter(lower, next));
    if (words == banned().plain.end()) return 0;
    for (const std::string& word : words->second)
        if (lower.substr(at).starts_with(word)) return word.size();
    return 0;
}

// Replaces the characters of all plain banned words by stars.
std::string maskWords(const std::string& text) {
    std::string lower = toLower(text);
    std::string masked;
    for (size_t at = 0, next = 0; at < text.size(); at = next) {
        size_t wordSize = wordAt(lower, at);
        if (wordSize) {
            next = at + wordSize;
            masked += stars(text.substr(at, wordSize));
        } else {  // copies a single character
            nextCharacter(text, next);
            masked.append(text, at, next - at);
        }
    }
    return masked;
}

// The list contains words such as "[GM]" and ".com". As regular expressions they would also match each single "G", and
// the end of "welcome". So they are only applied to texts that contain a "[" or a ".".
std::string_view signOf(std::string_view pattern) {
    if (pattern.starts_with('[')) return "[";
    return pattern.starts_with('.') ? "." : "";
}

// Adds a list with a word in each line.
void addWords(const std::string& list) {
    for (std::string_view line : split(list, '\n'))
        for (std::string_view word : split(line, '\r')) FilterText::addWord(word);
}

// Adds the rules of an XML document. Each has a pattern ("r") and the points ("p") for texts that match it.
bool addPoints(const std::string& document) {
    pugi::xml_document read;
    if (!read.load_buffer(document.data(), document.size())) return false;
    for (const auto& rule : read.document_element().children("i"))
        banned().points.emplace_back(Pattern(rule.child_value("r")), toNumber(rule.child_value("p")));
    return true;
}

}  // namespace

void FilterText::addWord(std::string_view line) {
    std::string_view pattern = trim(line);
    if (pattern.find_first_of("\\^$.|?*+()[]{}") != pattern.npos)
        return void(banned().patterns.push_front({signOf(pattern), Pattern(pattern)}));
    std::string word = toLower(withoutBlanks(pattern));
    if (word.empty()) return;
    size_t next = 0;
    banned().plain[nextCharacter(word, next)].push_back(word);
}

// The file consists of records: the length of the name, the name, the length of the content, and the compressed
// content.
bool FilterText::init(const std::string& bytes) {
    if (!bytes.empty()) banned() = alwaysBanned();
    Reader reader(bytes);
    while (reader.left()) {
        std::string_view name = reader.take(fromBigEndian(reader.take(2)));
        auto content = GZIPBytesEncoder::uncompressToByteArray(reader.take(fromBigEndian(reader.take(4))));
        if (!content) return false;
        if (name == "data.xml") addWords(decodeText(*content));
        if (name == "bus.xml" && !addPoints(decodeText(*content))) return false;
    }
    return !bytes.empty();
}

double FilterText::getPoint(std::string_view text) {
    double sum = 0;
    for (const auto& [pattern, points] : banned().points) sum += pattern.isIn(text) ? points : 0;
    return sum;
}

bool FilterText::validate(std::string_view text) {
    std::string bare = withoutBlanks(text);
    return maskWords(bare) != bare || any(banned().patterns, [&](const BannedPattern& word) {
               return word.isFor(bare) && word.pattern.isIn(bare);
           });
}

std::string FilterText::getFilterStr(std::string_view text) {
    std::string masked = maskWords(withoutBlanks(text));
    for (const BannedPattern& word : banned().patterns)
        if (word.isFor(masked)) masked = word.pattern.replace(masked, stars);
    return masked;
}

const Offer<&FilterText::validate, &FilterText::getFilterStr, &FilterText::addWord, &FilterText::getPoint> filterWords;

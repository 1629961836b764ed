// What the local server keeps are rows of bare values, in the order of the fields. Somebody who adds one in the middle
// would shift what every player has, so saved.txt tells how the rows were until now.
#include "base/files.h"
#include "base/lists.h"
#include "base/text.h"
#include "clone.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <regex>
#include <set>

namespace {

struct Declared {
    std::string file, base, state;             // where it is, and under which name it is kept
    std::vector<std::string> fields;           // those of its row
    std::map<std::string, std::string> types;  // of all fields
};
std::multimap<std::string, Declared> structs;
std::map<std::string, std::set<std::string>> states;  // the files that keep something under a name

// A character's state may be called like one of the server's.
std::string nameOf(const std::string& state, const std::string& file) {
    return states[state].size() < 2 ? state : state + "@" + std::filesystem::path(file).stem().string();
}

std::string without(const std::string& text, const char* pattern, const char* instead = "") {
    return std::regex_replace(text, std::regex(pattern), instead);
}
std::string trimmed(std::string_view text) { return std::string(trim(text)); }

size_t endOf(const std::string& text, size_t open) {
    int depth = 0;
    for (size_t at = open; at < text.size(); ++at)
        if (text[at] == '{') ++depth;
        else if (text[at] == '}' && !--depth) return at;
    return text.size();
}

// Without what stands in inner braces.
std::string outermost(const std::string& body) {
    std::string text;
    for (size_t at = 0; at < body.size(); ++at) {
        text += body[at];
        if (body[at] == '{') at = endOf(body, at), text += '}';
    }
    return text;
}

std::vector<std::string> listed(const std::string& text) {
    std::vector<std::string> parts(1);
    int depth = 0;
    for (char c : text) {
        depth += (c == '<' || c == '(') - (c == '>' || c == ')');
        if (c == ',' && !depth) parts.emplace_back();
        else parts.back() += c;
    }
    for (std::string& part : parts) part = trimmed(part);
    return parts;
}

void readFields(Declared& one, const std::string& body) {
    static const std::regex field("(.*[^\\w])(\\w+)"),
        other("^(struct|class|enum|using|static|friend|template)\\b|\\boperator\\b");
    std::string text = without(outermost(body), "\\)[^;{}]*\\{\\}", ");");
    text = without(without(text, "\\b(public|private):"), "\\{\\}");
    for (std::string_view line : split(text, ';')) {
        std::string statement = trimmed(line), type;
        if (std::regex_search(statement, other) || statement.substr(0, statement.find('=')).find('(') != statement.npos)
            continue;
        for (const std::string& part : listed(statement)) {
            std::string name = trimmed(part.substr(0, part.find('=')));
            if (std::smatch found; type.empty() && std::regex_match(name, found, field))
                type = found[1], name = found[2];
            if (!name.empty()) one.types[name] = type, one.fields.push_back(name);
        }
    }
    static const std::regex own("void \\w+\\((?:S|Stream)& s\\)"), call("\\bs\\(([^()]*)\\)");
    std::vector<std::string> named;
    for (std::sregex_iterator at(body.begin(), body.end(), own), end; at != end; ++at) {
        size_t open = body.find('{', static_cast<size_t>(at->position()));
        std::string rows = body.substr(open, endOf(body, open) - open);
        for (std::sregex_iterator row(rows.begin(), rows.end(), call); row != end; ++row)
            for (const std::string& name : listed((*row)[1])) named.push_back(name);
    }
    if (!named.empty()) one.fields = named;
}

void readStructs(const std::filesystem::path& file) {
    static const std::regex head("\\b(?:struct|class) (\\w+)(?:[^;{}()]*?(\\w+))?[^;{}()\\w]*\\{"),
        kept("char\\* saved = \"([^\"]*)\"");
    std::string text = without(*readFile(file.string()), "//[^\\n]*");
    for (std::sregex_iterator at(text.begin(), text.end(), head), end; at != end; ++at) {
        size_t open = static_cast<size_t>(at->position() + at->length() - 1);
        std::string body = text.substr(open + 1, endOf(text, open) - open - 1), own = outermost(body);
        Declared one{file.string(), (*at)[2], "", {}, {}};
        if (std::smatch found; std::regex_search(own, found, kept)) one.state = found[1];
        readFields(one, body);
        structs.emplace((*at)[1], one);
    }
    for (std::sregex_iterator at(text.begin(), text.end(), kept), end; at != end; ++at)
        states[(*at)[1]].insert(file.string());
}

// Those of the same file go before others of the name.
const Declared* find(const std::string& name, const std::string& file) {
    auto [first, last] = structs.equal_range(name);
    for (auto at = first; at != last; ++at)
        if (at->second.file == file) return &at->second;
    return first == last ? nullptr : &first->second;
}

void listFields(const std::string& name, const Declared& one, std::map<std::string, std::string>& rows) {
    if (rows.contains(name)) return;
    const Declared* base = one.fields.empty() ? find(one.base, one.file) : nullptr;
    if (base && base != &one) return listFields(name, *base, rows);
    std::string& row = rows[name];
    for (const std::string& field : one.fields) row += " " + field;
    static const std::regex word("\\w+");
    std::string state = name.substr(0, name.find(' '));
    for (const std::string& field : one.fields) {
        auto known = one.types.find(field.substr(0, field.find('.')));
        std::string type = known == one.types.end() || known->second.ends_with("& ") ? "" : known->second;
        for (std::sregex_iterator at(type.begin(), type.end(), word), end; at != end; ++at)
            if (auto* inner = find(at->str(), one.file)) listFields(state + " " + at->str(), *inner, rows);
    }
}

}  // namespace

TEST(Saved, FieldsAreAddedAtTheEnd) {
    for (const char* folder : {"/demo/server", "/src"})
        for (auto& entry : std::filesystem::recursive_directory_iterator(inSources() + folder))
            if (entry.path().extension() == ".h" || (folder[1] == 'd' && entry.path().extension() == ".cpp"))
                readStructs(entry.path());
    std::map<std::string, std::string> rows, before;
    for (const auto& [name, one] : structs)
        if (!one.state.empty()) listFields(nameOf(one.state, one.file), one, rows);
    std::string known = *readFile(inSources("tests/saved.txt"));
    for (std::string_view line : split(known, '\n'))
        if (size_t colon = line.find(':'); colon != line.npos)
            before[std::string(line.substr(0, colon))] = line.substr(colon + 1);
    for (const auto& [state, files] : states)
        for (const std::string& file : files)
            EXPECT_TRUE(rows.contains(nameOf(state, file))) << state << " of " << file << " isn't found";
    for (const auto& [name, fields] : rows) {
        EXPECT_FALSE(fields.empty()) << "no field of " << name << " is found";
        bool isLonger = (fields + " ").starts_with(before[name] + " ") || before[name].empty();
        EXPECT_TRUE(isLonger) << "new fields belong behind the old ones: players have" << before[name] << " of "
                              << name;
        EXPECT_TRUE(!isLonger || fields == before[name]) << "saved.txt lacks a line:\n" << name << ":" << fields;
    }
}

// What the local server keeps are rows of bare values, in the order of the fields. Somebody who adds one in the middle,
// or gives one another type, would lose what every player has, so saved.txt tells how the rows were until now.
#include "base/files.h"
#include "base/lists.h"
#include "base/text.h"
#include "clone.h"
#include "structs.h"

#include <gtest/gtest.h>

#include <regex>

namespace {

// A character's state may be called like one of the server's.
std::string nameOf(const std::string& state, const std::string& file) {
    return states[state].size() < 2 ? state : state + "@" + std::filesystem::path(file).stem().string();
}

// Those of the same file go before others of the name.
const Declared* find(const std::string& name, const std::string& file) {
    auto [first, last] = structs.equal_range(name);
    for (auto at = first; at != last; ++at)
        if (at->second.file == file) return &at->second;
    return first == last ? nullptr : &first->second;
}

std::vector<std::string> wordsOf(const std::string& text) {
    static const std::regex word("\\w+");
    return {std::sregex_token_iterator(text.begin(), text.end(), word), {}};
}

struct Type {
    std::string name, file;  // and where that is known
};

// Of record.level that of the level. What a base with a type of its own calls T is that.
Type typeOf(const Declared& one, const std::string& field) {
    size_t point = field.find('.');
    if (auto known = one.types.find(field.substr(0, point)); known != one.types.end()) {
        if (point == field.npos) return {known->second, one.file};
        for (const std::string& name : wordsOf(known->second))
            if (auto* inner = find(name, one.file)) return typeOf(*inner, field.substr(point + 1));
    }
    static const std::regex open("\\bT\\b");
    std::vector<std::string> bases = wordsOf(one.bases);
    for (const std::string& name : bases)
        if (auto* base = find(name, one.file); base && base != &one)
            if (Type type = typeOf(*base, field); !type.name.empty())
                return {std::regex_replace(type.name, open, bases.back()), one.file};
    return {};
}

void listFields(const std::string& name, const Declared& one, std::map<std::string, std::string>& rows) {
    if (rows.contains(name)) return;
    if (one.fields.empty())
        for (const std::string& base : wordsOf(one.bases))
            if (auto* found = find(base, one.file); found && found != &one) return listFields(name, *found, rows);
    rows[name];  // a struct may hold others of its kind
    std::string row, state = name.substr(0, name.find(' '));
    for (const std::string& field : one.fields) {
        Type type = typeOf(one, field);
        EXPECT_FALSE(type.name.empty()) << "what is " << field << " of " << name << "?";
        row += " " + type.name + field + ";";
        for (const std::string& word : wordsOf(type.name))
            if (auto* inner = find(word, type.file)) listFields(state + " " + word, *inner, rows);
    }
    rows[name] = row;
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
    std::string list;
    for (const auto& [name, fields] : rows) {
        EXPECT_FALSE(fields.empty()) << "no field of " << name << " is found";
        EXPECT_TRUE(fields.starts_with(before[name]))
            << name << " was" << before[name] << "\nand is now" << fields
            << "\nPlayers would lose what they have: new fields belong behind the old ones, which keep their types.";
        list += name + ":" + fields + "\n";
    }
    writeFile(inBuild("saved.txt"), list);
    EXPECT_TRUE(list == known) << "once nothing above says that players lose something: cp build/saved.txt tests";
}

// What the local server keeps are rows of bare values, in the order of the fields. Somebody who adds one in the middle
// would shift what every player has, so saved.txt tells how the rows were until now.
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

// The local server saves structs as rows of values without names, in the order of the fields. If a field were added in
// the middle, or got another type, the files of all players could no longer be read. So saved.txt lists the fields, and
// this test compares it with the sources.
#include "base/files.h"
#include "base/lists.h"
#include "base/text.h"
#include "clone.h"
#include "structs.h"

#include <gtest/gtest.h>

#include <regex>

namespace {

// The name of a saved part in saved.txt. If parts in two files have the same name, the file's name is added.
std::string nameOf(const std::string& state, const std::string& file) {
    return states[state].size() < 2 ? state : state + "@" + std::filesystem::path(file).stem().string();
}

// Finds the struct with this name, at best one of the same file. Null if there is none.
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
    std::string name, file;  // the file is where the type was found
};

// The type of a field, which may be a field of a field, such as `record.level`. If it is inherited from a template, its
// parameter T is replaced by the type that the struct gives it.
Type typeOf(const Declared& owner, const std::string& field) {
    size_t point = field.find('.');
    if (auto direct = owner.types.find(field.substr(0, point)); direct != owner.types.end()) {
        if (point == field.npos) return {direct->second, owner.file};
        for (const std::string& name : wordsOf(direct->second))
            if (auto* inner = find(name, owner.file)) return typeOf(*inner, field.substr(point + 1));
    }
    static const std::regex parameter("\\bT\\b");
    std::vector<std::string> bases = wordsOf(owner.bases);
    for (const std::string& name : bases)
        if (auto* base = find(name, owner.file); base && base != &owner)
            if (Type type = typeOf(*base, field); !type.name.empty())
                return {std::regex_replace(type.name, parameter, bases.back()), owner.file};
    return {};
}

// Adds the fields of a struct to `rows`, with their types, and also the structs that the fields consist of. A struct
// without fields has those of its base.
void listFields(const std::string& name, const Declared& declared, std::map<std::string, std::string>& rows) {
    if (rows.contains(name)) return;
    if (declared.fields.empty())
        for (const std::string& base : wordsOf(declared.bases))
            if (auto* baseStruct = find(base, declared.file); baseStruct && baseStruct != &declared)
                return listFields(name, *baseStruct, rows);
    rows[name];  // marks the struct as listed, because it may contain structs of its own type
    std::string row, state = name.substr(0, name.find(' '));
    for (const std::string& field : declared.fields) {
        Type type = typeOf(declared, field);
        EXPECT_FALSE(type.name.empty()) << "what is " << field << " of " << name << "?";
        row += " " + type.name + field + ";";
        for (const std::string& word : wordsOf(type.name))
            if (auto* inner = find(word, type.file)) listFields(state + " " + word, *inner, rows);
    }
    rows[name] = row;
}

// Reads the headers, and for the server also the source files, because they contain structs, too.
void readAllStructs() {
    for (std::string folder : {"/demo/server", "/src"})
        for (auto& entry : std::filesystem::recursive_directory_iterator(inSources() + folder)) {
            auto extension = entry.path().extension();
            bool isServerSource = folder == "/demo/server" && extension == ".cpp";
            if (extension == ".h" || isServerSource) readStructs(entry.path());
        }
}

}  // namespace

// Compares the saved structs in the sources with saved.txt: the old fields must be the same, and new ones stand behind
// them.
TEST(Saved, FieldsAreAddedAtTheEnd) {
    readAllStructs();
    std::map<std::string, std::string> rows, before;  // the fields now and in saved.txt, by the name of the struct
    for (const auto& [name, declared] : structs)
        if (!declared.state.empty()) listFields(nameOf(declared.state, declared.file), declared, rows);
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

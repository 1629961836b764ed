// What holds for all sources together: which folder may include which (the README's list is the order), and what events
// are called.
#include "base/files.h"
#include "base/lists.h"
#include "base/text.h"
#include "clone.h"
#include "script/registry.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <functional>
#include <regex>
#include <set>

namespace {

namespace fs = std::filesystem;

const fs::path sources = inSources("src");

std::vector<std::string> floors() {
    std::vector<std::string> names;
    std::string readme = *readFile(inSources("README.md"));
    static const std::regex row("\\| `src/(\\w+)` \\|");
    for (std::sregex_iterator at(readme.begin(), readme.end(), row), end; at != end; ++at) names.push_back((*at)[1]);
    return names;
}

// By how many folders a file is told apart: "features", or "features/social".
std::string folderOf(const fs::path& file, int depth = 1) {
    fs::path folder;
    for (const fs::path& part : file.lexically_relative(sources))
        if (depth-- > 0) folder /= part;
    return folder.string();
}

// Headers that are made of layouts belong where the layout lies.
std::map<std::string, std::string> layouts(int depth = 1) {
    std::map<std::string, std::string> folders;
    for (auto& entry : fs::recursive_directory_iterator(sources))
        if (entry.path().extension() == ".xml") folders[entry.path().stem().string() + "UI.h"] = folderOf(entry, depth);
    return folders;
}

bool isWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

std::vector<std::string> includesOf(const fs::path& file) {
    static const std::regex include("(?:^|\n)#include \"([^\"]+)\"");
    std::vector<std::string> names;
    std::string text = *readFile(file.string());
    for (std::sregex_iterator at(text.begin(), text.end(), include), end; at != end; ++at) names.push_back((*at)[1]);
    return names;
}

}  // namespace

TEST(Floors, NoFolderIncludesOneAboveItself) {
    auto order = floors();
    auto made = layouts();
    auto floorOf = [&](const std::string& folder) { return std::ranges::find(order, folder) - order.begin(); };
    auto check = [&](const fs::path& file, const std::string& folder) {
        EXPECT_TRUE(has(order, folder)) << folder << " isn't in the README's list";
        for (const std::string& name : includesOf(file)) {
            std::string other = made.contains(name) ? made[name] : name.substr(0, name.find('/'));
            EXPECT_LE(floorOf(other), floorOf(folder)) << file << " includes " << name;
        }
    };
    for (auto& entry : fs::recursive_directory_iterator(sources))
        if (has(std::array{".h", ".cpp"}, entry.path().extension()) && entry.path().parent_path() != sources)
            check(entry, folderOf(entry));
    for (auto& [header, folder] : made) check(fs::path(inBuild("layouts")) / header, folder);
}

// One feature may ask what another one knows, and never uses what it shows.
TEST(Floors, NoFeatureUsesPartsOfAnother) {
    auto made = layouts(2);
    std::map<std::string, bool> known;
    std::function<bool(const std::string&)> shows = [&](const std::string& name) {  // or what it includes
        if (made.contains(name) || name.starts_with("velm/")) return true;
        if (auto before = known.find(name); before != known.end()) return before->second;
        return known[name] = any(includesOf(sources / name), shows);
    };
    for (auto& entry : fs::recursive_directory_iterator(sources / "features")) {
        if (!has(std::array{".h", ".cpp"}, entry.path().extension())) continue;
        std::string own = folderOf(entry, 2);
        for (const std::string& name : includesOf(entry)) {
            std::string other = made.contains(name) ? made[name] : folderOf(sources / name, 2);
            if (other == own || !other.starts_with("features/")) continue;
            EXPECT_FALSE(shows(name)) << entry.path() << " includes " << name;
        }
    }
}

TEST(Floors, EventsAreDeclaredUnderTheirNames) {
    static const std::regex event("(\\w+)\\s*\\{\\s*\"(\\w*)\"\\s*\\};");
    for (auto& entry : fs::recursive_directory_iterator(sources)) {
        if (entry.path().filename() != "events.h") continue;
        std::string text = *readFile(entry.path().string());
        for (std::sregex_iterator at(text.begin(), text.end(), event), end; at != end; ++at)
            EXPECT_EQ((*at)[1], (*at)[2]) << entry.path();
    }
}

// Somebody raises it, and somebody hears it: a command goes to the server. Where scripts do one of both, it stands
// below "For scripts". An order, or a window that is given an event, may do either.
TEST(Floors, EventsHaveBothEnds) {
    constexpr std::string_view mark = "Events::";
    constexpr std::array hear{"addEvent", "redrawOn"};
    enum { Raised = 1, Heard = 2 };
    std::map<std::string, int, std::less<>> ends;
    std::vector<std::pair<fs::path, std::string>> declarations;
    for (auto& entry : fs::recursive_directory_iterator(sources)) {
        if (!has(std::array{".h", ".cpp"}, entry.path().extension())) continue;
        std::string text = *readFile(entry.path().string());
        if (entry.path().filename() == "events.h") {
            declarations.emplace_back(entry.path(), text.substr(0, text.find("// For scripts")));
            continue;
        }
        for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at)) {
            size_t call = at, begin = at + mark.size();
            at = begin;
            while (isWord(text[at])) ++at;
            while (isWord(text[call - 1]) || has(std::string_view(" \n,:{"), text[call - 1])) --call;
            size_t name = --call;
            while (isWord(text[name - 1])) --name;
            std::string caller = text[call] == '(' ? text.substr(name, call - name) : "";
            ends[text.substr(begin, at - begin)] |= caller == "SendEvent" ? Raised
                                                    : has(hear, caller)   ? Heard
                                                                          : Raised | Heard;
        }
    }
    static const std::regex event("(?:(Command)Of<[^{]*>\\s+)?(\\w+)\\{\"");
    for (const auto& [file, text] : declarations)
        for (std::sregex_iterator at(text.begin(), text.end(), event), end; at != end; ++at)
            EXPECT_EQ(ends[(*at)[2]] | ((*at)[1].matched ? Heard : 0), Raised | Heard)
                << (*at)[2] << " of " << file << " is raised or heard, never both";
}

// Whoever opens a key that no window has does nothing, and nobody hears of it.
TEST(Floors, WhatIsOpenedHasAWindow) {
    static const std::regex opened(
        "(?:\\bOpen\\(\\s*\\{|\\bopenAt\\(\\w+,\\s*\\{|\\bopenPanel\\()(?:\\.type = )?\"(\\w+)\"");
    // Those that lead on to others, and what this edition lacks: stalls, notices of escorts, a lesson, the guild's
    // guard, the first days of a server.
    const std::set<std::string> known{"pray",          "suffer",     "tenmoney",    "baitan", "hangdartcanjia",
                                      "hangdartaward", "YinDaoPure", "hangshouwei", "kaifu"};
    for (auto& entry : fs::recursive_directory_iterator(sources)) {
        if (entry.path().extension() != ".cpp") continue;
        std::string text = *readFile(entry.path().string());
        for (std::sregex_iterator at(text.begin(), text.end(), opened), end; at != end; ++at) {
            std::string key = (*at)[1];
            EXPECT_TRUE(findPanel(key) || known.contains(key)) << entry.path() << " opens " << key;
        }
    }
}

// Our server says it, or a scene does with bytes of its own: what nobody ever says may be declared wrongly. The code
// calls a message by its name or by its number.
TEST(Floors, WhatIsHeardIsSaidByTheServerOrAScene) {
    // The shops of the city and of the league have the same numbers.
    const std::set<std::string> ofTwoShops{"100955", "100957"};
    std::map<std::string, std::string> numbers, names;
    auto eachSource = [](const fs::path& folder, auto read) {
        for (auto& entry : fs::recursive_directory_iterator(folder))
            if (has(std::array{".h", ".cpp"}, entry.path().extension()))
                read(*readFile(entry.path().string()), entry.path().filename() == "messages.h");
    };
    eachSource(sources, [&](const std::string& text, bool declares) {
        static const std::regex declaration("(\\w+)\\{(\\d{6})\\}");
        for (std::sregex_iterator at(text.begin(), text.end(), declaration), end; declares && at != end; ++at) {
            numbers[(*at)[1]] = (*at)[2];
            bool isNew = names.emplace((*at)[2], (*at)[1]).second;
            EXPECT_TRUE(isNew || ofTwoShops.contains((*at)[2])) << (*at)[2] << " has two names";
        }
    });
    auto pushesIn = [&](const fs::path& folder) {
        std::set<std::string> all;
        eachSource(folder, [&](const std::string& text, bool declares) {
            for (size_t at = 0, begin = 0; !declares && at < text.size(); at += at == begin) {
                if (text.compare(at, 2, "//") == 0) at = std::min(text.find('\n', at), text.size());
                begin = at;
                while (at < text.size() && isWord(text[at])) ++at;
                std::string word = text.substr(begin, at - begin);
                if (auto named = numbers.find(word); named != numbers.end()) word = named->second;
                if (word.size() == 6 && word >= "800000" && word < "803000") all.insert(word);
            }
        });
        return all;
    };
    std::set<std::string> said = pushesIn(inSources("demo/server"));
    said.merge(pushesIn(inSources("tests/scenes")));
    for (const std::string& push : pushesIn(sources)) EXPECT_TRUE(said.contains(push)) << "nobody says " << push;
}

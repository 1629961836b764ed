// What holds for all sources together: which folder may include which (the README's list is the order), and what events
// are called.
#include "base/files.h"
#include "base/lists.h"
#include "base/text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <set>

namespace {

namespace fs = std::filesystem;

const fs::path sources = SOURCE_DIR "/src";

std::vector<std::string> floors() {
    std::vector<std::string> names;
    std::string readme = *readFile(SOURCE_DIR "/README.md");
    static const std::regex row("\\| `src/(\\w+)` \\|");
    for (std::sregex_iterator at(readme.begin(), readme.end(), row), end; at != end; ++at) names.push_back((*at)[1]);
    return names;
}

std::string topFolder(const fs::path& file) { return file.lexically_relative(sources).begin()->string(); }

// Headers that are made of layouts belong where the layout lies.
std::map<std::string, std::string> layouts() {
    std::map<std::string, std::string> folders;
    for (auto& entry : fs::recursive_directory_iterator(sources))
        if (entry.path().extension() == ".xml") folders[entry.path().stem().string() + "UI.h"] = topFolder(entry);
    return folders;
}

}  // namespace

TEST(Floors, NoFolderIncludesOneAboveItself) {
    auto order = floors();
    auto made = layouts();
    auto floorOf = [&](const std::string& folder) { return std::ranges::find(order, folder) - order.begin(); };
    auto check = [&](const fs::path& file, const std::string& folder) {
        static const std::regex include("(?:^|\n)#include \"([^\"]+)\"");
        std::string text = *readFile(file.string());
        EXPECT_TRUE(has(order, folder)) << folder << " isn't in the README's list";
        for (std::sregex_iterator at(text.begin(), text.end(), include), end; at != end; ++at) {
            std::string name = (*at)[1];
            std::string other = made.contains(name) ? made[name] : name.substr(0, name.find('/'));
            EXPECT_LE(floorOf(other), floorOf(folder)) << file << " includes " << name;
        }
    };
    for (auto& entry : fs::recursive_directory_iterator(sources))
        if (has(std::array{".h", ".cpp"}, entry.path().extension()) && entry.path().parent_path() != sources)
            check(entry, topFolder(entry));
    for (auto& [header, folder] : made) check(fs::path(LAYOUTS) / header, folder);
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

// Somebody raises it, and somebody hears it. Where scripts do one of both, it stands below "For scripts".
TEST(Floors, EventsHaveBothEnds) {
    constexpr std::string_view mark = "Events::";
    std::map<std::string, int, std::less<>> named;
    std::vector<std::pair<fs::path, std::string>> declarations;
    for (auto& entry : fs::recursive_directory_iterator(sources)) {
        if (!has(std::array{".h", ".cpp"}, entry.path().extension())) continue;
        std::string text = *readFile(entry.path().string());
        if (entry.path().filename() == "events.h") {
            declarations.emplace_back(entry.path(), text.substr(0, text.find("// For scripts")));
            continue;
        }
        for (size_t at = 0; (at = text.find(mark, at)) != text.npos;) {
            size_t begin = at + mark.size();
            for (at = begin; std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '_';) ++at;
            ++named[text.substr(begin, at - begin)];
        }
    }
    static const std::regex event("(\\w+)\\{\"");
    for (const auto& [file, text] : declarations)
        for (std::sregex_iterator at(text.begin(), text.end(), event), end; at != end; ++at)
            EXPECT_GE(named[(*at)[1]], 2) << (*at)[1] << " of " << file << " is raised or heard, never both";
}

// Our server says it, or a scene does with bytes of its own: what nobody ever says may be declared wrongly.
TEST(Floors, WhatIsHeardIsSaidByTheServerOrAScene) {
    auto pushesIn = [](const fs::path& folder) {
        static const std::regex push("//[^\n]*|\\b(80[0-2]\\d{3})\\b");
        std::set<std::string> all;
        for (auto& entry : fs::recursive_directory_iterator(folder)) {
            if (!has(std::array{".h", ".cpp"}, entry.path().extension())) continue;
            std::string text = *readFile(entry.path().string());
            for (std::sregex_iterator at(text.begin(), text.end(), push), end; at != end; ++at)
                if ((*at)[1].matched) all.insert((*at)[1]);
        }
        return all;
    };
    std::set<std::string> said = pushesIn(SOURCE_DIR "/demo/server");
    said.merge(pushesIn(SOURCE_DIR "/tests/scenes"));
    for (const std::string& push : pushesIn(sources)) EXPECT_TRUE(said.contains(push)) << "nobody says " << push;
}

// Rules for all source files: which folder may include which, and how events and messages are declared and used. The
// tests read the sources as text.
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

// Calls `handle(path, text)` for each source file in the folder and its subfolders.
template <class F> void forEachSource(const fs::path& folder, F handle) {
    for (auto& entry : fs::recursive_directory_iterator(folder))
        if (has(std::array{".h", ".cpp"}, entry.path().extension()))
            handle(entry.path(), *readFile(entry.path().string()));
}

// Calls `handle(match)` for each place in the text where the regular expression matches.
template <class F> void forEachMatch(const std::string& text, const std::regex& expression, F handle) {
    for (std::sregex_iterator match(text.begin(), text.end(), expression), end; match != end; ++match) handle(*match);
}

// The folders below src in the order of the README's list. A folder may only include those that stand before it.
std::vector<std::string> foldersInOrder() {
    std::vector<std::string> names;
    static const std::regex row("\\| `src/(\\w+)` \\|");
    forEachMatch(*readFile(inSources("README.md")), row, [&](const auto& match) { names.push_back(match[1]); });
    return names;
}

// The first parts of the path of a file below src: "features" with a depth of 1, "features/social" with 2.
std::string folderOf(const fs::path& file, int depth = 1) {
    fs::path folder;
    for (const fs::path& part : file.lexically_relative(sources))
        if (depth-- > 0) folder /= part;
    return folder.string();
}

// The build generates a header from each layout. Returns the names of these headers, each with the folder in which its
// layout lies.
std::map<std::string, std::string> generatedHeaders(int depth = 1) {
    std::map<std::string, std::string> folders;
    for (auto& entry : fs::recursive_directory_iterator(sources))
        if (entry.path().extension() == ".xml") folders[entry.path().stem().string() + "UI.h"] = folderOf(entry, depth);
    return folders;
}

bool isWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

std::vector<std::string> includesOf(const fs::path& file) {
    static const std::regex include("(?:^|\n)#include \"([^\"]+)\"");
    std::vector<std::string> names;
    forEachMatch(*readFile(file.string()), include, [&](const auto& match) { names.push_back(match[1]); });
    return names;
}

}  // namespace

// The README lists the folders below src. A file may only include headers of its own folder and of those before it
// in the list.
TEST(Floors, NoFolderIncludesOneAboveItself) {
    auto order = foldersInOrder();
    auto generated = generatedHeaders();
    auto positionOf = [&](const std::string& folder) { return std::ranges::find(order, folder) - order.begin(); };
    auto check = [&](const fs::path& file, const std::string& folder) {
        EXPECT_TRUE(has(order, folder)) << folder << " isn't in the README's list";
        for (const std::string& name : includesOf(file)) {
            std::string included = generated.contains(name) ? generated[name] : name.substr(0, name.find('/'));
            EXPECT_LE(positionOf(included), positionOf(folder)) << file << " includes " << name;
        }
    };
    forEachSource(sources, [&](const fs::path& file, const std::string&) {
        if (file.parent_path() != sources) check(file, folderOf(file));
    });
    for (auto& [header, folder] : generated) check(fs::path(inBuild("layouts")) / header, folder);
}

// A feature may include headers of another one for its data, but not for its windows or other parts of the screen.
TEST(Floors, NoFeatureUsesPartsOfAnother) {
    auto generated = generatedHeaders(2);
    std::map<std::string, bool> known;
    // Whether a header is about the screen: it was made from a layout or includes one, or includes a component (velm).
    std::function<bool(const std::string&)> isAboutScreen = [&](const std::string& name) {
        if (generated.contains(name) || name.starts_with("velm/")) return true;
        if (auto found = known.find(name); found != known.end()) return found->second;
        return known[name] = any(includesOf(sources / name), isAboutScreen);
    };
    forEachSource(sources / "features", [&](const fs::path& file, const std::string&) {
        std::string ownFeature = folderOf(file, 2);
        for (const std::string& name : includesOf(file)) {
            std::string included = generated.contains(name) ? generated[name] : folderOf(sources / name, 2);
            bool isOtherFeature = included != ownFeature && included.starts_with("features/");
            if (isOtherFeature) { EXPECT_FALSE(isAboutScreen(name)) << file << " includes " << name; }
        }
    });
}

// An event has a name for C++ and a text for scripts: both must be the same.
TEST(Floors, EventsAreDeclaredUnderTheirNames) {
    static const std::regex event("(\\w+)\\s*\\{\\s*\"(\\w*)\"\\s*\\};");
    forEachSource(sources, [&](const fs::path& file, const std::string& text) {
        if (file.filename() != "events.h") return;
        forEachMatch(text, event, [&](const auto& match) { EXPECT_EQ(match[1], match[2]) << file; });
    });
}

// Returns the name of the function to which the code at `position` is passed. For the position of "Events::opened" in
// "SendEvent(Events::opened)" that is "SendEvent". The result is empty if the code there isn't an argument of a
// function.
std::string functionAround(const std::string& text, size_t position) {
    // Go back over earlier arguments to the bracket, and from there to the beginning of the function's name.
    size_t end = position;
    while (isWord(text[end - 1]) || has(std::string_view(" \n,:{"), text[end - 1])) --end;
    --end;
    size_t begin = end;
    while (isWord(text[begin - 1])) --begin;
    return text[end] == '(' ? text.substr(begin, end - begin) : "";
}

// Each event must be sent and received somewhere. SendEvent() sends an event, and addEvent() and redrawOn() receive it.
// If an event is passed to any other function, the test assumes that this function does both. Commands are received by
// the server. Events that only scripts send or receive are declared below the comment "For scripts".
TEST(Floors, EventsHaveBothEnds) {
    constexpr std::string_view prefix = "Events::";
    constexpr std::array receivingFunctions{"addEvent", "redrawOn"};
    enum { Sent = 1, Received = 2 };
    std::map<std::string, int, std::less<>> uses;
    std::vector<std::pair<fs::path, std::string>> declarations;
    forEachSource(sources, [&](const fs::path& file, const std::string& text) {
        if (file.filename() == "events.h") {
            declarations.emplace_back(file, text.substr(0, text.find("// For scripts")));
            return;
        }
        for (size_t at = text.find(prefix); at != text.npos; at = text.find(prefix, at)) {
            std::string function = functionAround(text, at);
            size_t begin = at + prefix.size();
            at = begin;
            while (isWord(text[at])) ++at;
            int use = Sent | Received;
            if (function == "SendEvent") use = Sent;
            if (has(receivingFunctions, function)) use = Received;
            uses[text.substr(begin, at - begin)] |= use;
        }
    });
    static const std::regex event("(?:(Command)Of<[^{]*>\\s+)?(\\w+)\\{\"");
    for (const auto& [file, text] : declarations)
        forEachMatch(text, event, [&](const auto& match) {
            int use = uses[match[2]];
            bool isCommand = match[1].matched;
            if (isCommand) use |= Received;
            EXPECT_EQ(use, Sent | Received) << match[2] << " of " << file << " is only sent, or only received";
        });
}

// Code opens a window by a key. If no window has the key, nothing happens and nobody notices the mistake.
TEST(Floors, WhatIsOpenedHasAWindow) {
    static const std::regex opened(
        "(?:\\bOpen\\(\\s*\\{|\\bopenAt\\(\\w+,\\s*\\{|\\bopenPanel\\()(?:\\.type = )?\"(\\w+)\"");
    // Some of these keys lead to other windows. The others belong to features that this edition doesn't have: stalls,
    // notices of escorts, a lesson, the guild's guard, the first days of a server.
    const std::set<std::string> exceptions{"pray",          "suffer",     "tenmoney",    "baitan", "hangdartcanjia",
                                           "hangdartaward", "YinDaoPure", "hangshouwei", "kaifu"};
    forEachSource(sources, [&](const fs::path& file, const std::string& text) {
        if (file.extension() != ".cpp") return;
        forEachMatch(text, opened, [&](const auto& match) {
            std::string key = match[1];
            EXPECT_TRUE(findPanel(key) || exceptions.contains(key)) << file << " opens " << key;
        });
    });
}

// Calls `handle(word)` for each word or number in the code that isn't in a comment.
template <class F> void forEachWord(const std::string& text, F handle) {
    size_t at = 0;
    while (at < text.size()) {
        if (text.compare(at, 2, "//") == 0) at = std::min(text.find('\n', at), text.size());
        size_t begin = at;
        while (at < text.size() && isWord(text[at])) ++at;
        handle(text.substr(begin, at - begin));
        if (at == begin) ++at;
    }
}

// Pushes are messages that the server sends without being asked. For each push that the client receives, the local
// server or a test in tests/scenes must send one: otherwise nobody has ever checked how the client declares its fields.
// The code uses the name of a message or its number.
TEST(Floors, WhatIsHeardIsSaidByTheServerOrAScene) {
    // The shops of the city and of the league use the same two messages, each under names of its own.
    const std::set<std::string> ofTwoShops{"100955", "100957"};
    std::map<std::string, std::string> numbers, names;
    static const std::regex declaration("(\\w+)\\{(\\d{6})\\}");
    forEachSource(sources, [&](const fs::path& file, const std::string& text) {
        if (file.filename() != "messages.h") return;
        forEachMatch(text, declaration, [&](const auto& match) {
            const std::string name = match[1], number = match[2];
            numbers[name] = number;
            bool isNew = names.emplace(number, name).second;
            EXPECT_TRUE(isNew || ofTwoShops.contains(number)) << number << " has two names";
        });
    });

    // The numbers of all pushes that the code in a folder mentions, apart from the declarations.
    auto pushesIn = [&](const fs::path& folder) {
        std::set<std::string> pushes;
        forEachSource(folder, [&](const fs::path& file, const std::string& text) {
            if (file.filename() == "messages.h") return;
            forEachWord(text, [&](const std::string& word) {
                auto named = numbers.find(word);
                std::string number = named == numbers.end() ? word : named->second;
                bool isPush = number.size() == 6 && number >= "800000" && number < "803000";
                if (isPush) pushes.insert(number);
            });
        });
        return pushes;
    };
    std::set<std::string> sent = pushesIn(inSources("demo/server"));
    sent.merge(pushesIn(inSources("tests/scenes")));
    for (const std::string& push : pushesIn(sources)) EXPECT_TRUE(sent.contains(push)) << "nobody sends " << push;
}

#include "log.h"

#include "base/Log.h"

namespace {

std::vector<std::string> expectedParts, allowedParts;  // of lines in the log of the present test
std::vector<std::string> loggedLines;                  // its warnings and errors

// Returns a condition for lines: whether they contain this text.
auto contains(const std::string& part) {
    return [&part](const std::string& line) { return line.find(part) != line.npos; };
}

// Compares the log of each test with the lines that the test has expected.
class LogCheck : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        expectedParts.clear();
        allowedParts.clear();
        loggedLines.clear();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        for (const std::string& part : expectedParts) {
            bool wasLogged = std::erase_if(loggedLines, contains(part)) > 0;
            if (!wasLogged) ADD_FAILURE() << "nothing in the log about: " << part;
        }
        for (const std::string& part : allowedParts) std::erase_if(loggedLines, contains(part));
        for (const std::string& line : loggedLines) ADD_FAILURE() << "unexpected in the log: " << line;
    }
};

// Replaces the game's log by `loggedLines`, and adds LogCheck to the tests. As a constant it does so before main()
// begins.
const bool isRegistered = [] {
    Log::send = [](Log::Severity severity, const std::string& line) {
        if (severity != Log::Info) loggedLines.push_back(line);
    };
    testing::UnitTest::GetInstance()->listeners().Append(new LogCheck);
    return true;
}();

}  // namespace

void expectLog(const std::string& part) { expectedParts.push_back(part); }
void mayLog(const std::string& part) { allowedParts.push_back(part); }

bool isLogClean() {
    return std::ranges::all_of(loggedLines, [](const std::string& line) {
        auto isInLine = [&](const std::string& part) { return contains(part)(line); };
        return std::ranges::any_of(expectedParts, isInLine) || std::ranges::any_of(allowedParts, isInLine);
    });
}

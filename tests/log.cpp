#include "log.h"

#include "base/Log.h"

namespace {

std::vector<std::string> expected, possible, came;

auto holds(const std::string& part) {
    return [&part](const std::string& line) { return line.find(part) != line.npos; };
}

class Watch : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        expected.clear();
        possible.clear();
        came.clear();
    }
    void OnTestEnd(const testing::TestInfo&) override {
        for (const std::string& part : expected)
            if (std::erase_if(came, holds(part)) == 0) ADD_FAILURE() << "nothing in the log about: " << part;
        for (const std::string& part : possible) std::erase_if(came, holds(part));
        for (const std::string& line : came) ADD_FAILURE() << "unexpected in the log: " << line;
    }
};

const bool watching = [] {
    Log::send = [](Log::Severity severity, const std::string& line) {
        if (severity != Log::Info) came.push_back(line);
    };
    testing::UnitTest::GetInstance()->listeners().Append(new Watch);
    return true;
}();

}  // namespace

void expectLog(const std::string& part) { expected.push_back(part); }
void mayLog(const std::string& part) { possible.push_back(part); }

bool isLogClean() {
    return std::ranges::all_of(came, [](const std::string& line) {
        auto isIn = [&](const std::string& part) { return holds(part)(line); };
        return std::ranges::any_of(expected, isIn) || std::ranges::any_of(possible, isIn);
    });
}

#include "screens/GMControl.h"

#include "config/Config.h"
#include "screens/alerts/alerts.h"
#include "screens/messages.h"
#include "script/Offer.h"

#include <sstream>

namespace {

const Refusal lines(Silent, {listLines});

// Splits a line into the command, which is its first word, and the list of the words after it.
std::pair<std::string, Value> readWords(const std::string& line) {
    std::string word, next;
    Value rest = Value::list();
    std::istringstream words(line);
    if (!line.empty() && !std::isspace(static_cast<unsigned char>(line[0]))) words >> word;
    while (words >> next) rest.push(next);
    return {word, rest};
}

const Offer<&GMControl::Cheek> typed;

}  // namespace

GMControl::GMControl() {
    reply(listLines, [](const std::vector<Line>& lines) {
        int64_t players = 0;
        for (const Line& line : lines) players += line.num;
        if (!lines.empty()) Alert("服务器人数 " + std::to_string(players));
    });
}

bool GMControl::Cheek(const std::string& typed, bool isClient) {
    std::string line = typed.substr(typed.starts_with('@'));
    auto [word, rest] = readWords(line);
    auto order = GMWord::find(word);
    bool isForServer = order && order->whose == GMOrder::OtherEditions && Config::isVostra;
    if (order && !isForServer) {
        bool isAllowed = order->whose != GMOrder::Developers || Config::isDebug;
        if (isClient && isAllowed) order->run(rest);
        return true;
    }
    if (isClient) return false;
    if (line.empty()) return true;
    if (word == "shownum") con.Send(listLines);
    else con.Send(orderAsTester, line);
    return true;
}

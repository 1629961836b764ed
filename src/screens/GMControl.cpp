#include "screens/GMControl.h"

#include "config/Config.h"
#include "screens/alerts/alerts.h"
#include "screens/messages.h"
#include "script/Offer.h"

#include <sstream>

namespace {

const Refusal lines(Silent, {listLines});

// Splits a line into the command, which is its first word, and the list of the words after it. The command is empty if
// the line begins with a blank.
std::pair<std::string, Value> readWords(const std::string& line) {
    std::string command, word;
    Value arguments = Value::list();
    std::istringstream words(line);
    if (!line.empty() && !std::isspace(static_cast<unsigned char>(line[0]))) words >> command;
    while (words >> word) arguments.push(word);
    return {command, arguments};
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

// Carries out a developer's command that was typed into the chat, such as "@setfps 30". The chat calls this twice: at
// first with `isClient`, for the commands of the client, and then without it, to send other commands to the server.
// Returns false only if the second call is still needed.
bool GMControl::Cheek(const std::string& typed, bool isClient) {
    std::string line = typed.substr(typed.starts_with('@'));
    auto [word, arguments] = readWords(line);
    auto command = GMWord::find(word);
    bool isForOtherEdition = command && command->whose == GMOrder::OtherEditions && Config::isVostra;
    bool isForServer = !command || isForOtherEdition;
    if (!isForServer) {
        bool isAllowed = command->whose != GMOrder::Developers || Config::isDebug;
        if (isClient && isAllowed) command->run(arguments);
        return true;
    }
    if (isClient) return false;
    if (line.empty()) return true;
    if (word == "shownum") con.Send(listLines);  // the answer has the number of players
    else con.Send(orderAsTester, line);
    return true;
}

#include "../englishNames.h"
#include "base/files.h"
#include "base/text.h"
#include "commands.h"
#include "features/forge/ronglian/messages.h"
#include "features/guild/events.h"
#include "features/guild/window/events.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "features/items/recycling/messages.h"
#include "features/mall/auction/messages.h"
#include "features/mall/trade/messages.h"
#include "features/opsactivities/bosses/messages.h"
#include "features/social/mail/messages.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "world/replication/messages.h"

#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <random>

// Usage: attack PACKAGE FOLDER SECONDS
// Searches for commands that break the server. It sends random commands, repeats commands that give something, and lets
// four players trade with or rob each other while they log out or days pass. Each list of commands that breaks the
// server is shortened as far as possible and saved in the folder.

namespace {

constexpr int32_t testersOrder = 199999;
// English names for commands whose own names are given by scripts.
constexpr int32_t takeFromGuildStore = Events::s_tiqucangku.id;
constexpr int32_t donateToGuild = Events::s_juanxianmoney.id;
constexpr int32_t takeFromStore = Events::takeItem.id;
constexpr int32_t putIntoStore = Events::depositItem.id;
constexpr int32_t protectCart = Events::s_wudidart.id;
constexpr int32_t insureCart = Events::s_baoxiandart.id;

// Random numbers: below() returns one from 0 to `most` - 1, oneOf() an element of a list.
std::mt19937 lots{std::random_device{}()};
size_t below(size_t most) { return lots() % most; }
template <class List> const auto& oneOf(const List& list) { return list[below(std::size(list))]; }
template <class T> T oneOf(std::initializer_list<T> list) { return std::data(list)[below(list.size())]; }

// The numbers of all rows of the tables.
std::vector<int32_t> keys;
void findKeys(const Value& table, int depth) {
    for (const Value::Field& field : table.fields()) {
        if (int32_t key = field.key.i()) keys.push_back(key);
        if (depth) findKeys(field.value, depth - 1);
    }
}

// A random number that may mean something to the server: small, extreme, a slot, or a row of a table.
int32_t number() {
    constexpr int32_t extremes[] = {-1, INT32_MIN, INT32_MAX, INT32_MAX - 1, 1 << 30, 42949674, 65536, 1000, 100, 50};
    switch (below(10)) {
        case 0:
        case 1:
        case 2:
        case 3: return static_cast<int32_t>(below(12));
        case 4: return oneOf(extremes);
        case 5: return static_cast<int32_t>(20000 + below(50) + 1000 * below(2));  // slots of the bag
        case 6: return static_cast<int32_t>(10000 + below(330));                   // slots of the worn equipment
        case 7: return static_cast<int32_t>(lots());
        default: return oneOf(keys);
    }
}
// The id of a player, or of a figure in a scene.
int64_t id() {
    constexpr int64_t firstRole = 200001, firstThing = int64_t{1800000000} << 20;
    return below(3) ? firstRole + static_cast<int64_t>(below(3)) : firstThing + static_cast<int64_t>(below(400));
}
// A name, markup, invalid characters or a very long text.
std::string text() {
    constexpr const char* texts[] = {"", "veteran", "beginner", "<font size='60'>", "\xff\xfe", "a\nb", "行会"};
    return below(8) ? oneOf(texts) : std::string(below(60000), 'x');
}

// A random body of a command.
std::string body() {
    Writer writer;
    auto numbers = [&](size_t count) {
        while (count--) writer.put(number());
    };
    size_t kind = below(20);
    if (kind < 4) writer.put(id());
    else if (kind < 7) writer.put(text());
    else if (kind == 7) {  // a list, sometimes of the greatest possible length
        size_t length = 1 + below(oneOf({size_t{4}, size_t{4}, size_t{500}, size_t{8000}}));
        writer.put(static_cast<int32_t>(length));
        numbers(2 * length);
    } else if (kind == 8) {
        writer.put(text());
        writer.put(text());
    }
    numbers(below(8));
    if (kind == 9) writer.put(id());
    return writer.bytes;
}

// An order of the testers, such as a higher level or more items. It brings players to parts of the game that random
// commands wouldn't reach.
Hostile order() {
    constexpr size_t key = 0;  // the order takes the number of a row, and not a number below the limit
    constexpr std::pair<const char*, size_t> orders[] = {
        {"item ", key}, {"level ", 80}, {"day ", 120}, {"recharge ", 2000}, {"go ", key}};
    auto [word, most] = oneOf(orders);
    std::string line = word + std::to_string(most == key ? oneOf(keys) : static_cast<int32_t>(below(most)));
    Writer writer;
    writer.put(line + " " + std::to_string(1 + below(20)) + " 20");
    return {below(2) ? Hostile::Veteran : Hostile::Beginner, testersOrder, writer.bytes};
}

// The numbers of all commands of the server.
std::vector<int32_t> commands() {
    std::vector<int32_t> ids;
    for (const auto& [id, answer] : demo::OnCommand::all())
        if (id != testersOrder) ids.push_back(id);
    return ids;
}

constexpr size_t longest = 1500;  // commands at a time
constexpr Hostile::Link players[] = {Hostile::Veteran, Hostile::Beginner, Hostile::Trader, Hostile::Neighbour};

// Collects the commands of several players.
struct Story {
    template <class... Body> void say(Hostile::Link who, int32_t command, const Body&... body) {
        Writer writer;
        (writer.put(body), ...);
        all.push_back({who, command, writer.bytes});
    }
    void order(Hostile::Link who, const std::string& line) { say(who, testersOrder, line); }

    std::vector<Hostile> all;
};

// Any command, order or event.
Hostile any() {
    static const std::vector<int32_t> all = commands();
    if (!below(300)) return Hostile::passing(static_cast<int32_t>(1 + below(60)));
    if (!below(100)) return {oneOf(players), below(3) ? Hostile::Lost : Hostile::Deleted, {}};
    auto link = below(10) ? static_cast<Hostile::Link>(below(2)) : static_cast<Hostile::Link>(2 + below(2));
    return below(12) ? Hostile{link, oneOf(all), body()} : order();
}

std::vector<Hostile> anything() {
    std::vector<Hostile> all(longest);
    for (Hostile& one : all) one = any();
    return all;
}

// Commands that move items and money between players, and create none. Meanwhile players lose their connections and
// delete their roles.
std::vector<Hostile> business() {
    Story story;
    int64_t last = 200004, ids[] = {200001, 200002, 200003, last};
    auto say = [&](size_t who, int32_t command, const auto&... body) { story.say(players[who], command, body...); };
    auto number = [](size_t first, size_t count) { return static_cast<int32_t>(first + below(count)); };
    auto slot = [&] { return number(oneOf({20001, 20001, 20001, 30001, 10001, 90001}), 12); };
    auto some = [&] { return below(9) ? number(1, 5) : ::number(); };
    for (size_t who = 0; who < std::size(players); ++who) {
        for (const char* gift : {"item 4 5000", "item 1 500", "item 210200002 30", "item 101100031 2", "item 107000003",
                                 "item 210208002 100"})
            say(who, testersOrder, std::string(gift));
        say(who, orders::joinGuild.id, std::string("guild"), 0);
    }
    say(0, Hostile::Counted);
    while (story.all.size() < longest) {
        size_t me = below(4), other = below(4);
        switch (below(24)) {
            // Two players trade: they invite, offer items, take them back and confirm.
            case 0:
            case 1:
                say(me, orders::askToTrade.id, ids[other]);
                say(other, answerTrade.id, int32_t{!below(5)});
                break;
            case 2:
            case 3:
            case 4: say(me, offerInTrade.id, slot(), some()); break;
            case 5: say(me, takeBackFromTrade.id, number(60001, 3)); break;
            case 6: say(me, orders::agreeToTrade.id); break;
            case 7:
                say(me, Hostile::Waits);
                for (size_t who = 0; who < 4; ++who) say(who, orders::agreeToTrade.id);
                break;
            // By auction.
            case 8:
                say(me, offerInAuction.id, oneOf({210200002, 101100031, 210200001}), slot(), number(1, 30), some());
                break;
            case 9:
            case 10:
                say(me, buyFromAuction.id, number(0, 2),
                    static_cast<int32_t>(offerSlots + ids[other] % 100000 * 10000) + number(1, 5), some());
                break;
            // Through the guild: its store, its funds and its red packets.
            case 11: say(me, orders::putIntoGuildStore.id, slot(), some()); break;
            case 12: say(me, takeFromGuildStore, number(500001, 5), some()); break;
            case 13:
                say(me, donateToGuild, some());
                say(me, orders::joinGuild.id, std::string("guild"), 0);
                break;
            case 14: say(me, orders::sendRedPacket.id, 1, some(), number(1, 3)); break;
            case 15: say(me, orders::openRedPacket.id, number(1, 20)); break;
            // A player reads his letters, and splits, moves, sorts and wears his own items.
            case 16: say(me, oneOf({claimAllMails.id, claimMail.id, deleteMail.id}), number(0, 3)); break;
            case 17: say(me, oneOf({splitItem.id, takeFromStore, putIntoStore}), slot(), some()); break;
            case 18: say(me, oneOf({swapItems.id, takeOffItem.id}), slot(), slot()); break;
            case 19: say(me, sortContainer.id, oneOf({20000, 30000, 10000, 90000})); break;
            case 20: say(me, wearItem.id, oneOf({101100031, 107000003}), slot(), 0); break;
            // The command names a slot twice, with more items than the slot has. The server must refuse all of it.
            case 21:
            case 22: {
                OwnSlot twice(slot());
                std::vector<SlotCount> slots{{twice, 1}, {twice, 999}};
                if (below(2)) say(me, smeltItems.id, 0, slots);
                else say(me, oneOf({recycleItems.id, decomposeItems.id}), slots);
                break;
            }
            // Players lose their connections, and some delete their roles.
            default:
                if (below(4)) say(me, Hostile::Lost);
                else if (players[me] != Hostile::Trader) {
                    say(me, Hostile::Deleted);
                    ids[me] = ++last;
                }
        }
    }
    return story.all;
}

// Players lead carts, which the others rob, and exchange trophies for chests. In the middle of that they lose their
// connections or delete their roles, while their carts and chests are still there.
std::vector<Hostile> robbery() {
    constexpr int32_t escort = 710000001;
    const Value& hunt = table("exchange_award")[1];
    Story story;
    auto say = [&](Hostile::Link who, int32_t command, const auto&... body) { story.say(who, command, body...); };
    while (story.all.size() < longest) {
        Hostile::Link me = oneOf(players);
        switch (below(12)) {
            case 0:
            case 1:
                for (const char* order : {"level 40", "item 210204113 60", "go 10200 10 22"})
                    say(me, testersOrder, std::string(order));
                say(me, beReady.id);
                say(me, orders::acceptTask.id, escort);
                break;
            case 2:
            case 3: say(me, Hostile::Fells); break;
            case 4:
                say(me, oneOf({protectCart, insureCart, refreshEscort.id, orders::claimEscortAgain.id}),
                    static_cast<int32_t>(below(3)));
                break;
            case 5: say(me, orders::giveUpTask.id, escort); break;
            case 6:
            case 7: say(me, handInForHunt.id, oneOf(hunt["item_id"].items()).i()); break;
            case 8: say(me, openHuntChest.id, oneOf(hunt["max_num"].items()).i()); break;
            case 9: say(me, Hostile::Waits); break;
            default: say(me, oneOf({Hostile::Lost, Hostile::Deleted, Hostile::Deleted}));
        }
    }
    return story.all;
}

// Hours and days pass, and items that last only for a while expire: in full bags, in letters, on sale and while they
// are worn. Meanwhile the players send all other commands.
std::vector<Hostile> days() {
    constexpr int32_t sword = 101000001;
    static const std::vector<int32_t> known = commands();
    std::vector<int32_t> fading;  // items that expire and can be sold
    for (const Value::Field& item : table("item").fields())
        if (item.value.i("last_time") && item.value["price"].size()) fading.push_back(item.key.i());
    auto number = [](size_t first, size_t count) { return static_cast<int32_t>(first + below(count)); };
    Story story;
    for (Hostile::Link who : players)
        for (int32_t thing : fading) story.order(who, "item " + std::to_string(thing) + " 4");
    while (story.all.size() < longest / 2) {
        Hostile::Link me = oneOf(players);
        int32_t thing = oneOf(fading), slot = number(20001, 12), seller = offerSlots + number(1, 4) * 10000;
        switch (below(16)) {
            case 0: story.order(me, "item " + std::to_string(sword) + " " + std::to_string(below(120))); break;
            case 1:
            case 2: story.order(me, "item " + std::to_string(thing) + " 2"); break;
            case 3:
            case 4:
            case 5: story.say(me, offerInAuction.id, thing, slot, number(1000, 1000), 1); break;
            case 6: story.say(me, buyFromAuction.id, number(0, 2), seller + number(1, 5), 1); break;
            case 7:
            case 8: story.say(me, oneOf({claimAllMails.id, claimMail.id, deleteMail.id}), number(0, 30)); break;
            case 9: story.say(me, wearItem.id, thing, slot, 0); break;
            case 10: story.say(me, oneOf({takeFromStore, putIntoStore}), oneOf({slot, slot + 10000}), 1); break;
            case 11:
                story.say(me, oneOf({listContainer.id, sortContainer.id}), oneOf({20000, 30000, 10000, 90000}));
                break;
            case 12: story.say(me, Hostile::Lost); break;
            case 13:
                story.all.push_back(Hostile::passing(number(1, oneOf({size_t{3}, size_t{24}, size_t{100}}))));
                break;
            default: story.say(me, oneOf(known), number(0, 5), number(0, 5), number(0, 2));
        }
    }
    return story.all;
}

// Repeats commands that may give something, and sends commands with unknown numbers.
std::vector<Hostile> greed() {
    std::vector<Hostile> all;
    const std::vector<int32_t> known = commands();
    while (all.size() < longest / 2) {
        Writer body;
        for (size_t numbers = below(4); numbers; --numbers)
            body.put(below(4) ? static_cast<int32_t>(below(4)) : oneOf(keys));
        auto link = oneOf({Hostile::Veteran, Hostile::Beginner});
        if (!below(8)) all.push_back(order());
        else if (below(4)) all.push_back(Hostile::asking(link, Hostile::Again, oneOf(known), body.bytes));
        else all.push_back(Hostile::asking(link, Hostile::Unknown, oneOf(known)));
    }
    return all;
}

constexpr const char* report = "/tmp/attack-report";  // the output of the last server

// Prints where the server has crashed: the first lines of its output that don't belong to the log.
void printReport() {
    std::string text = readFile(report).value_or("");
    int lines = 0;
    for (std::string_view line : split(text, '\n'))
        if (!line.empty() && !line.starts_with('[') && ++lines < 20)
            std::printf("    %.*s\n", static_cast<int>(line.size()), line.data());
}

// The commands as one text, which can be saved.
std::string listed(const std::vector<Hostile>& all) {
    std::string list;
    for (const Hostile& one : all) one.appendTo(list);
    return list;
}

// Runs the commands against a server in a new process, which may crash. Returns what was wrong, or an empty text.
std::string run(const std::vector<Hostile>& all) {
    constexpr unsigned patience = 120;  // seconds
    int ends[2];
    if (pipe(ends)) return "no pipe";
    std::fflush(nullptr);  // else the new process would print the buffered text again
    pid_t child = fork();
    if (!child) {
        alarm(patience);
        if (!std::freopen("/dev/null", "w", stdout) || !std::freopen(report, "w", stderr)) _exit(2);
        std::string wrong = attack(listed(all));
        if (write(ends[1], wrong.data(), wrong.size()) < 0) _exit(2);
        _exit(0);
    }
    close(ends[1]);
    std::string wrong(4096, '\0');
    ssize_t size = read(ends[0], wrong.data(), wrong.size());
    wrong.resize(static_cast<size_t>(std::max<ssize_t>(size, 0)));
    close(ends[0]);
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) && !WEXITSTATUS(status) ? wrong : "the server ended: " + std::to_string(status);
}

// Removes the commands that the fault doesn't need: first tries to leave out halves of the list, then smaller and
// smaller parts.
void shorten(std::vector<Hostile>& all) {
    for (size_t length = (all.size() + 1) / 2; length; length /= 2)
        for (size_t from = 0; from < all.size();) {
            std::vector<Hostile> fewer = all;
            auto first = fewer.begin() + static_cast<std::ptrdiff_t>(from);
            fewer.erase(first, first + static_cast<std::ptrdiff_t>(std::min(length, fewer.size() - from)));
            if (run(fewer).empty()) from += length;
            else all = fewer;
        }
}

}  // namespace

// Runs random lists of commands until the time is over. The exit code is 1 if a new fault was found.
int main(int count, char** arguments) {
    if (count < 4) {
        std::fprintf(stderr, "attack PACKAGE FOLDER SECONDS\n");
        return 2;
    }
    auto tables = readFile(std::string(arguments[1]) + "/assets/config/res.dat");
    if (!tables) {
        std::fprintf(stderr, "%s has no tables\n", arguments[1]);
        return 2;
    }
    Definitions::onResCompleteHandlerOBJ(*tables);
    for (const char* name :
         {"item", "robot", "scene", "skill", "task", "duplicate", "post", "kf_battle", "mall", "activity"})
        findKeys(table(name), 0);
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(std::atoi(arguments[3]));
    size_t sent = 0, found = 0;
    while (std::chrono::steady_clock::now() < end) {
        std::vector<Hostile> all = oneOf({anything, business, days, greed, robbery})();
        sent += all.size();
        if (std::string wrong = run(all); wrong.empty()) continue;
        shorten(all);
        std::string list = listed(all), wrong = run(all);
        std::string path = std::string(arguments[2]) + "/" + std::to_string(all.empty() ? 0 : all.back().command) +
                           "-" + std::to_string(std::hash<std::string>{}(wrong) % 100000);
        std::printf("%s: %s\n", path.c_str(), wrong.c_str());
        printReport();
        if (fileExists(path)) continue;
        writeFile(path, list);
        ++found;
    }
    std::printf("%zu commands, %zu new cases\n", sent, found);
    return found ? 1 : 0;
}

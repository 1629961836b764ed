#pragma once
#include "features/chat/messages.h"
#include "login/messages.h"

#include <cstdint>
#include <string>
#include <string_view>

// What somebody sends to the server who means it ill. A list of such commands is a case that can be kept.
struct Hostile {
    enum Link : uint8_t { Veteran, Beginner, Scene, Chat, Trader, Neighbour, links };
    // What happens between the commands: a player's line is lost, he deletes his character on another device, some
    // seconds pass. From `Counted` on nothing that the players have may double or vanish.
    // Two have a command in their body, see asking(): `Again` sends it as long as it brings something for nothing,
    // which must have an end, and `Unknown` many times with numbers that no table knows, of which nothing may be kept.
    // `Fells`: he strikes somebody down who is near him. `Passes`: so many hours go by, see passing().
    enum Event : int32_t { Lost = 1, Deleted, Waits, Counted, Again, Unknown, Fells, Passes };
    static Hostile asking(Link link, Event how, int32_t command, const std::string& body = {});
    static Hostile passing(int32_t hours);

    Link link;
    int32_t command;
    std::string body;

    void appendTo(std::string& list) const;
    static Hostile takeFrom(std::string_view& list);
};

// What his own client says of him when he enters the chat.
inline ChatEnterGame chatEntry(const PlayerRecord& r) {
    return {r.id, r.lvl, r.sceneId, r.px, r.py, r.gender, r.faction, r.nickname, "", ""};
}

// Sends them to a server that is new each time. What was wrong, or nothing: a fault in its log, a command that kept
// the others waiting, or things that are more or fewer than before. The tables must have been read.
std::string attack(std::string_view commands);

#pragma once
#include "features/chat/messages.h"
#include "login/messages.h"

#include <cstdint>
#include <string>
#include <string_view>

// A command of an attacker who wants to crash the server or to gain something. A list of such commands is a case that
// can be saved and repeated.
struct Hostile {
    // The players and connections from which commands come: `Scene` and `Chat` are further connections of the veteran.
    enum Link : uint8_t { Veteran, Beginner, Scene, Chat, Trader, Neighbour, links };
    // Events between the commands. They use the numbers below the first command.
    enum Event : int32_t {
        Lost = 1,  // the player's connection is lost
        Deleted,   // the player deletes his role on another device
        Waits,     // three seconds pass
        // Counts the items and the money of all players. At the end of the case the counts must be the same, because
        // the following commands only pass them from one player to another.
        Counted,
        // Repeats a command as long as the player gets something without paying. This must end after some repetitions.
        // asking() makes this event and the next one, because both contain a command.
        Again,
        Unknown,  // sends a command with numbers that no table has: the server must save nothing of it
        Fells,    // the player kills an enemy near him
        Passes    // some hours pass
    };
    // Makes the event `Again` or `Unknown` with this command.
    static Hostile asking(Link link, Event how, int32_t command, const std::string& body = {});
    static Hostile passing(int32_t hours);  // makes the event `Passes`

    Link link;
    int32_t command;
    std::string body;

    void appendTo(std::string& list) const;
    static Hostile takeFrom(std::string_view& list);
};

// The description of the player that his client sends to the chat server.
inline ChatEnterGame chatEntry(const PlayerRecord& r) {
    return {r.id, r.lvl, r.sceneId, r.px, r.py, r.gender, r.faction, r.nickname, "", ""};
}

// Sends the commands to a new server. Returns what was wrong, or an empty text: an error in the server's log, a command
// that kept the other players waiting, or items that have doubled or vanished. The game's tables must have been loaded.
std::string attack(std::string_view commands);

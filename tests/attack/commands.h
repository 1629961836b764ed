#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// What somebody sends to the server who means it ill. A list of such commands is a case that can be kept.
struct Hostile {
    enum Link : uint8_t { Veteran, Beginner, Scene, Chat };

    Link link;
    int32_t command;
    std::string body;

    void appendTo(std::string& list) const;
    static Hostile takeFrom(std::string_view& list);
};

// Sends them to a server that is new each time. What was wrong, or nothing: a fault in its log, or a command that kept
// the others waiting. The tables must have been read.
std::string attack(std::string_view commands);

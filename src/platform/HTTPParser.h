#pragma once
#include <map>
#include <optional>
#include <string>

class Socket;

struct HTTPRequest {
    std::string method;
    std::string path;   // decoded, without the leading "/"
    std::string query;  // as it came, with its "?"
    std::map<std::string, std::string> fields;
    std::string body;
};

struct HTTPParser {
    // The next request, once it has arrived whole. Whoever sends a head or a body without end is cut off.
    static std::optional<HTTPRequest> next(Socket& socket);
};

std::string urlDecode(std::string_view text);

#pragma once
#include <map>
#include <optional>
#include <string>

class Socket;

struct HTTPRequest {
    std::string method;
    std::string path;                           // decoded, without the leading "/"
    std::string query;                          // not decoded, with the leading "?"
    std::map<std::string, std::string> fields;  // the header fields
    std::string body;
};

struct HTTPParser {
    // Takes the next request from the socket. The result is empty as long as the request hasn't arrived completely. If
    // its header or its body is too long, the socket is closed.
    static std::optional<HTTPRequest> next(Socket& socket);
};

std::string urlDecode(std::string_view text);

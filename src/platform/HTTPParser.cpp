#include "platform/HTTPParser.h"

#include "base/number.h"
#include "base/text.h"
#include "platform/Socket.h"

#include <charconv>

namespace {

constexpr size_t longestHead = 64u << 10, longestBody = 16u << 20;

std::map<std::string, std::string> readFields(std::string_view head) {
    std::map<std::string, std::string> fields;
    for (std::string_view line : split(head, '\n')) {
        size_t colon = line.find(':');
        if (colon != line.npos) fields[std::string(line.substr(0, colon))] = trim(line.substr(colon + 1));
    }
    return fields;
}

size_t bodySize(const std::map<std::string, std::string>& fields) {
    for (const auto& [name, value] : fields)
        if (toLower(name) == "content-length") return static_cast<size_t>(std::max(0, toInt(toNumber(value))));
    return 0;
}

// The index behind the empty line that ends the header, or npos if the header isn't complete. Lines may end with "\n"
// or "\r\n".
size_t endOfHead(std::string_view text) {
    for (size_t line = text.find('\n'); line != text.npos; line = text.find('\n', line + 1)) {
        size_t next = text.find_first_not_of('\r', line + 1);
        if (next != text.npos && text[next] == '\n') return next + 1;
    }
    return text.npos;
}

// Reads the first line of a request, such as "GET /folder/file?query HTTP/1.1".
void readFirstLine(std::string_view line, HTTPRequest& request) {
    auto words = split(line, ' ');
    std::string_view target = words.size() > 1 ? words[1] : std::string_view();
    std::string_view path = target.substr(0, target.find('?'));
    request.method = words[0];
    request.query = target.substr(path.size());
    if (path.starts_with('/')) path.remove_prefix(1);
    request.path = urlDecode(path);
}

}  // namespace

std::string urlDecode(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char code = 0;
        const char* digits = text.data() + i + 1;
        bool mayBeCode = text[i] == '%' && i + 2 < text.size();
        bool isCode = mayBeCode && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2;
        decoded += isCode ? static_cast<char>(code) : text[i];
        if (isCode) i += 2;
    }
    return decoded;
}

std::optional<HTTPRequest> HTTPParser::next(Socket& socket) {
    std::string_view arrived = socket.received();
    size_t headSize = endOfHead(arrived);
    bool hasHead = headSize != arrived.npos;
    if (!hasHead) {
        if (arrived.size() > longestHead) socket.close();
        return {};
    }
    std::string_view head = arrived.substr(0, headSize);
    HTTPRequest request;
    request.fields = readFields(head);
    size_t size = bodySize(request.fields);
    if (size > longestBody) {
        socket.close();
        return {};
    }
    bool hasBody = arrived.size() >= headSize + size;
    if (!hasBody) return {};
    std::string_view firstLine = head.substr(0, head.find_first_of("\r\n"));
    readFirstLine(firstLine, request);
    request.body = arrived.substr(headSize, size);
    socket.take(headSize + size);
    return request;
}

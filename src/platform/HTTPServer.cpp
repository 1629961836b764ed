#include "platform/HTTPServer.h"

#include "base/calendar.h"
#include "base/files.h"
#include "base/maps.h"
#include "base/number.h"
#include "base/report.h"
#include "base/text.h"
#include "platform/Http.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

constexpr size_t partSize = 256u << 10;  // files are sent in parts of so many bytes
constexpr int mostParts = 16;            // how many parts are sent in a step, for all connections together
constexpr const char* missing =
    "<html><body><h1 style=\"text-align:center;font-size:200px;font-weight:100\">404</h1></body></html>";

const std::map<std::string, const char*> mimeTypes = {
    {".txt", "text/plain"},
    {".css", "text/css"},
    {".htm", "text/html"},
    {".html", "text/html"},
    {".ico", "image/x-icon"},
    {".jpg", "image/jpeg"},
    {".png", "image/png"},
    {".gif", "image/gif"},
    {".js", "application/x-javascript"},
    {".xml", "application/xml"},
    {".json", "application/json"},
    {".pdf", "application/pdf"},
    {".doc", "application/msword"},
    {".svg", "image/svg+xml"},
    {".rss", "application/rss+xml"},
    {".svgz", "image/svg+xml"},
    {".xls", "application/vnd.ms-excel"},
    {".docx", "application/vnd.openxmlformats-officedocument.wordprocessingml.document"},
    {".xlsx", "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet"},
};

std::string typeOf(const std::string& path) {
    return valueIn(mimeTypes, toLower(fs::path(path).extension().string()), "application/octet-stream");
}

// The time when a file was changed last, or "-" if that isn't known.
std::string changeTime(const std::string& path, const char* format) {
    std::error_code error;
    auto written = fs::last_write_time(path, error);
    if (error) return "-";
    return timeText(format, std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(written)));
}

// The header fields with the times when the file was changed and when it was created. The second one is left out if the
// file system doesn't know it.
std::string dateFields(const std::string& path) {
    constexpr const char* format = "%a %b %-d %H:%M:%S GMT%z %Y";
    std::string fields = "Last-Modified: " + changeTime(path, format) + "\r\n";
    struct statx file {};
    bool hasCreationTime =
        statx(AT_FDCWD, path.c_str(), 0, STATX_BTIME, &file) == 0 && (file.stx_mask & STATX_BTIME) != 0;
    if (hasCreationTime) fields += "Date: " + timeText(format, file.stx_btime.tv_sec) + "\r\n";
    return fields;
}

std::string sizeText(uintmax_t bytes) {
    constexpr std::string_view units = "bkmgt";
    size_t unit = 0;
    for (; bytes >= 1024 && unit + 1 < units.size(); ++unit) bytes /= 1024;
    return std::to_string(bytes) + units[unit];
}

// Replaces the characters that have a meaning in HTML.
std::string escaped(std::string text) {
    constexpr std::pair<const char*, const char*> marks[] = {
        {"&", "&amp;"}, {"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}};
    for (auto [mark, code] : marks) text = replaceAll(std::move(text), mark, code);
    return text;
}

std::string inAddress(std::string_view path) { return replaceAll(urlEncode(path), "%2F", "/"); }

std::string head(const std::string& status, const std::string& fields, size_t length) {
    return "HTTP/1.1 " + status + "\r\nServer: game\r\n" + fields +
           "Accept-Ranges: bytes\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n";
}

void sendText(Socket& socket, const std::string& status, const std::string& type, const std::string& text) {
    socket.send(head(status, "Content-Type: " + type + "\r\n", text.size()) + text);
}

struct Range {
    size_t first, last;
};

// The part of a file that the browser asks for with "Range: bytes=100-" or "Range: bytes=0-99". Without such a field,
// or with a form that isn't supported, the result is empty, and the whole file is sent.
std::optional<Range> readRange(const HTTPRequest& request, size_t size) {
    constexpr std::string_view unit = "bytes=";
    std::string_view text = valueIn(request.fields, "Range");
    if (!text.starts_with(unit) || size == 0) return {};
    text.remove_prefix(unit.size());
    size_t dash = text.find('-');
    bool hasFirst = dash != text.npos && dash > 0, hasSeveralParts = text.find(',') != text.npos;
    if (!hasFirst || hasSeveralParts) return {};
    bool hasLast = dash + 1 < text.size();
    auto first = static_cast<size_t>(toNumber(text));
    size_t last = hasLast ? static_cast<size_t>(toNumber(text.substr(dash + 1))) : size;
    last = std::min(last, size - 1);
    if (first > last) return {};
    return Range{first, last};
}

}  // namespace

void HTTPServer::step() {
    for (Socket socket = listener_.accept(); socket.state() != Socket::Closed; socket = listener_.accept())
        links_.push_back({.socket = std::move(socket), .file = {}});
    partsLeft_ = mostParts;
    // The first connection becomes the last one, so that in each step another connection may send first.
    if (!links_.empty()) links_.splice(links_.end(), links_, links_.begin());
    for (Link& link : links_) serve(link);
    links_.remove_if([](const Link& link) { return link.socket.state() == Socket::Closed; });
}

// Sends more of the file that is under way. When it is sent, answers the next requests. Closes the connection if the
// browser has neither asked nor received anything for a while.
void HTTPServer::serve(Link& link) {
    auto now = std::chrono::steady_clock::now();
    link.socket.poll();
    sendMore(link);
    while (link.unreadBytes == 0) {
        auto request = HTTPParser::next(link.socket);
        if (!request) break;
        link.lastActive = now;
        bool isAnswered = guarded("web request", [&] { answer(link, *request); });
        if (!isAnswered) link.socket.close();
    }
    size_t unsentBytes = link.unreadBytes + link.socket.waiting();
    bool isReceiving = unsentBytes != link.unsentBytes;
    if (isReceiving) link.lastActive = now;
    link.unsentBytes = unsentBytes;
    if (now - link.lastActive > patience) link.socket.close();
}

void HTTPServer::add(SocketWait& sockets) const {
    sockets.add(listener_);
    for (const Link& link : links_) sockets.add(link.socket);
}

// The file or folder for the path of a request, or "" if there is none. It is looked for in `webroot` first. After that
// the first part of the path can be the name of a folder that was added with addFile().
std::string HTTPServer::find(const std::string& path) const {
    std::string withoutSlash = path.substr(0, path.find_last_not_of('/') + 1);
    if (withoutSlash.empty()) return webroot;
    auto fileIn = [](const std::string& folder, const std::string& rest) {
        auto found = folder.empty() ? std::nullopt : safeJoin(folder, rest);
        std::error_code error;
        return found && fs::exists(*found, error) ? *found : "";
    };
    std::string inWebroot = fileIn(webroot, withoutSlash);
    if (!inWebroot.empty()) return inWebroot;
    size_t nameLength = std::min(withoutSlash.find('/'), withoutSlash.size());
    auto added = files_.find(withoutSlash.substr(0, nameLength));
    if (added == files_.end()) return "";
    const std::string& folder = added->second;
    bool isFolderItself = nameLength == withoutSlash.size();
    return isFolderItself ? folder : fileIn(folder, withoutSlash.substr(nameLength + 1));
}

void HTTPServer::answer(Link& link, const HTTPRequest& request) {
    if (auto text = page(request)) return sendText(link.socket, "200", "application/json", *text);
    bool isGet = request.method == "GET";
    std::string found = isGet ? find(request.path) : "";
    std::error_code error;
    bool isListOfFolders = isGet && request.path.empty() && !files_.empty();
    bool isFolder = fs::is_directory(found, error) || isListOfFolders;
    // The address of a folder has to end with "/", otherwise relative links on its page would lead to wrong places.
    bool lacksSlash = !request.path.empty() && !request.path.ends_with('/');
    if (isFolder && lacksSlash) {
        link.socket.send(head("302", "Location: /" + inAddress(request.path) + "/" + request.query + "\r\n", 0));
        return link.socket.finish();
    }
    if (isFolder && fileExists(found + "/index.html")) {
        found += "/index.html";
        isFolder = false;
    }
    if (fileExists(found)) return sendFile(link, request, found);
    if (isFolder) sendText(link.socket, "200", "text/html;", listing(request.path, found));
    else sendText(link.socket, "404", "text/html;", missing);
    link.socket.finish();
}

void HTTPServer::sendFile(Link& link, const HTTPRequest& request, const std::string& path) {
    std::error_code error;
    size_t size = fs::file_size(path, error);
    link.file = std::ifstream(path, std::ios::binary);
    bool canBeRead = !error && link.file;
    if (!canBeRead) return sendText(link.socket, "404", "text/html;", missing);
    std::string fields = dateFields(path);
    auto range = readRange(request, size);
    if (range) {
        fields += "Content-Range: bytes " + std::to_string(range->first) + "-" + std::to_string(range->last) + "/" +
                  std::to_string(size) + "\r\n";
        link.file.seekg(static_cast<std::streamoff>(range->first));
    }
    link.unreadBytes = range ? range->last - range->first + 1 : size;
    fields += "Content-Type: " + typeOf(path) + "\r\n";
    link.socket.send(head(range ? "206 Partial Content" : "200", fields, link.unreadBytes));
    sendMore(link);
}

// Sends parts of the file as long as the browser receives them. The number of parts in a step is limited, so that other
// connections don't have to wait long.
void HTTPServer::sendMore(Link& link) {
    auto canSend = [&] { return link.socket.state() == Socket::Connected && link.socket.waiting() < partSize; };
    while (partsLeft_ > 0 && link.unreadBytes > 0 && canSend()) {
        std::string part(std::min(link.unreadBytes, partSize), '\0');
        link.file.read(part.data(), static_cast<std::streamsize>(part.size()));
        bool hasBecomeShorter = static_cast<size_t>(link.file.gcount()) < part.size();
        if (hasBecomeShorter) return link.socket.close();  // the promised number of bytes can't be sent any more
        link.unreadBytes -= part.size();
        link.socket.send(part);
        link.socket.poll();
        --partsLeft_;
    }
    if (link.unreadBytes == 0) link.file.close();
}

// The web page for a folder. The page for "/" also lists the folders that were added with addFile(). Then `folder` may
// be empty.
std::string HTTPServer::listing(const std::string& path, const std::string& folder) const {
    std::string page =
        "<!DOCTYPE html><html lang=\"en\"><head><meta charset=\"utf-8\"><meta name=\"viewport\" "
        "content=\"width=device-width,initial-scale=1,user-scalable=no\"><style>table{width:100%}"
        "tr:nth-child(even){background:#eee}th{background:#369;color:#fff;text-align:left}</style></head><body>"
        "<h2>Files of the game</h2><table><tr><th>name</th><th>size</th><th>modificationDate</th></tr>";
    auto row = [&](const std::string& link, const std::string& name, const std::string& size,
                   const std::string& place) {
        page += "<tr><td><a href=\"/" + inAddress(link) + "\">" + escaped(name) + "</a></td><td>" + size + "</td><td>" +
                changeTime(place, "%Y-%-m-%-d %H:%M:%S") + "</td></tr>";
    };
    if (path.empty())
        for (const auto& [name, place] : files_) row(name, "[" + name + "]", "-", place);
    for (const std::string& name : listFolder(folder)) {
        std::string place = folder + "/" + name;
        std::error_code error;
        if (fs::is_directory(place, error)) row(path + name + "/", name, "/", place);
        else row(path + name, name, sizeText(fs::file_size(place, error)), place);
    }
    return page + "</table></body></html>";
}

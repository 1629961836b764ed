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

constexpr size_t chunk = 256u << 10;
constexpr int mostParts = 16;  // in a step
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

std::string changed(const std::string& path, const char* format) {
    std::error_code error;
    auto written = fs::last_write_time(path, error);
    if (error) return "-";
    return timeText(format, std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(written)));
}

// Not every file system knows when a file was made.
std::string dateFields(const std::string& path) {
    constexpr const char* format = "%a %b %-d %H:%M:%S GMT%z %Y";
    std::string fields = "Last-Modified: " + changed(path, format) + "\r\n";
    struct statx file {};
    if (!statx(AT_FDCWD, path.c_str(), 0, STATX_BTIME, &file) && file.stx_mask & STATX_BTIME)
        fields += "Date: " + timeText(format, file.stx_btime.tv_sec) + "\r\n";
    return fields;
}

std::string sizeText(uintmax_t bytes) {
    constexpr std::string_view units = "bkmgt";
    size_t unit = 0;
    for (; bytes >= 1024 && unit + 1 < units.size(); ++unit) bytes /= 1024;
    return std::to_string(bytes) + units[unit];
}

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

// "bytes=100-" and "bytes=0-99"; anything else means the whole file.
std::optional<Range> readRange(const HTTPRequest& request, size_t size) {
    auto field = request.fields.find("Range");
    if (field == request.fields.end()) return {};
    std::string_view text = field->second;
    size_t dash = text.find('-');
    if (!text.starts_with("bytes=") || dash == text.npos || dash == 6 || text.find(',') != text.npos) return {};
    auto first = static_cast<size_t>(toNumber(text.substr(6)));
    size_t last = dash + 1 < text.size() ? static_cast<size_t>(toNumber(text.substr(dash + 1))) : size;
    last = std::min(last, size - 1);
    return first <= last && size ? std::optional(Range{first, last}) : std::nullopt;
}

}  // namespace

void HTTPServer::step() {
    for (Socket came = listener_.accept(); came.state() != Socket::Closed; came = listener_.accept())
        links_.push_back({std::move(came), {}, 0});
    auto now = std::chrono::steady_clock::now();
    parts_ = mostParts;
    if (!links_.empty()) links_.splice(links_.end(), links_, links_.begin());  // nobody is always the first
    for (Link& link : links_) {
        link.socket.poll();
        sendMore(link);
        while (!link.left) {
            auto request = HTTPParser::next(link.socket);
            if (!request) break;
            link.heard = now;
            if (!guarded("web request", [&] { answer(link, *request); })) link.socket.close();
        }
        size_t owed = link.left + link.socket.waiting();
        if (link.owed != owed) {
            link.owed = owed;
            link.heard = now;  // the client still takes what it asked for
        }
        if (now - link.heard > patience) link.socket.close();
    }
    links_.remove_if([](const Link& link) { return link.socket.state() == Socket::Closed; });
}

void HTTPServer::add(SocketWait& sockets) const {
    sockets.add(listener_);
    for (const Link& link : links_) sockets.add(link.socket);
}

// Below the root, or else below the folder that its first part names; "" when there is nothing.
std::string HTTPServer::find(const std::string& path) const {
    std::string plain = path.substr(0, path.find_last_not_of('/') + 1);
    if (plain.empty()) return webroot;
    auto below = [](const std::string& folder, const std::string& rest) {
        auto found = folder.empty() ? std::nullopt : safeJoin(folder, rest);
        std::error_code error;
        return found && fs::exists(*found, error) ? *found : "";
    };
    if (std::string found = below(webroot, plain); !found.empty()) return found;
    size_t slash = std::min(plain.find('/'), plain.size());
    auto mounted = files_.find(plain.substr(0, slash));
    if (mounted == files_.end()) return "";
    return slash == plain.size() ? mounted->second : below(mounted->second, plain.substr(slash + 1));
}

void HTTPServer::answer(Link& link, const HTTPRequest& request) {
    if (auto text = page(request)) return sendText(link.socket, "200", "application/json", *text);
    std::string found = request.method == "GET" ? find(request.path) : "";
    std::error_code error;
    bool isFolder =
        fs::is_directory(found, error) || (request.method == "GET" && request.path.empty() && !files_.empty());
    if (isFolder && !request.path.empty() && !request.path.ends_with('/')) {
        link.socket.send(head("302", "Location: /" + inAddress(request.path) + "/" + request.query + "\r\n", 0));
        return link.socket.finish();
    }
    if (isFolder && fileExists(found + "/index.html")) {
        found += "/index.html";
        isFolder = false;
    }
    if (fileExists(found)) return sendFile(link, request, found);
    sendText(link.socket, isFolder ? "200" : "404", "text/html;", isFolder ? listing(request.path, found) : missing);
    link.socket.finish();
}

void HTTPServer::sendFile(Link& link, const HTTPRequest& request, const std::string& path) {
    std::error_code error;
    size_t size = fs::file_size(path, error);
    link.file = std::ifstream(path, std::ios::binary);
    if (error || !link.file) return sendText(link.socket, "404", "text/html;", missing);
    std::string fields = dateFields(path);
    auto range = readRange(request, size);
    if (range) {
        fields += "Content-Range: bytes " + std::to_string(range->first) + "-" + std::to_string(range->last) + "/" +
                  std::to_string(size) + "\r\n";
        link.file.seekg(static_cast<std::streamoff>(range->first));
    }
    link.left = range ? range->last - range->first + 1 : size;
    fields += "Content-Type: " + typeOf(path) + "\r\n";
    link.socket.send(head(range ? "206 Partial Content" : "200", fields, link.left));
    sendMore(link);
}

// Files go out as fast as the other side takes them, but only so much at once: others wait as well.
void HTTPServer::sendMore(Link& link) {
    for (; parts_ && link.left && link.socket.waiting() < chunk && link.socket.state() == Socket::Connected; --parts_) {
        std::string part(std::min(link.left, chunk), '\0');
        link.file.read(part.data(), static_cast<std::streamsize>(part.size()));
        if (static_cast<size_t>(link.file.gcount()) < part.size()) return link.socket.close();
        link.left -= part.size();
        link.socket.send(part);
        link.socket.poll();
    }
    if (!link.left) link.file.close();
}

std::string HTTPServer::listing(const std::string& path, const std::string& folder) const {
    std::string page =
        "<!DOCTYPE html><html lang=\"en\"><head><meta charset=\"utf-8\"><meta name=\"viewport\" "
        "content=\"width=device-width,initial-scale=1,user-scalable=no\"><style>table{width:100%}"
        "tr:nth-child(even){background:#eee}th{background:#369;color:#fff;text-align:left}</style></head><body>"
        "<h2>Files of the game</h2><table><tr><th>name</th><th>size</th><th>modificationDate</th></tr>";
    auto row = [&](const std::string& link, const std::string& name, const std::string& size,
                   const std::string& place) {
        page += "<tr><td><a href=\"/" + inAddress(link) + "\">" + escaped(name) + "</a></td><td>" + size + "</td><td>" +
                changed(place, "%Y-%-m-%-d %H:%M:%S") + "</td></tr>";
    };
    if (path.empty())
        for (const auto& [name, place] : files_) row(name, "[" + name + "]", "-", place);
    for (const std::string& name : listFolder(folder)) {
        std::string place = folder + "/" + name;
        std::error_code error;
        bool isFolder = fs::is_directory(place, error);
        row(path + name + (isFolder ? "/" : ""), name, isFolder ? "/" : sizeText(fs::file_size(place, error)), place);
    }
    return page + "</table></body></html>";
}

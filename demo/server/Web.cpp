#include "Web.h"

#include "base/text.h"
#include "platform/HTTPParser.h"
#include "Server.h"

namespace demo {

namespace web {

constexpr size_t mostVoices = 200, longestVoice = 1u << 20;  // the length in bytes

// The recorded sound from a form that a client has sent. Empty if there is none.
std::string fileIn(const std::string& form) {
    constexpr std::string_view emptyLine = "\r\n\r\n";  // between the head of a field and its value
    size_t field = form.find("name=\"fileContent\"");
    size_t headEnd = form.find(emptyLine, field), end = form.rfind("\r\n--");
    if (field == form.npos || headEnd == form.npos || end <= headEnd) return "";
    size_t start = headEnd + emptyLine.size();
    return form.substr(start, end - start);
}

// The fields of a query such as "?name=value&name=value".
Value fieldsOf(std::string_view query) {
    Value fields = Value::object();
    if (query.starts_with('?')) query.remove_prefix(1);
    for (std::string_view field : split(query, '&')) {
        size_t equals = field.find('=');
        if (equals == field.npos) continue;
        fields.set(urlDecode(field.substr(0, equals)), urlDecode(field.substr(equals + 1)));
    }
    return fields;
}

}  // namespace web

// Sends a spoken message, or stores a new one and answers with its address.
std::optional<std::string> Web::voice(const HTTPRequest& request) {
    if (request.method == "GET") {
        auto found = std::ranges::find(voices_, request.path, &Voice::path);
        if (found == voices_.end()) return {};
        return found->sound;
    }
    std::string sound = web::fileIn(request.body);
    if (sound.size() > web::longestVoice) return {};
    voices_.push_front({request.path, sound});
    if (voices_.size() > web::mostVoices) voices_.pop_back();
    std::string url = "http://127.0.0.1:" + std::to_string(port()) + "/" + request.path;
    return toJson(Value::object({{"message", "SUCCESS"}, {"data", Value::object({{"source_url", url}})}}));
}

std::optional<std::string> Web::page(const HTTPRequest& request) {
    if (request.path.starts_with("files/v1/")) return voice(request);
    auto replaced = server_.pages.find(request.path);  // tests replace some pages
    if (replaced != server_.pages.end()) {
        if (replaced->second.isNull()) return {};
        return toJson(replaced->second);
    }
    auto answer = OnPage::find(request.path);
    if (!answer) return {};
    return toJson((*answer)(server_, web::fieldsOf(request.query)));
}

}  // namespace demo

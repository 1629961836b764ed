#include "Web.h"

#include "base/text.h"
#include "platform/HTTPParser.h"
#include "Server.h"

namespace demo {

namespace web {

constexpr size_t mostVoices = 200, longestVoice = 1u << 20;

// What players said, from the form that brings it.
std::string fileIn(const std::string& form) {
    size_t file = form.find("name=\"fileContent\""), start = form.find("\r\n\r\n", file), end = form.rfind("\r\n--");
    return file == form.npos || start == form.npos || end <= start ? "" : form.substr(start + 4, end - start - 4);
}

// Of "?name=value&name=value".
Value fieldsOf(std::string_view query) {
    Value fields = Value::object();
    if (query.starts_with('?')) query.remove_prefix(1);
    for (std::string_view field : split(query, '&'))
        if (size_t between = field.find('='); between != field.npos)
            fields.set(urlDecode(field.substr(0, between)), urlDecode(field.substr(between + 1)));
    return fields;
}

}  // namespace web

std::optional<std::string> Web::page(const HTTPRequest& request) {
    if (request.path.starts_with("files/v1/")) {
        if (request.method == "GET") {
            auto voice = std::ranges::find(voices_, request.path, &Voice::path);
            return voice == voices_.end() ? std::nullopt : std::optional(voice->sound);
        }
        std::string sound = web::fileIn(request.body);
        if (sound.size() > web::longestVoice) return {};
        voices_.push_front({request.path, sound});
        if (voices_.size() > web::mostVoices) voices_.pop_back();
        std::string url = "http://127.0.0.1:" + std::to_string(port()) + "/" + request.path;
        return toJson(Value::object({{"message", "SUCCESS"}, {"data", Value::object({{"source_url", url}})}}));
    }
    if (auto other = server_.pages.find(request.path); other != server_.pages.end())
        return other->second.isNull() ? std::nullopt : std::optional(toJson(other->second));
    auto answer = OnPage::find(request.path);
    return answer ? std::optional(toJson((*answer)(server_, web::fieldsOf(request.query)))) : std::nullopt;
}

}  // namespace demo

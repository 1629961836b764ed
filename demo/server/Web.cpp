#include "Web.h"

#include "Server.h"

namespace demo {

namespace {

std::map<std::string_view, OnPage::Answer>& pages() {
    static std::map<std::string_view, OnPage::Answer> all;
    return all;
}

}  // namespace

OnPage::OnPage(std::string_view path, Answer answer) { pages()[path] = answer; }

std::optional<std::string> Web::page(const HTTPRequest& request) {
    if (auto other = server_.pages.find(request.path); other != server_.pages.end())
        return other->second.isNull() ? std::nullopt : std::optional(toJson(other->second));
    auto known = pages().find(request.path);
    return known == pages().end() ? std::nullopt : std::optional(toJson(known->second(server_)));
}

}  // namespace demo

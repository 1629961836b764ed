#include "platform/GetOS.h"

#include "base/Log.h"
#include "base/maps.h"
#include "base/number.h"
#include "base/text.h"

namespace {

constexpr int mostAttempts = 10;
constexpr int attemptDelay = 1000;  // milliseconds between two attempts
constexpr const char* page = R"(<script>
var query = "";
try {
  var gl = document.createElement("canvas").getContext("webgl"), info = gl.getExtension("WEBGL_debug_renderer_info");
  query = "?r=" + encodeURIComponent(gl.getParameter(info.UNMASKED_RENDERER_WEBGL)) +
          "&v=" + encodeURIComponent(gl.getParameter(info.UNMASKED_VENDOR_WEBGL));
} catch (e) {}
location.href = "http://127.0.0.1:13249/" + query;
</script>)";

}  // namespace

void GetOS::start(Load load) {
    load_ = std::move(load);
    try {
        listener_.emplace(port);
    } catch (const std::exception& error) { return Log::log("GetOS", error.what()); }
    doFrameLoop(1, &GetOS::poll);
    attempt();
}

void GetOS::failed() { doOnce(attemptDelay, &GetOS::attempt); }

void GetOS::attempt() {
    if (!listener_) return;
    ++attempts_;
    if (attempts_ <= mostAttempts) return load_(page);
    stop();
    close();
}

void GetOS::poll() {
    for (Socket link = listener_->accept(); link.state() == Socket::Connected; link = listener_->accept())
        links_.push_back(std::move(link));
    for (Socket& link : links_) {
        link.poll();
        if (auto request = HTTPParser::next(link)) return read(*request);
    }
}

void GetOS::read(const HTTPRequest& request) {
    stop();
    std::string agent = valueIn(request.fields, "User-Agent");
    readSystem(agent);
    readGpu(request.query);
    Log::log(agent, gpuinfo["r"], gpuinfo["v"]);
    complete();
}

// The browser describes the system in its header "User-Agent", between parentheses: "(Linux; Android 9; SM-G960F)".
void GetOS::readSystem(std::string_view agent) {
    size_t open = agent.find('('), end = agent.find(')', open);
    systemArr.clear();
    if (end != agent.npos)
        for (std::string_view part : split(agent.substr(open + 1, end - open - 1), ';')) systemArr.emplace_back(part);
    systemName = systemArr.size() > 2 ? systemArr[2] : "";
}

// The page sends the names of the GPU as "?r=...&v=...".
void GetOS::readGpu(std::string_view query) {
    gpuinfo.clear();
    if (query.size() <= 1) return;
    for (std::string_view part : split(query.substr(1), '&')) {
        size_t equals = part.find('=');
        if (equals == part.npos) continue;
        gpuinfo[std::string(part.substr(0, equals))] = urlDecode(part.substr(equals + 1));
    }
}

void GetOS::stop() {
    clearTimer(&GetOS::poll);
    clearTimer(&GetOS::attempt);
    links_.clear();
    listener_.reset();
}

double GetOS::androidVersion() {
    constexpr std::string_view name = "Android ";
    for (std::string_view part : systemArr)
        if (size_t at = part.find(name); at != part.npos) {
            std::string_view version = part.substr(at + name.size());
            return toNumber(version.substr(0, version.find('.')));
        }
    return 0;
}

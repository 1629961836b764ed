#pragma once
#include "base/owner.h"
#include "platform/HTTPParser.h"
#include "platform/Socket.h"

#include <functional>
#include <vector>

// Asks the system's browser what it runs on: a small page in it comes back with the names of the GPU. Nothing of ours
// has a view for it that nobody sees; whoever brings one says how it loads a page.
class GetOS : public Owner {
public:
    using Load = std::function<void(const std::string& page)>;
    void start(Load load);
    void failed();  // the view couldn't: it tries again, ten times in all

    Callback complete, close;  // the answers are there, or none will come

    static inline std::vector<std::string> systemArr;          // what the browser says of the system
    static inline std::string systemName;                      // its third part
    static inline std::map<std::string, std::string> gpuinfo;  // "r" renderer, "v" vendor
    static double androidVersion();                            // 0 on other systems

    static constexpr int port = 13249;

private:
    void attempt();
    void poll();
    void read(const HTTPRequest& request);
    void stop();

    Load load_;
    std::optional<ServerSocket> listener_;
    std::vector<Socket> links_;
    int attempts_ = 0;
};

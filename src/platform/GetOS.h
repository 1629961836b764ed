#pragma once
#include "base/owner.h"
#include "platform/HTTPParser.h"
#include "platform/Socket.h"

#include <functional>
#include <vector>

// Finds out the phone's system and its GPU with a hidden browser view. The view loads a small page, which sends the
// names of the GPU to a web server in this class. The game itself has no such view, so nothing calls this class yet.
class GetOS : public Owner {
public:
    using Load = std::function<void(const std::string& page)>;
    // `load` has to show this HTML page in the browser view.
    void start(Load load);
    // Has to be called if the view couldn't load the page. The page is then loaded again, ten times at most.
    void failed();

    // `complete` is called when the values below are set, `close` if all attempts have failed.
    Callback complete, close;

    static inline std::vector<std::string> systemArr;          // the browser's description of the system, in its parts
    static inline std::string systemName;                      // the third of these parts
    static inline std::map<std::string, std::string> gpuinfo;  // "r": the name of the renderer, "v": its vendor
    static double androidVersion();                            // 0 on other systems

    static constexpr int port = 13249;

private:
    void attempt();
    void poll();
    void read(const HTTPRequest& request);
    void readSystem(std::string_view agent);
    void readGpu(std::string_view query);
    void stop();

    Load load_;
    std::optional<ServerSocket> listener_;
    std::vector<Socket> links_;
    int attempts_ = 0;
};

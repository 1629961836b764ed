#include "velm/RenderManager.h"

#include "base/Log.h"
#include "base/owner.h"
#include "base/report.h"
#include "velm/events.h"

#include <algorithm>
#include <vector>

namespace {

std::vector<Callback> waiting;

}  // namespace

void RenderManager::callLater(Callback callback) {
    if (std::ranges::find(waiting, callback) == waiting.end()) waiting.push_back(std::move(callback));
}

void RenderManager::exeCallLater(const Callback& callback) {
    auto at = std::ranges::find(waiting, callback);
    if (at == waiting.end()) return;
    Callback now = std::move(*at);
    waiting.erase(at);
    now();
}

// What these ask for is done as well. Two that ask for each other for ever wait for the next frame.
void RenderManager::renderAll() {
    if (waiting.empty()) return;
    for (int round = 0; round < 100 && !waiting.empty(); ++round) {
        std::vector<Callback> now = waiting;
        for (const Callback& callback : now) guarded("callLater", [&] { exeCallLater(callback); });
    }
    if (!waiting.empty()) Log::warn("a call for the next picture asks for itself again and again");
    SendEvent(Events::renderCompleted);
}

void RenderManager::dispose() { waiting.clear(); }

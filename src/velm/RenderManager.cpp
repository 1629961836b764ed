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
    auto found = std::ranges::find(waiting, callback);
    if (found == waiting.end()) return;
    Callback removed = std::move(*found);
    waiting.erase(found);  // before the call, which may add the same callback again
    removed();
}

// Callbacks may add others, which are run as well. If that doesn't end after many rounds, because two callbacks add
// each other, the rest waits for the next frame.
void RenderManager::renderAll() {
    constexpr int mostRounds = 100;
    if (waiting.empty()) return;
    for (int round = 0; round < mostRounds && !waiting.empty(); ++round) {
        std::vector<Callback> current = waiting;
        for (const Callback& callback : current) guarded("callLater", [&] { exeCallLater(callback); });
    }
    if (!waiting.empty()) Log::warn("a call for the next picture asks for itself again and again");
    SendEvent(Events::renderCompleted);
}

void RenderManager::dispose() { waiting.clear(); }

#include "base/Hook.h"

#include "base/Log.h"
#include "base/Rows.h"

std::vector<const AnyHook*>& AnyHook::all() {
    static std::vector<const AnyHook*> hooks;
    return hooks;
}

void AnyHook::missAnswer() const { Log::warn("nobody answers", name); }

void AnyHook::enter(const std::source_location& at) {
    std::string place = placeOf(at);
    if (!answeredAt_.empty()) failAsSecond("answer to " + name, answeredAt_, place);  // doesn't return
    answeredAt_ = place;
}

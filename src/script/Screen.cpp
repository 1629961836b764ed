/*
 * Registers each pair of screen name and base class once.
 */
#include "script/Screen.h"

#include "base/lists.h"

#include <vector>

namespace {

std::vector<ScreenName>& allScreens() {
    // A local static is ready even when a Screen constant of another file is initialized first.
    static std::vector<ScreenName> all;
    return all;
}

}  // namespace

std::span<const ScreenName> screens() { return allScreens(); }

void enterScreen(const ScreenName& entered) {
    auto isSame = [&](const ScreenName& known) { return known.name == entered.name && known.fits == entered.fits; };
    if (!any(allScreens(), isSame)) allScreens().push_back(entered);
}

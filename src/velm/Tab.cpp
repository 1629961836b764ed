/*
 * Makes the four label styles settable by name, and lets them together choose how buttons are
 * arranged.
 */
#include "velm/Tab.h"

#include "velm/Properties.h"

static const Properties<Tab> tabProperties{{"labelStroke", &Tab::labelStroke},
                                           {"labelSize", &Tab::labelSize},
                                           {"labelBold", &Tab::labelBold},
                                           {"labelMargin", &Tab::labelMargin}};

// Empty, "false" and "0" count as unset, so a single labelBold of "false" already leads to Group's
// version.
void Tab::changeLabels() {
    auto isSet = [](const std::string& style) { return !style.empty() && style != "false" && style != "0"; };
    if (std::ranges::all_of(styles_, isSet)) arrange();
    else Group::changeLabels();
}

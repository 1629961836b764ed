// Tests for Hook (base/Hook.h) and Rows (base/Rows.h). A hook is a function that one folder calls and another folder
// implements. Rows is a table to which many files add rows. Both are filled by global constants, before main() begins.
#include "base/Hook.h"
#include "base/Rows.h"

#include <gtest/gtest.h>

namespace {

// A table for these tests. It has one row, with the key 1 and the value "gate".
struct Guard : Rows<Guard, int, const char*> {
    using Rows::Rows;
};
const Guard gate(1, "gate");

// The text of the logic_error that `function` throws, or an empty one if it throws none.
template <class F> std::string errorOf(F function) {
    try {
        function();
    } catch (const std::logic_error& error) { return error.what(); }
    return "";
}

// This program contains all folders of the game, so every hook must have its implementation.
TEST(Entered, EveryHookHasItsAnswer) {
    EXPECT_GT(AnyHook::all().size(), 20u);
    for (const AnyHook* hook : AnyHook::all()) EXPECT_TRUE(hook->isAnswered()) << hook->name;
}

// The error for a second row with the same key names the places of both rows.
TEST(Entered, ASecondOneIsRefusedAndBothAreNamed) {
    std::string error = errorOf([] { const Guard secondRow(1, "door"); });
    EXPECT_EQ(error.find("two are entered as the same Guard: entered.cpp:"), 0u) << error;
    bool namesTwoPlaces = error.rfind("entered.cpp:") != error.find("entered.cpp:");
    EXPECT_TRUE(namesTwoPlaces) << error;
    EXPECT_STREQ(*Guard::find(1), "gate");
    EXPECT_EQ(Guard::find(2), nullptr);
}

}  // namespace

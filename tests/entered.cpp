// What files enter by themselves before the game starts.
#include "base/Hook.h"
#include "base/Rows.h"

#include <gtest/gtest.h>

namespace {

struct Guard : Rows<Guard, int, const char*> {
    using Rows::Rows;
};
const Guard gate(1, "gate");

template <class F> std::string errorOf(F f) {
    try {
        f();
    } catch (const std::logic_error& error) { return error.what(); }
    return "";
}

TEST(Entered, EveryHookHasItsAnswer) {
    EXPECT_GT(AnyHook::all().size(), 20u);
    for (const AnyHook* hook : AnyHook::all()) EXPECT_TRUE(hook->isAnswered()) << hook->name;
}

TEST(Entered, ASecondOneIsRefusedAndBothAreNamed) {
    std::string error = errorOf([] { const Guard again(1, "door"); });
    EXPECT_EQ(error.find("two are entered as the same Guard: entered.cpp:"), 0u) << error;
    EXPECT_NE(error.rfind("entered.cpp:"), error.find("entered.cpp:")) << error;
    EXPECT_STREQ(*Guard::find(1), "gate");
    EXPECT_EQ(Guard::find(2), nullptr);
}

}  // namespace

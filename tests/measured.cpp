#include "clone.h"
#include "folders.h"
#include "started.h"

namespace {

// The benchmark client must log in and enter the scene by itself: else ./bench would measure a login screen.
TEST(PackageMeasured, TheClientFindsItsWayIntoTheScene) {
    constexpr int32_t startTime = 1800000000;
    Started programs{newFolder("measured")};
    demo::Server server(Value::object(
        {{"files", inBuild("package")}, {"accounts", programs.folder + "/accounts"}, {"time", startTime}}));
    auto client = programs.client(inBuild("benchmarks/bench-client"), inBuild("package"), server);
    client.push_back("account=bench");
    EXPECT_TRUE(programs.run(client, &server)) << programs.output();
    removeTree(programs.folder);
}

}  // namespace

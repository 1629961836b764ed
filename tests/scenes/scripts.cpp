#include "base/files.h"
#include "Play.h"
#include "script/Script.h"

#include <filesystem>

namespace {

namespace fs = std::filesystem;

// The demo world with something more in it.
struct Scripted : Play {
    std::string package = folder + "/package";

    Scripted() {
        fs::create_directories(package + "/assets/script/xml");
        for (const char* part : {"", "assets/"})
            for (const auto& entry : fs::directory_iterator(fs::path(PACKAGE) / part))
                if (entry.path().filename() != "assets")
                    fs::create_symlink(entry.path(), package + "/" + part + entry.path().filename().string());
    }
    ~Scripted() override {
        stop();
        Script::scripts.clear(), Script::dispose();
    }
};

TEST_F(Scripted, APackageBringsAWindowOfItsOwn) {
    writeFile(package + "/assets/script/ScriptMain.as",
              "class ScriptMain { function ScriptMain() { "
              "var window = new Greeting(); window.show(); } }");
    writeFile(package + "/assets/script/Greeting.as", R"(class Greeting extends Dialog {
        var taps:int = 0;
        function Greeting() { super("greeting"); btn_ok.click = tapped; lab_text.text = "你好"; }
        function tapped() { taps++; lab_text.text = "点了" + taps + "次"; if (taps == 2) close(); }
    })");
    writeFile(package + "/assets/script/xml/greeting.xml", R"(<Dialog width="400" height="200">
        <Image skin="png.comp.chuangkou" sizeGrid="16,16,16,16" width="400" height="200"/>
        <Label var="lab_text" size="24" x="20" y="40" width="360" height="30" align="center"/>
        <Button var="btn_ok" label="好" skin="png.comp.btn.btn_tongyong2" stateNum="2" x="130" y="120"/></Dialog>)");
    start(Value::object({{"package", package}}));
    waitFor("greeting");
    EXPECT_EQ(text("greeting/lab_text"), "你好");
    tap("greeting/btn_ok");
    EXPECT_EQ(text("greeting/lab_text"), "点了1次");
    picture("script_window");
    tap("greeting/btn_ok");
    waitForEnd("greeting");
}

}  // namespace

#include "features/companions/hero/events.h"
#include "features/companions/hero/XinheroMange.h"
#include "screens/panels/rules.h"
#include "screens/widgets/TabPane.h"
#include "script/ScriptValue.h"
#include "yingxiong1UI.h"

namespace {

enum Tab { Heroes, Training, Wings };

// The window of the player's heroes, with a tab for the heroes, one for their training and one for their wings.
struct XinHeroMainView : yingxiong1UI {
    TabPane& tabs = add<TabPane>();

    XinHeroMainView() {
        tabs.setPosition(20, 114);
        tabs.additem(heroesButton, "XinHeroShowPanel");
        tabs.additem(trainingButton, "XinHeroJiNeng2");
        tabs.additem(wingsButton, "NChiBangView");
    }
    void opened() override {
        SendEvent(Events::send_dun_win_shenqi);
        auto* options = std::any_cast<ScriptValue>(&tag);  // a script names the tab in a record: {index: 2}
        tabs.setindex(options ? options->get("index").whole() : index, true);
    }
};

const RedDot training("hero", Training, &XinheroMange::jingmaiBoo);
const Registered<XinHeroMainView> hero("hero");

}  // namespace

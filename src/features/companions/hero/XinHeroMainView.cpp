#include "features/companions/hero/events.h"
#include "features/companions/hero/XinheroMange.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/TabPane.h"
#include "yingxiong1UI.h"

namespace {

enum Tab { Heroes, Training, Wings };

// The heroes, their training and their wings.
struct XinHeroMainView : yingxiong1UI {
    TabPane& tabs = add<TabPane>();
    BaseControl server_;

    XinHeroMainView() {
        tabs.setPosition(20, 114);
        tabs.additem(but_juese, "XinHeroShowPanel");
        tabs.additem(but_jn, "XinHeroJiNeng2");
        tabs.additem(btn_chibang, "NChiBangView");
        server_.request(Events::up_skill_level, 100806);
        server_.reply(500806, [](int32_t level) {
            for (const auto& hero : myself().heroId)
                if (hero) hero->jmlvl = level;
            SendEvent(Events::up_hero_jnlevel);
        });
    }
    void opened() override {
        SendEvent(Events::send_dun_win_shenqi);
        tabs.setindex(index, true);
    }
};

const RedDot training("hero", Training, &XinheroMange::jingmaiBoo);
const Registered<XinHeroMainView> hero("hero");

}  // namespace

#include "config/Setting.h"
#include "features/companions/hero/events.h"
#include "features/companions/hero/XinheroMange.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/rules.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "yingxiong1UI.h"

namespace {

enum Tab { Heroes, Training, Wings };

struct XinHeroMainControl : BaseControl {
    XinHeroMainControl() {
        request(Events::up_skill_level, 100806);
        reply(500806, [](int32_t level) {
            for (const auto& hero : myself().heroId)
                if (hero) hero->jmlvl = level;
            SendEvent(Events::up_hero_jnlevel);
            SendEvent(Events::up_hero_showgan);
        });
    }
};

// The heroes, their training and their wings.
struct XinHeroMainView : yingxiong1UI {
    TabPane& tabs = add<TabPane>(then(&XinHeroMainView::showPage));
    XinHeroMainControl control;

    XinHeroMainView() {
        tabs.setPosition(20, 114);
        tabs.additem(but_juese, "XinHeroShowPanel");
        tabs.additem(but_jn, "XinHeroJiNeng2");
        tabs.additem(btn_chibang, "NChiBangView");
        redrawOn(Events::up_hero_jnlevel, &XinHeroMainView::showDots);
        redrawOn(Events::uphero_chibangboo, &XinHeroMainView::showDots);
    }
    void show() override {
        yingxiong1UI::show();
        SendEvent(Events::send_dun_win_shenqi);
        tabs.setindex(index, true);
        showDots();
    }
    void close(const std::string& type = {}) override {
        yingxiong1UI::close(type);
        session<XinheroMange>().isheroZhaoHuan();
    }
    void showPage(int page) { tabs.getCom(page)->dataSource(page); }
    void showDots() {
        showTishi(but_jn, RedDot::isOn(MenuParams::HERO, Training), but_jn.width() - 24);
        showTishi(btn_chibang, RedDot::isOn(MenuParams::HERO, Wings), btn_chibang.width() - 24);
    }
};

const RedDot training(MenuParams::HERO, Training, &XinheroMange::jingmaiBoo);
const Registered<XinHeroMainView> hero(MenuParams::HERO);

}  // namespace

#include "features/character/reincarnation/events.h"
#include "features/character/reincarnation/LunHuiControl.h"
#include "features/character/reincarnation/LunHuiFenPeiView.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "juese_lunhuiUI.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "session/hud/events.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"

namespace {

constexpr int32_t perRing = 10;

// Ten levels as the points of a ring. Two rings take turns.
struct LunHuiLevelPanel {
    View& view;
    std::vector<UIBase3D*> nodes;
    std::vector<std::shared_ptr<GameClip2D>> lights;

    explicit LunHuiLevelPanel(View& view) : view(view) {
        view.mouseEnabled = view.mouseChildren = false;
        for (int i = 1; i <= perRing; ++i) {
            nodes.push_back(dynamic_cast<UIBase3D*>(view.getChildByName("lunhui_" + std::to_string(i))));
            lights.push_back(UIeffadd::addEffect(nodes.back()->x() + 31, nodes.back()->y() + 27, "lunhuijihuo", &view));
        }
    }
    void show(int32_t lit) {
        view.visible(true);
        for (size_t i = 0; i < nodes.size(); ++i) {
            bool isLit = static_cast<int32_t>(i) < lit;
            nodes[i]->gray(!isLit), lights[i]->visible(isLit);
        }
    }
};

struct LunHuiView : juese_lunhuiUI {
    LunHuiControl& control = session<LunHuiControl>();
    LunHuiLevelPanel rings[2] = {LunHuiLevelPanel(view_1), LunHuiLevelPanel(view_2)};
    ProTextShow attributes;

    LunHuiView() {
        attributes.setArr(lab_sx, std::array{&lab_1, &lab_2, &lab_3, &lab_4}, lab_j);
        attributes.setJianArr(jiantou), attributes.setImglabArr(di);
        click(btn_sj, [] {
            if (LunHuiControl::showBooGan()) SendEvent(Events::send_lunhui_uplevel);
            else Prompts::showKuaiJie("lunhuixiuwei");
        });
        click(btn_fenpei, [] { session<LunHuiFenPeiView>().show(); });
        addEvent(Events::up_lunhui_gantan, &LunHuiView::reLunhuiDatas);
    }
    void dataSource(const Value&) override {
        reLunhuiDatas();
        SendEvent(Events::send_lunhui_infos);
    }

    void reLunhuiDatas() {
        UILabel *strikes[] = {&lab_11, &lab_22, &lab_33}, *takes[] = {&lab_111, &lab_222, &lab_333};
        for (size_t i = 0; i < control.spent.size(); ++i) {
            strikes[i]->text(std::to_string(control.spent[i].strikes));
            takes[i]->text(std::to_string(control.spent[i].takes));
        }
        setDatas();
    }
    void setDatas() {
        const PlayerData& me = myself();
        const Value &row = control.rowOf(me.lunlvl), &next = control.rowOf(me.lunlvl + 1);
        bool isTop = next.isNull();
        int32_t need = row.i("exp"), ring = me.lunlvl ? (me.lunlvl - 1) / perRing : 0;
        for (LunHuiLevelPanel& panel : rings) panel.view.visible(false);
        rings[ring % 2].show(me.lunlvl - ring * perRing);

        yongyou.text(std::to_string(me.lunpoin));
        lab_dj1.text(std::to_string(me.lunlvl));
        lab_dj9.text(isTop ? "Max" : std::to_string(me.lunlvl + 1));
        attributes.setGrowth(row["property"], next["property"], me.faction);

        showIf(!isTop, lab_shenyu, lab_jindu, tiao, jinengtiao, lab_xiaohao, btn_sj, jindutiao_you, jinengdi,
               jindutiao_zuo);
        showIf(isTop, shangxian);
        lab_jindu.text(isTop ? "Max" : std::to_string(me.lunexp) + "/" + std::to_string(need));
        Tween::to(jinengtiao, .5, {.value = isTop ? 0 : std::min(1., double(me.lunexp) / need)});
        ObjFilterUtil::showEffect(btn_sj, LunHuiControl::showBooGan());
    }
};

const Registered<LunHuiView> lunHuiView;

}  // namespace

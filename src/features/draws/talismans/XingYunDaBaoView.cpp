#include "features/draws/talismans/DabaoData.h"
#include "features/draws/talismans/events.h"
#include "gamedata/ItemConst.h"
#include "mojinUI.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/UIeffadd.h"
#include "script/session.h"
#include "shouzhi_nameUI.h"

namespace {

enum Text { nothing = 20030, byPrivilege = 180705, byEither = 215519, byLevel, packsOfKind };

const DabaoData& talismans() { return session<DabaoData>(); }

struct MojingListItem : shouzhi_nameUI {
    void dataSource(int32_t tier) {
        bool isActive = talismans().isjihuoOver(tier);
        tejie_name.index(tier - 1);
        clip_dunpaitu.index(tier - 1);
        tejie_name.gray(!isActive);
        clip_dunpaitu.gray(!isActive);
        skill_lab.text(isActive ? "" : wants(DabaoData::sinleData(tier)));
        followTishi(*this, width() - 50, 4, [tier] { return talismans().iscanjihuo(tier); });
    }
    void dataSource(const Value& row) override { dataSource(row.i("mid")); }  // in a list of a script
    static std::string wants(const Value& row) {
        int32_t level = row.i("level"), privilege = row.i("tequan");
        std::string name = privilege > 0 ? ItemConst::TeQuanName(static_cast<size_t>(privilege) - 1) : "";
        if (privilege <= 0) return language(byLevel, zhuanHuan(level));
        return level > 0 ? language(byEither, zhuanHuan(level), name) : name + language(byPrivilege);
    }
};

// The talismans, and what the chosen one brings.
class XingYunDaBaoView : public mojinUI {
public:
    XingYunDaBaoView() {
        lab_texiao.frameSpeed = 150;
        list_dunpai.selectHandler(then(&XingYunDaBaoView::select));
        click(btn_zhaohuan, [this] { SendEvent(Events::send_mojindabaojihuo, shown_); });
        click(but_dabao, [] { showPackRecords(); });
        redrawOn(Events::up_xingdabaonums, &XingYunDaBaoView::redraw);
        addEvent(Events::return_mojindabaojihuo, [this] {
            NewSoundControl::getInstance().playAudio("jihuo");
            UIeffadd::playOnceEff(UIeffadd::JIHUO, *this, lab_texiao.x(), lab_texiao.y());
        });
    }
    void opened() override {
        SendEvent(Events::send_xingdabaoinfo);
        list_dunpai.array<MojingListItem>(talismans().getListarr);
        list_dunpai.choose(0);
    }

private:
    void redraw() {
        list_dunpai.refresh();
        showTier();
    }
    void select(int index) {
        const auto* tier = list_dunpai.getItem<int32_t>(index);
        if (!tier) return;
        shown_ = *tier;
        showTier();
    }
    void showTier() {
        const Value& row = DabaoData::sinleData(shown_);
        if (row.isNull()) return;
        lan_4.fillIn(row.s("maxgold"));
        tejie_name.index(shown_ - 1);
        showIf(row.i("gold_rate") > 1, dabao, clip_dabaolv);
        clip_dabaolv.index(row.i("gold_rate") - 1);
        showPacks(row);
        auto ingots = talismans().ingots();
        lab_xiaoguo1.text(ingots ? std::to_string(ingots->first) + "/" + std::to_string(ingots->second)
                                 : language(nothing));
        bool isActive = talismans().isjihuoOver(shown_);
        lab_texiao.setSourcedata("neiguan", "mj_" + std::to_string(shown_), true);
        lab_texiao.gray(!isActive);
        showIf(isActive, yijihuo);
        showIf(!isActive, btn_zhaohuan);
        btn_zhaohuan.disabled(!talismans().iscanjihuo(shown_));
    }
    void showPacks(const Value& row) {
        int32_t packs = row.i("dabao_num"), kind = row.i("dabao_name") - 1;
        showIf(packs > 0, xydb, clip_dabao);
        clip_dabao.index(kind);
        lan_5.text(packs > 0 ? fillIn(languageList(packsOfKind, static_cast<size_t>(std::max(0, kind))),
                                      {std::to_string(packs)})
                             : "");
    }

    int32_t shown_ = 0;  // the tier
};

const Registered<XingYunDaBaoView> xingyundabao("xingyundabao");

}  // namespace

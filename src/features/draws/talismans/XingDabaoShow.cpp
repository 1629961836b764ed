#include "features/draws/talismans/DabaoData.h"
#include "script/session.h"
#include "velm/UILayout.h"
#include "xingyundabao1UI.h"

namespace {

// A monster had a lucky pack. Only its own button closes it, so it stands beside the fight.
struct XingDabaoShow : xingyundabao1UI {
    XingDabaoShow() {
        closeOther = false;
        popupCenter(false);
        UILayout::layout(*this, {Anchor::Near, Anchor::Near, 336, 178});
        click(btn_zidong, [this] { close("dabao"); });
    }
    void close(const std::string& type = {}) override {
        if (type == "dabao") xingyundabao1UI::close(type);
    }
    void showdata(const LuckyPack& pack) {
        item1.show(pack.cid, pack.count);
        clip_dabao.index(std::max(0, session<DabaoData>().showbaodata(pack.type).i("dabao_name") - 1));
        lab_name.text(table("item")[pack.cid].s("name"));
        show();
    }
};

}  // namespace

void showLuckyPack(const LuckyPack& pack) { session<XingDabaoShow>().showdata(pack); }

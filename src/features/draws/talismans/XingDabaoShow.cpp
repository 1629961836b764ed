#include "features/draws/talismans/DabaoData.h"
#include "screens/panels/room.h"
#include "script/session.h"
#include "velm/UILayout.h"
#include "xingyundabao1UI.h"

namespace {

// A monster had a lucky pack. Only its own button closes it, so it stands beside the fight, between the stick and what
// he has switched on, not over a window, and in nobody's way.
class XingDabaoShow : public xingyundabao1UI {
public:
    XingDabaoShow() {
        closeOther = false;
        popupCenter(false);
        standsAside(*this);
        UILayout::layout(*this, {Anchor::Near, Anchor::Far, 306, 132});
        click(btn_zidong, [this] { close("dabao"); });
    }
    void close(const std::string& type = {}) override {
        if (type == "dabao") xingyundabao1UI::close(type);
    }
    void showdata(const LuckyPack& pack) {
        pack_ = pack;
        tell();
    }

private:
    void tell() {
        if (!takeTurn(Turn::News, then(&XingDabaoShow::tell), this)) return;
        item1.show(pack_.cid, pack_.count);
        clip_dabao.index(std::max(0, session<DabaoData>().showbaodata(pack_.type).i("dabao_name") - 1));
        lab_name.text(table("item")[pack_.cid].s("name"));
        show();
    }

    LuckyPack pack_;
};

}  // namespace

void showLuckyPack(const LuckyPack& pack) { session<XingDabaoShow>().showdata(pack); }

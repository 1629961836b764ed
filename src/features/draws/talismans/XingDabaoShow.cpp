#include "features/draws/talismans/DabaoData.h"
#include "screens/panels/room.h"
#include "script/session.h"
#include "velm/UILayout.h"
#include "xingyundabao1UI.h"

namespace {

// The window with a lucky pack that a monster has dropped. Only its button closes it, so it stands at the edge of the
// screen, where it covers neither the fight nor a window.
class XingDabaoShow : public xingyundabao1UI {
public:
    XingDabaoShow() {
        closeOther = false;
        popupCenter(false);
        standsAside(*this);
        UILayout::layout(*this, {Anchor::Near, Anchor::Far, 306, 132});
        click(okButton, [this] { close("dabao"); });
    }
    void close(const std::string& type = {}) override {
        if (type == "dabao") xingyundabao1UI::close(type);
    }
    void showdata(const LuckyPack& pack) {
        pack_ = pack;
        showInTurn();
    }

private:
    void showInTurn() {
        if (!takeTurn(Turn::News, then(&XingDabaoShow::showInTurn), this)) return;
        int32_t picture = session<DabaoData>().showbaodata(pack_.type).i("dabao_name") - 1;
        packClip.index(std::max(0, picture));
        itemSlot.show(pack_.cid, pack_.count);
        itemLabel.text(table("item")[pack_.cid].s("name"));
        show();
    }

    LuckyPack pack_;
};

}  // namespace

void showLuckyPack(const LuckyPack& pack) { session<XingDabaoShow>().showdata(pack); }

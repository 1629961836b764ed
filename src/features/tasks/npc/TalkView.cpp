#include "features/tasks/npc/JieFengTimeFuc.h"
#include "features/tasks/npc/NpcShowDescView.h"
#include "npcmianbanUI.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "velm/anew.h"

namespace {

// Tasks that come again and again lead away from who gives them.
bool leadsAway(int32_t type) { return type >= 150 && type <= 200; }

// The window through which most NPCs offer what they do.
class TalkView : public npcmianbanUI {
public:
    TalkView() { closesWithScene(*this); }
    void show() override {
        pan.removeAllChild();
        fill();
        npcmianbanUI::show();
        if (NpcTag npc = asked(); !leadsAway(npc.type)) UIopenManager::addDisclose(npc.npcid, "renwu");
    }
    void opened() override {
        if (isShownAnew) fill();
    }

    void close(const std::string& type = {}) override {
        session<JieFengTimeFuc>().clearFuct();
        npcmianbanUI::close(type);
    }

private:
    NpcTag asked() const {
        const auto* npc = std::any_cast<NpcTag>(&tag);
        return npc ? *npc : NpcTag{};
    }
    void fill() {
        NpcTag npc = asked();
        auto& frame = session<NpcShowDescView>();
        bool isFramed = !NpcShowDescView::rowOf(npc.npcid).isNull();
        if (isFramed) frame.setData(npc);
        UIBase3D* page = NpcPages::of(npc);
        if (isFramed || !page) pan.addChild(frame);
        if (page) pan.addChild(*page);
        fit(isFramed || !page ? frame : *page);
    }
    void fit(const UIBase3D& shown) {
        width(shown.width()), height(shown.height());
        closing_.x(width() - closing_.width());
    }
    UIBase3D& closing_ = dynamic_cast<UIBase3D&>(*getChildByName("close"));
};

const Registered<TalkView> talkView("renwu", BesideTheWorld);

}  // namespace

#include "features/tasks/npc/JieFengTimeFuc.h"
#include "features/tasks/npc/NpcShowDescView.h"
#include "gamedata/Definitions.h"
#include "npc_shuomingUI.h"
#include "npcmianbanUI.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "velm/anew.h"
#include "velm/Properties.h"

namespace {

// Tasks that come again and again lead away from who gives them.
bool leadsAway(int32_t type) { return type >= 150 && type <= 200; }

// What there is to say about an NPC. Only scripts show it.
struct MobileNpcShuoMingView : npc_shuomingUI {
    void labelText(std::string_view text) { label.text(text); }
    void totop() { panel.scrollTo(); }
    void setLabelPosition(double x, double y) { label.setPosition(x, y); }
};

// The window through which most NPCs offer what they do.
class TalkView : public npcmianbanUI {
public:
    TalkView() { closesWithScene(*this); }
    void show() override {
        pan.removeAllChild();
        removeShuoMing();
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

    // Not of who waits to hear that a task is done, nor on the page of a script that says no.
    void showShuoMing(const Value& npc) {
        int32_t id = npc.i("npcid");
        const Value& row = table("robot")[id];
        if (row.isNull() || session<TaskDataManager>().getTaskByNpcID(id) || pan.children().empty()) return;
        const auto& page = Extension::of(*pan.children().back()).script;
        if (page && page->has("isShowShuoMing") && !page->get("isShowShuoMing").truthy()) return;
        auto& words = session<MobileNpcShuoMingView>();
        addChild(words);
        words.setPosition(120, 180);
        words.labelText(row.s("desc"));
        words.totop();
    }
    void removeShuoMing() {
        if (auto* words = session().find<MobileNpcShuoMingView>()) words->removeSelf();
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
        width(shown.width());
        height(shown.height());
        closing_.x(width() - closing_.width());
    }
    UIBase3D& closing_ = dynamic_cast<UIBase3D&>(*getChildByName("close"));
};

const Registered<TalkView, MobileNpcShuoMingView> talkView("renwu", BesideTheWorld);
const Properties<MobileNpcShuoMingView> wordsProperties{{"labelText", &MobileNpcShuoMingView::labelText}};
const Offer<&TalkView::showShuoMing, &TalkView::removeShuoMing, &MobileNpcShuoMingView::totop,
            &MobileNpcShuoMingView::setLabelPosition, &NpcShowDescView::upDateIndex>
    forScripts;
const OfferMember shows(
    "setNpcId",
    [](NpcShowDescView& frame, int32_t npc, int index) {
        if (NpcShowDescView::rowOf(npc).isNull()) return false;
        frame.setData({table("robot")[npc].i("type"), npc});
        frame.upDateIndex(index);
        return true;
    },
    0);

}  // namespace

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

// Whether an NPC of this type gives loop tasks. Such a task leads the player away from the NPC, so the window stays
// open then.
bool givesLoopTasks(int32_t type) { return type >= 150 && type <= 200; }

// A text that describes an NPC. Only scripts show it.
struct MobileNpcShuoMingView : npc_shuomingUI {
    void labelText(std::string_view text) { textLabel.text(text); }
    void totop() { textPanel.scrollTo(); }
    void setLabelPosition(double x, double y) { textLabel.setPosition(x, y); }
};

// The window in which most NPCs offer their services. It shows the page for the type of the NPC.
class TalkView : public npcmianbanUI {
public:
    TalkView() { closesWithScene(*this); }
    void show() override {
        pageBox.removeAllChild();
        removeShuoMing();
        addPage();
        npcmianbanUI::show();
        NpcTag npc = shownNpc();
        // The window closes when the player goes away from the NPC. It stays open if the NPC gives loop tasks, because
        // such a task leads the player away.
        if (!givesLoopTasks(npc.type)) UIopenManager::addDisclose(npc.npcid, "renwu");
    }
    void opened() override {
        if (isShownAnew) addPage();
    }

    void close(const std::string& type = {}) override {
        session<JieFengTimeFuc>().clearFuct();
        npcmianbanUI::close(type);
    }

    // Adds the description of the NPC to the window. It is left out if the player can hand in a task to this NPC, and
    // if the page belongs to a script whose isShowShuoMing is false.
    void showShuoMing(const Value& npc) {
        int32_t id = npc.i("npcid");
        const Value& row = table("robot")[id];
        bool takesTask = session<TaskDataManager>().getTaskByNpcID(id) != nullptr;
        if (row.isNull() || takesTask || pageBox.children().empty()) return;
        const auto& script = Extension::of(*pageBox.children().back()).script;
        bool isUnwanted = script && script->has("isShowShuoMing") && !script->get("isShowShuoMing").truthy();
        if (isUnwanted) return;
        auto& description = session<MobileNpcShuoMingView>();
        addChild(description);
        description.setPosition(120, 180);
        description.labelText(row.s("desc"));
        description.totop();
    }
    void removeShuoMing() {
        if (auto* description = session().find<MobileNpcShuoMingView>()) description->removeSelf();
    }

private:
    // The NPC for whom the window was opened.
    NpcTag shownNpc() const {
        const auto* npc = std::any_cast<NpcTag>(&tag);
        return npc ? *npc : NpcTag{};
    }
    // Adds the page for the type of the NPC, and around it the frame if the NPC guards an entrance.
    void addPage() {
        NpcTag npc = shownNpc();
        auto& frame = session<NpcShowDescView>();
        bool isEntrance = !NpcShowDescView::rowOf(npc.npcid).isNull();
        if (isEntrance) frame.setData(npc);
        UIBase3D* page = NpcPages::of(npc);
        bool isFramed = isEntrance || !page;
        if (isFramed) pageBox.addChild(frame);
        if (page) pageBox.addChild(*page);
        resizeFor(isFramed ? frame : *page);
    }
    void resizeFor(const UIBase3D& content) {
        width(content.width());
        height(content.height());
        closeButton_.x(width() - closeButton_.width());
    }
    UIBase3D& closeButton_ = dynamic_cast<UIBase3D&>(*getChildByName("close"));
};

const Registered<TalkView, MobileNpcShuoMingView> talkView("renwu", BesideTheWorld);
const Properties<MobileNpcShuoMingView> descriptionProperties{{"labelText", &MobileNpcShuoMingView::labelText}};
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

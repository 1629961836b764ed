#include "combat/SkillAlertS.h"

#include "combat/MSkill3D.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "gamedata/SkillConst.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "script/Offer.h"
#include "velm/UILayout.h"
#include "xinjinengUI.h"

namespace {

constexpr int timeToRead = 3000;  // milliseconds
constexpr double iconSize = 83;

// The window that shows newly learned skills, one after the other. When the player has seen a skill, its picture flies
// to its place on the skill bar.
struct SkillAlertS : xinjinengUI {
    std::vector<int32_t> waitArr;  // skills that are still to be shown
    int32_t ids = 0;               // the skill that is shown now, 0 for none

    SkillAlertS() {
        skillSlot.isSkill = true;
        skillSlot.showTips = false;
        clickHandler(then(&SkillAlertS::showNext));
        popupCenter(false);  // in the middle it would cover the player's role and its target
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 280, 186});
        keepClearOf(*this);
        closeOther = false;  // the player hasn't opened it, so his own windows stay open
        standsAside(*this);
    }
    // If another window has closed this one, the skill is shown again later.
    void close(const std::string& type) override {
        xinjinengUI::close(type);
        int32_t unread = std::exchange(ids, 0);
        bool isClosedByOther = type == "other";
        if (unread && isClosedByOther) waitArr.insert(waitArr.begin(), unread);
        if (!waitArr.empty()) takeTurn(Turn::News, then(&SkillAlertS::next), this, false);
    }

    void addSkill(int32_t id) {
        if (id == ids || has(waitArr, id)) return;
        putOnBar(id);  // at once, because the player may fight or leave before the window appears
        waitArr.push_back(id);
        if (!ids) next();
    }
    // Shows the next skill when no other window comes first, or closes the window.
    void next() {
        ids = 0;
        if (waitArr.empty()) return close({});
        // While the player is led somewhere the window waits, because a talk at his destination would cover it.
        bool isItsTurn = takeTurn(Turn::News, then(&SkillAlertS::next), this, !isOnHisWay());
        if (!isItsTurn) return close({});
        auto& store = session<SkillStore>();
        int32_t id = store.haveSkillMax(waitArr.front());
        waitArr.erase(waitArr.begin());
        auto skill = store.getSkillvo(id);
        if (!skill) return next();
        ids = id;
        if (!isPopup()) show();
        skillSlot.data(skill);
        skillLabel.text(skill->name);
        showIf(putOnBar(ids) >= 0, onBarLabel);
        whenRead(*this, timeToRead, then(&SkillAlertS::showNext));
    }
    void showNext() {
        int32_t place = putOnBar(ids);
        if (place >= 0) fly(place);
        next();
    }
    void disposes() {
        waitArr.clear();
        next();
    }
    // Puts a skill into the first free place of the bar, unless it is there already. Returns its place, counted from 0,
    // or -1 when the bar is full.
    static int32_t putOnBar(int32_t id) {
        auto& store = session<SkillStore>();
        id = store.haveSkillMax(id);
        int32_t present = indexOf(store.getHotKey(), id, std::identity());
        if (present >= 0) return present;
        int32_t free = store.AddSkillHotkey(id);
        if (free >= 0) store.setCurrFunHotKey(free + 1, id);
        return free;
    }
    // Lets the skill's picture fly to its place on the bar. An open window would be in the way.
    void fly(int32_t place) const {
        if (UIopenManager::isOpenModule()) return;
        UIPoint from{x() + skillSlot.x(), y() + skillSlot.y()};
        ToolFlyUtlis::flyImgBuySkin("png.skill." + std::to_string(ids), from, getBtnPoint(place), {}, iconSize,
                                    iconSize);
    }
};

}  // namespace

// Skills of heroes and passive skills aren't shown, because they can't be put on the bar.
void addSkillAlert(int32_t id) {
    bool isPassive = SkillConst::isSecretOrPlain(id, SkillConst::GONGSHA);
    bool isPlayers = SkillUtil::isBaseSFunkill(id) || SkillConst::isHeJi(id);
    if (isPlayers && !isPassive && session<SkillStore>().getSkillvo(id)) session<SkillAlertS>().addSkill(id);
}

static const OfferAs alerts[] = {{"SkillAlertS.addSkill", addSkillAlert},
                                 {"SkillAlertS.disposes", &SkillAlertS::disposes}};

#include "combat/SkillAlertS.h"

#include "combat/MSkill3D.h"
#include "combat/SkillStore.h"
#include "combat/SkillUtil.h"
#include "gamedata/SkillConst.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "script/Offer.h"
#include "velm/UILayout.h"
#include "xinjinengUI.h"

namespace {

constexpr int shownFor = 3000;  // milliseconds
constexpr double size = 83;

struct SkillAlertS : xinjinengUI {
    std::vector<int32_t> waitArr;
    int32_t ids = 0;  // the one that is shown

    SkillAlertS() {
        img_skill.isSkill = true, img_skill.showTips = false;
        clickHandler(then(&SkillAlertS::act));
        popupCenter(false);  // in a fight one sees whom one strikes
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 280, 203});
        keepClearOf(*this);
        closeOther = false;                                                                       // it comes by itself
        follow(*this, [this] { return hasRoom(*this); }).tell([this](bool on) { visible(on); });  // a story may begin
    }

    void addSkill(int32_t id) {
        if (id == ids || has(waitArr, id)) return;
        waitArr.push_back(id);
        if (!ids) next();
    }
    void next() {
        ids = 0;
        clearTimer(&SkillAlertS::act);
        if (waitArr.empty()) return close();
        auto& store = session<SkillStore>();
        if (!isTurn(Turn::News, then(&SkillAlertS::next), this)) {
            // Only the picture waits.
            for (int32_t id : waitArr)
                if (int32_t place = placeFor(id); place >= 0) store.setCurrFunHotKey(place + 1, store.haveSkillMax(id));
            return close();
        }
        int32_t id = store.haveSkillMax(waitArr.front());
        waitArr.erase(waitArr.begin());
        auto skill = store.getSkillvo(id);
        if (!skill) return next();
        ids = id;
        if (!isPopup()) show();
        img_skill.data(skill);
        skill_name.text(skill->name);
        showIf(has(store.getHotKey(), ids) || store.AddSkillHotkey(ids) >= 0, lab_1);  // that it lies on the bar
        doOnce(shownFor, &SkillAlertS::act);
    }
    void act() {
        if (int32_t place = placeFor(ids); place >= 0) fly(place);
        next();
    }
    void disposes() { waitArr.clear(), next(); }
    // On the bar, from 0. It may lie there already.
    static int32_t placeFor(int32_t id) {
        auto& store = session<SkillStore>();
        id = store.haveSkillMax(id);
        return has(store.getHotKey(), id) ? -1 : store.AddSkillHotkey(id);
    }
    // Its picture goes where it will lie.
    void fly(int32_t place) {
        UIPoint from{x() + img_skill.x(), y() + img_skill.y()};
        if (!UIopenManager::isOpenModule())  // else across a window
            ToolFlyUtlis::flyImgBuySkin("png.skill." + std::to_string(ids), from, getBtnPoint(place), {}, size, size);
        session<SkillStore>().setCurrFunHotKey(place + 1, ids);
    }
};

}  // namespace

void addSkillAlert(int32_t id) {
    bool isPassive = SkillConst::isSecretOrPlain(id, SkillConst::GONGSHA);
    if (SkillUtil::isBaseSFunkill(id) && !isPassive && session<SkillStore>().getSkillvo(id))
        session<SkillAlertS>().addSkill(id);
}

static const OfferAs alerts[] = {{"SkillAlertS.addSkill", addSkillAlert},
                                 {"SkillAlertS.disposes", &SkillAlertS::disposes}};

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

constexpr int shownFor = 3000;  // milliseconds
constexpr double size = 83;

struct SkillAlertS : xinjinengUI {
    std::vector<int32_t> waitArr;
    int32_t ids = 0;  // the one that is shown

    SkillAlertS() {
        img_skill.isSkill = true;
        img_skill.showTips = false;
        clickHandler(then(&SkillAlertS::act));
        popupCenter(false);  // in a fight one sees whom one strikes
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 280, 186});
        keepClearOf(*this);
        closeOther = false;  // it comes by itself
        standsAside(*this);
    }
    void close(const std::string& type) override {
        xinjinengUI::close(type);
        int32_t unread = std::exchange(ids, 0);
        if (unread && type == "other") waitArr.insert(waitArr.begin(), unread);
        if (!waitArr.empty()) takeTurn(Turn::News, then(&SkillAlertS::next), this, false);
    }

    void addSkill(int32_t id) {
        if (id == ids || has(waitArr, id)) return;
        placeOf(id);
        waitArr.push_back(id);
        if (!ids) next();
    }
    void next() {
        ids = 0;
        // Who is led somewhere is going to be spoken to, and wouldn't see it any more.
        if (waitArr.empty() || !takeTurn(Turn::News, then(&SkillAlertS::next), this, !isOnHisWay())) return close({});
        auto& store = session<SkillStore>();
        int32_t id = store.haveSkillMax(waitArr.front());
        waitArr.erase(waitArr.begin());
        auto skill = store.getSkillvo(id);
        if (!skill) return next();
        ids = id;
        if (!isPopup()) show();
        img_skill.data(skill);
        skill_name.text(skill->name);
        showIf(placeOf(ids) >= 0, lab_1);  // that it lies on the bar
        whenRead(*this, shownFor, then(&SkillAlertS::act));
    }
    void act() {
        if (int32_t place = placeOf(ids); place >= 0) fly(place);
        next();
    }
    void disposes() {
        waitArr.clear();
        next();
    }
    // On the bar, from 0, or -1. It is laid there at once: he may fight or leave before he has seen its picture.
    static int32_t placeOf(int32_t id) {
        auto& store = session<SkillStore>();
        id = store.haveSkillMax(id);
        if (int32_t place = indexOf(store.getHotKey(), id, std::identity()); place >= 0) return place;
        int32_t place = store.AddSkillHotkey(id);
        if (place >= 0) store.setCurrFunHotKey(place + 1, id);
        return place;
    }
    void fly(int32_t place) const {
        UIPoint from{x() + img_skill.x(), y() + img_skill.y()};
        if (!UIopenManager::isOpenModule())  // else across a window
            ToolFlyUtlis::flyImgBuySkin("png.skill." + std::to_string(ids), from, getBtnPoint(place), {}, size, size);
    }
};

}  // namespace

void addSkillAlert(int32_t id) {
    bool isPassive = SkillConst::isSecretOrPlain(id, SkillConst::GONGSHA);
    bool isPlayers = SkillUtil::isBaseSFunkill(id) || SkillConst::isHeJi(id);  // and no hero's
    if (isPlayers && !isPassive && session<SkillStore>().getSkillvo(id)) session<SkillAlertS>().addSkill(id);
}

static const OfferAs alerts[] = {{"SkillAlertS.addSkill", addSkillAlert},
                                 {"SkillAlertS.disposes", &SkillAlertS::disposes}};

#include "base/lists.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "screens/panels/room.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"
#include "world/events.h"
#include "world/notices/events.h"
#include "xuanzezhiye2UI.h"
#include "xuanzezhiyeUI.h"

namespace {

// Who has learnt a second class says which of the two is his first one, for good: he sees what he wears with each. It
// stays until he has chosen, whatever else closes all windows.
class ZhuanZhiAlert : public xuanzezhiyeUI {
public:
    ZhuanZhiAlert() {
        closeOther = false;
        veil_->setSize(3000, 3000);
        veil_->setPosition(-1000, -1000);
        veil_->color(0);
        veil_->alpha(.4);
        addAt(veil_, 0);
        for (User_eq* page : {&user_view1, &user_view2}) page->init(false, "", true);
        click(but_xz1, [this] { choose(0); });
        click(but_xz2, [this] { choose(1); });
    }
    void showSets() {
        const auto& classes = session<UserData>().funArr;
        if (classes.size() < 2) return;
        User_eq* pages[] = {&user_view1, &user_view2};
        Label* titles[] = {&xuanzezhiye, &xuanzezhiye2};
        for (size_t i = 0; i < 2; ++i) {
            pages[i]->setusdata(getOldEq(i));
            titles[i]->fillIn(MoreUtil::jobName(classes[i]));
        }
        show();
    }
    void close(const std::string& type = {}) override {
        if (type == "closeView") xuanzezhiyeUI::close(type);
    }

    static std::shared_ptr<UsData> getOldEq(size_t set) {
        auto shown = std::make_shared<UsData>(myself());
        shown->faction = session<UserData>().funArr[set];
        shown->equips.erase(EqConst::SHIZ);  // an outfit would hide both
        shown->eqvoarr.clear();
        for (const auto& item : session<ItemDataManager>().getEQarrByIndex(set))
            shown->eqvoarr.push_back(asEquip(item));
        return shown;
    }

private:
    void choose(size_t place) {
        constexpr int32_t sure = 215243, forGood = 215244;
        auto choosing = [](int32_t text, int32_t chosen, const Order& yes) -> Asking {
            return {lossOf(chosen) + language(text, MoreUtil::jobName(chosen)), yes};
        };
        int32_t chosen = session<UserData>().funArr[place];
        Rule last{choosing, forGood, chosen, Order(confirm, chosen)};
        MyAlert({choosing, sure, chosen, Order([](const Rule& last) { MyAlert(last); }, last)});
    }
    // Equipment that was made for the second class can only be improved as long as that class is the second one.
    static std::string lossOf(int32_t chosen) {
        constexpr size_t second = 1;
        auto isMadeForSecond = [](const auto& item) { return item && ItemUtil::setOf(*item) == second; };
        bool loses = chosen == session<UserData>().funArr[second] &&
                     any(session<ItemDataManager>().getEQarrByIndex(second), isMadeForSecond);
        return loses ? "身上的觉醒装备以后不能再提升。" : "";
    }
    static void confirm(int32_t chosen) {
        SendEvent(Events::playerselectfun, chosen);
        session<ZhuanZhiAlert>().close("closeView");
    }

    // He compares his sets with their tips, which lie among the windows as well.
    const std::shared_ptr<Image> veil_ = make<Image>("1");
};

// Tells the player that he has to choose. Other windows that open don't close it: only he does, the main line when he
// has touched nothing for a while, or a change of scene. In the next scene it is shown again.
struct ZhuanZhiPrompt : xuanzezhiye2UI {
    ZhuanZhiPrompt() {
        click(but_xz1, [this] {
            close("close");
            session<ZhuanZhiAlert>().showSets();
        });
        sceneLeft().add(then([this] { close("close"); }));
    }
    void close(const std::string& type = {}) override {
        if (type == "close" || type == "unseen") xuanzezhiye2UI::close(type);
    }
};

// For scripts: it begins with what he is told.
const OfferAs firstStep("ZhuanZhiAlert.setData", [] {
    if (session<UserData>().funArr.size() > 1) session<ZhuanZhiPrompt>().popup();
});

struct BaseClassControl : BaseControl {
    BaseClassControl() {
        addEvent(Events::sceneenter, [this](int32_t) { ask(); });
        reply(Events::playerselectfun, *this, &BaseClassControl::chosen);
    }
    void ask() {
        bool isDue = myself().hook == 1 && session<UserData>().funArr.size() > 1;
        if (!isDue || session<ZhuanZhiPrompt>().scene() || session<ZhuanZhiAlert>().scene()) return;
        if (takeTurn(Turn::Offer, then(&BaseClassControl::ask))) session<ZhuanZhiPrompt>().popup();
    }
    // What he wears with the two classes changes places as well, which the server tells.
    void chosen(Asked<int32_t> first) {
        auto& classes = session<UserData>().funArr;
        myself().hook = 0;
        auto found = std::ranges::find(classes, first.value);
        if (found == classes.begin() || found == classes.end()) return;
        std::swap(classes.front(), *found);
        myself().faction = first;
        session<ItemDataManager>().showWorn();
        SendEvent(Events::upPlayerfun);
    }
};
const Controller<BaseClassControl> baseClassControl;
const OfferAs withClass("ItemDataManager.getOldEq", [](int32_t faction) {
    int set = indexOf(session<UserData>().funArr, faction, std::identity());
    return set < 0 ? nullptr : ZhuanZhiAlert::getOldEq(static_cast<size_t>(set));
});

}  // namespace

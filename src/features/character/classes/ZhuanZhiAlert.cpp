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

// The window in which a player who has learnt a second class chooses one of the two as his main class. He can't change
// this later, so he sees the equipment that he wears with each class. The window stays open until he has chosen, even
// when all other windows are closed.
class ZhuanZhiAlert : public xuanzezhiyeUI {
public:
    ZhuanZhiAlert() {
        closeOther = false;
        veil_->setSize(3000, 3000);
        veil_->setPosition(-1000, -1000);
        veil_->color(0);
        veil_->alpha(.4);
        addAt(veil_, 0);
        for (User_eq* setView : {&firstSetView, &secondSetView}) setView->init(false, "", true);
        click(firstClassButton, [this] { choose(0); });
        click(secondClassButton, [this] { choose(1); });
    }
    void showSets() {
        const auto& classes = session<UserData>().funArr;
        if (classes.size() < 2) return;
        User_eq* setViews[] = {&firstSetView, &secondSetView};
        Label* titles[] = {&firstTitleLabel, &secondTitleLabel};
        for (size_t i = 0; i < 2; ++i) {
            setViews[i]->setusdata(getOldEq(i));
            titles[i]->fillIn(MoreUtil::jobName(classes[i]));
        }
        show();
    }
    // Closes the window only for its own call in confirm().
    void close(const std::string& type = {}) override {
        if (type == "closeView") xuanzezhiyeUI::close(type);
    }

    // The player with the equipment of his class with this index, without an outfit that would hide the equipment.
    static std::shared_ptr<UsData> getOldEq(size_t classIndex) {
        auto player = std::make_shared<UsData>(myself());
        player->faction = session<UserData>().funArr[classIndex];
        player->equips.erase(EqConst::SHIZ);
        player->eqvoarr.clear();
        for (const auto& item : session<ItemDataManager>().getEQarrByIndex(classIndex))
            player->eqvoarr.push_back(asEquip(item));
        return player;
    }

private:
    // Asks the player twice, because he can't change the main class later.
    void choose(size_t classIndex) {
        constexpr int32_t firstQuestion = 215243, lastQuestion = 215244;
        auto askToChoose = [](int32_t question, int32_t job, const Order& yes) -> Asking {
            return {lossOf(job) + language(question, MoreUtil::jobName(job)), yes};
        };
        int32_t job = session<UserData>().funArr[classIndex];
        Rule askAgain{askToChoose, lastQuestion, job, Order(confirm, job)};
        MyAlert({askToChoose, firstQuestion, job, Order([](const Rule& askAgain) { MyAlert(askAgain); }, askAgain)});
    }
    // A warning for a player who chooses his second class and wears equipment that was made for it. Such equipment can
    // only be improved as long as the class is the second one. Empty if he has none.
    static std::string lossOf(int32_t job) {
        constexpr size_t second = 1;
        if (job != session<UserData>().funArr[second]) return "";
        auto isMadeForSecond = [](const auto& item) { return item && ItemUtil::setOf(*item) == second; };
        bool hasSuchItem = any(session<ItemDataManager>().getEQarrByIndex(second), isMadeForSecond);
        return hasSuchItem ? "身上的觉醒装备以后不能再提升。" : "";
    }
    static void confirm(int32_t job) {
        SendEvent(Events::playerselectfun, job);
        session<ZhuanZhiAlert>().close("closeView");
    }

    // Darkens everything behind this window. It is a part of the window, so that the tips of the equipment, which are
    // shown in the same layer as windows, aren't darkened.
    const std::shared_ptr<Image> veil_ = make<Image>("1");
};

// A small window that tells the player to choose his main class. It isn't closed when another window opens. It closes
// when the player closes it, when the main story goes on because he has been idle, or when he leaves the scene. In the
// next scene it is shown again.
struct ZhuanZhiPrompt : xuanzezhiye2UI {
    ZhuanZhiPrompt() {
        click(chooseButton, [this] {
            close("close");
            session<ZhuanZhiAlert>().showSets();
        });
        sceneLeft().add(then([this] { close("close"); }));
    }
    void close(const std::string& type = {}) override {
        if (type == "close" || type == "unseen") xuanzezhiye2UI::close(type);
    }
};

// For scripts: shows the small window, from which the player opens the large one.
const OfferAs showsPrompt("ZhuanZhiAlert.setData", [] {
    if (session<UserData>().funArr.size() > 1) session<ZhuanZhiPrompt>().popup();
});

// Shows the prompt to a player who still has to choose his main class, and applies his choice.
struct BaseClassControl : BaseControl {
    BaseClassControl() {
        addEvent(Events::sceneenter, [this](int32_t) { ask(); });
        reply(Events::playerselectfun, *this, &BaseClassControl::chosen);
    }
    void ask() {
        bool hasToChoose = myself().hook == 1 && session<UserData>().funArr.size() > 1;
        if (!hasToChoose) return;
        bool isAsked = session<ZhuanZhiPrompt>().scene() || session<ZhuanZhiAlert>().scene();
        if (isAsked) return;
        if (takeTurn(Turn::Offer, then(&BaseClassControl::ask))) session<ZhuanZhiPrompt>().popup();
    }
    // Moves the main class to the front of the player's classes. The server exchanges the two sets of equipment, and
    // sends them.
    void chosen(Asked<int32_t> mainClass) {
        auto& classes = session<UserData>().funArr;
        myself().hook = 0;
        auto found = std::ranges::find(classes, mainClass.value);
        if (found == classes.begin() || found == classes.end()) return;
        std::swap(classes.front(), *found);
        myself().faction = mainClass;
        session<ItemDataManager>().showWorn();
        SendEvent(Events::upPlayerfun);
    }
};
const Controller<BaseClassControl> baseClassControl;
const OfferAs dressedAs("ItemDataManager.getOldEq", [](int32_t job) {
    int classIndex = indexOf(session<UserData>().funArr, job, std::identity());
    return classIndex < 0 ? nullptr : ZhuanZhiAlert::getOldEq(static_cast<size_t>(classIndex));
});

}  // namespace

#include "buffUI.h"
#include "combat/ComState.h"
#include "combat/events.h"
#include "combat/StateMap.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"

namespace {

// The states that the player is in, four in a row.
struct UserStateInfo : buffUI {
    std::vector<std::shared_ptr<ComState>> icons;  // the last one came or was renewed last

    UserStateInfo() {
        mouseEnabled = false;
        addEvent(Events::playerBUFFValue, [this](int32_t) { showStates(); });
    }
    void start() override { showStates(); }
    void addedToStage() override { upDateBufPos(); }

    void showStates() {
        const auto& own = session<StateMap>().own();
        std::erase_if(icons, [&](const auto& icon) {
            bool isOver = !own.contains(icon->stateVO().id);
            if (isOver) icon->removeSelf();
            return isOver;
        });
        for (const auto& [id, state] : own) {
            auto icon = std::ranges::find_if(icons, [id](const auto& one) { return one->stateVO().id == id; });
            if (icon != icons.end()) (*icon)->upStates(state);
            else addChild(icons.emplace_back(make<ComState>(state)));
        }
        std::ranges::stable_sort(icons, {}, [](const auto& icon) { return icon->stateVO().setTime; });
        upDateBufPos();
    }
    void upDateBufPos() {
        constexpr int pitch = 60, rim = 8, columns = 4;
        int count = 0;
        for (const auto& icon : icons) {
            icon->setPosition(rim + count % columns * pitch, rim + count / columns * pitch);
            ++count;
        }
        int rows = (count + columns - 1) / columns;
        diwen1.setSize(std::min(count, columns) * pitch + rim * 2, rows * pitch + rim * 2);
        diwen1.visible(count > 0);
        setPosition(StageObj::stageWidth() / 2 + 100, StageObj::stageHeight() - 60 - diwen1.height());
    }
};

const Registered<UserStateInfo> userStateInfo;
const OfferMember shown("showP", [](UserStateInfo& list) { App::dialog->getTopBox().addChild(list); });
const OfferAs iconsById("StateControler.states", Told{[] {
                            auto all = std::make_shared<ScriptMap>();
                            for (const auto& icon : session<UserStateInfo>().icons)
                                all->set(std::to_string(icon->stateVO().id), toScript(icon));
                            return ScriptValue(all);
                        }});

}  // namespace

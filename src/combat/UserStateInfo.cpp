#include "buffUI.h"
#include "combat/ComState.h"
#include "combat/events.h"
#include "combat/StateMap.h"
#include "script/Offer.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"

namespace {

// The icons of all states that the player's role is in, four in a row.
struct UserStateInfo : buffUI {
    std::vector<std::shared_ptr<ComState>> icons;  // sorted by when the server sent the state

    UserStateInfo() {
        mouseEnabled = false;
        addEvent(Events::playerBUFFValue, [this](int32_t) { showStates(); });
    }
    void start() override { showStates(); }
    void addedToStage() override { upDateBufPos(); }

    // Removes the icons of states that have ended, and updates or adds the others.
    void showStates() {
        const auto& states = session<StateMap>().own();
        std::erase_if(icons, [&](const auto& icon) {
            bool isOver = !states.contains(icon->stateVO().id);
            if (isOver) icon->removeSelf();
            return isOver;
        });
        for (const auto& [id, state] : states) {
            auto icon = std::ranges::find_if(icons, [id](const auto& shown) { return shown->stateVO().id == id; });
            if (icon != icons.end()) (*icon)->upStates(state);
            else addChild(icons.emplace_back(make<ComState>(state)));
        }
        std::ranges::stable_sort(icons, {}, [](const auto& icon) { return icon->stateVO().setTime; });
        upDateBufPos();
    }
    // Puts the icons into rows, and fits the background to them.
    void upDateBufPos() {
        constexpr int iconDistance = 60, margin = 8, columns = 4, spaceBelow = 60;  // distances in pixels
        int count = 0;
        for (const auto& icon : icons) {
            int column = count % columns, row = count / columns;
            icon->setPosition(margin + column * iconDistance, margin + row * iconDistance);
            ++count;
        }
        int rows = (count + columns - 1) / columns;
        int width = std::min(count, columns) * iconDistance + margin * 2;
        backgroundImage.setSize(width, rows * iconDistance + margin * 2);
        backgroundImage.visible(count > 0);
        double y = StageObj::stageHeight() - spaceBelow - backgroundImage.height();
        setPosition(StageObj::stageWidth() / 2 + 100, y);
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

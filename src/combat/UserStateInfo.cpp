#include "buffUI.h"
#include "combat/ComState.h"
#include "combat/events.h"
#include "combat/StateMap.h"
#include "script/Offer.h"
#include "velm/StageObj.h"

namespace {

// The states that the player is in, four in a row.
struct UserStateInfo : buffUI {
    std::vector<std::shared_ptr<ComState>> icons;  // the last one came or was renewed last

    UserStateInfo() {
        mouseEnabled = false;
        addEvent(Events::addbuf, &UserStateInfo::AddState);
        addEvent(Events::removebuf, &UserStateInfo::DelState);
    }
    void start() override {
        for (const auto& [id, state] : session<StateMap>().own()) AddState(state);
    }
    void addedToStage() override { upDateBufPos(); }

    void AddState(const StateVO& state) {
        auto icon = take(state.id);
        if (icon) icon->upStates(state);
        else addChild(icon = make<ComState>(state));
        icons.push_back(std::move(icon));
        upDateBufPos();
    }
    void DelState(int32_t id) {
        if (auto icon = take(id)) icon->removeSelf();
        upDateBufPos();
    }
    std::shared_ptr<ComState> take(int32_t id) {
        auto icon = std::ranges::find_if(icons, [id](const auto& one) { return one->stateVO().id == id; });
        if (icon == icons.end()) return nullptr;
        auto taken = std::move(*icon);
        icons.erase(icon);
        return taken;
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
const OfferAs iconsById("StateControler.states", Told{[] {
                            auto all = std::make_shared<ScriptMap>();
                            for (const auto& icon : session<UserStateInfo>().icons)
                                all->set(std::to_string(icon->stateVO().id), toScript(icon));
                            return ScriptValue(all);
                        }});

}  // namespace

#include "engine/effects/EffectUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "script/registry.h"
#include "session/messages.h"
#include "session/NewHeroZhaoHuan.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "world/notices/events.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"

namespace {

// The player's character becomes one of another class. It takes a moment, in which nothing else may happen.
struct ClassChange : BaseControl {
    ClassChange() {
        addEvent(Events::playerzhuanzhi, &ClassChange::readyZhuanzhi);
        reply(switchClass, *this, &ClassChange::changed);
        addEvent(Events::upPlayerfun, [] { avatar().body->addeffect(EffectUtil::getEffect("yxzz")); });
    }

    void readyZhuanzhi(int32_t faction) {
        auto send = [](int32_t faction) { Send(switchClass, faction); };
        if (!session<NewHeroZhaoHuan>().showView({send, faction}, NewHeroZhaoHuan::ChangeClass)) return;
        App::dialog->closeAll();
        avatar().halt();
    }
    void changed(int32_t nextChange, Asked<int32_t> faction) {
        auto& user = session<UserData>();
        user.data.time = nextChange;
        user.data.faction = faction;
        if (!has(user.funArr, faction.value)) {
            session<ItemDataManager>().setContainer(SequenceUtil::funSeqArr[user.funArr.size()], {});
            user.funArr.push_back(faction);
            if (user.funArr.size() == 2) user.data.hook = 1;  // the next scene asks which of them is the first one
        }
        session<ItemDataManager>().showWorn();
        SendEvent(Events::upPlayerfun);
    }
};

const Controller<ClassChange> classChange;

}  // namespace

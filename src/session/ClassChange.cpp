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

// Changes the class (职业) of the player's role. This takes some seconds, and any movement interrupts it.
struct ClassChange : BaseControl {
    ClassChange() {
        addEvent(Events::playerzhuanzhi, &ClassChange::readyZhuanzhi);
        reply(switchClass, *this, &ClassChange::changed);
        addEvent(Events::upPlayerfun, [] { avatar().body->addeffect(EffectUtil::getEffect("yxzz")); });
    }

    // Shows a progress bar, at whose end the order is sent. Nothing happens if another such bar is running.
    void readyZhuanzhi(int32_t faction) {
        auto send = [](int32_t faction) { Send(switchClass, faction); };
        if (!session<NewHeroZhaoHuan>().showView({send, faction}, NewHeroZhaoHuan::ChangeClass)) return;
        App::dialog->closeAll();
        avatar().halt();
    }
    // The server has changed the player's class to `faction`. `nextChange` is the server's time from which he can
    // change it again.
    void changed(int32_t nextChange, Asked<int32_t> faction) {
        auto& user = session<UserData>();
        user.data.time = nextChange;
        user.data.faction = faction;
        bool isNewClass = !has(user.funArr, faction.value);
        if (isNewClass) {
            // Each class has equipment of its own. That of the new one is still empty.
            session<ItemDataManager>().setContainer(SequenceUtil::funSeqArr[user.funArr.size()], {});
            user.funArr.push_back(faction);
            bool isSecondClass = user.funArr.size() == 2;
            if (isSecondClass) user.data.hook = 1;  // in the next scene the player is asked which class is the main one
        }
        session<ItemDataManager>().showWorn();
        SendEvent(Events::upPlayerfun);
    }
};

const Controller<ClassChange> classChange;

}  // namespace

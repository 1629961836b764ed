#include "screens/widgets/UserGNControl.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "platform/Window.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "screens/widgets/MobileOtherView.h"
#include "script/Offer.h"
#include "velm/TextInput.h"

namespace {

void look(int64_t id, const std::string& view, bool isHero) {
    bool isRanking = view == "paihangbang";
    bool isShared = myself().sceneId / 10000 == 3;  // scenes of several servers
    if (!isRanking && isShared) alertLanguage(215301);
    else if (isRanking && isHero) SendEvent(Events::s_lookotherhero, id);
    else SendEvent(Events::s_lookother, id, view);
}

void talk(const std::string& name) {
    if (!UserGNControl::isSilenced())
        UIopenManager::Open({.type = "mobileChat", .action = MenuParams::OPEN, .tag = name});
}

void copy(const std::string& name) {
    UserGNControl::Coypname = name;
    if (TextInput::window) TextInput::window->clipboard(name);
}

// The new leader is named by the old one only, so he is asked first.
void handOver(int64_t id) { MyAlert(1016224, {Events::s_zhuangrang, id}); }

Asking expel(int64_t id, const std::string& name) {
    return {"确定把" + name + "请出行会吗？", {Events::s_out_user, id}};
}

}  // namespace

bool UserGNControl::isSilenced() {
    constexpr int silentScenes = 17;
    bool isSilent =
        any(table("fight_sundry")[silentScenes].items(), [](const Value& scene) { return scene == myself().sceneId; });
    if (isSilent) alertLanguage(101933);
    return isSilent;
}

void UserGNControl::clickother(int action, const FriendVO& other, const std::string& view, bool isleader) {
    enum Post { Member, ViceLeader, Elder };
    enum List { Enemies, Blacklist };
    int64_t id = other.id;
    lookView = view;
    switch (action) {
        case ADDfriend: return SendEvent(Events::s_addfriend, std::vector<int64_t>{id});
        case LOOK: return look(id, view, isleader);
        case TALK: return talk(other.name);
        case Team:
            if (isleader && !myself().leader()) return SendEvent(Events::s_shenq_team, id);
            return SendEvent(Events::s_yaoq_team, id);
        case DelFriend: return SendEvent(Events::s_delfriend, id);
        case Delblack: return SendEvent(Events::s_delblack, id, int{Blacklist});
        case AddBlack: return SendEvent(Events::s_addblack, id);
        case COPYname: return copy(other.name);
        case Jiaoyi: return SendEvent(Events::s_jiaoyi, id);
        case DelConFriend: return SendEvent(Events::s_delblack, id, int{Enemies});
        case ZHUANRANG: return handOver(id);
        case TISHENGFUHUIZHANG: return SendEvent(Events::s_fuhuizhang, id, int{ViceLeader});
        case TISHENGZHANGLAO:
        case JIANGDIZHANGLAO: return SendEvent(Events::s_fuhuizhang, id, int{Elder});
        case JIANGDICHENGYUAN: return SendEvent(Events::s_fuhuizhang, id, int{Member});
        case TICHUHANGHUI: return MyAlert({expel, id, other.name});
        case T_team: return SendEvent(Events::s_stexit_team, id);
        case T_DuiZhang: return SendEvent(Events::change_duizhang, id);
        case L_yijiao: return Hooks::appoint(0, other);
        case L_renMing: return Hooks::appoint(1, other);
        case L_xie: return Hooks::appoint(2, other);
        default: return;
    }
}

// Scripts name him by what the action needs: his id, his name, or a record with both.
static FriendVO otherOf(const ScriptValue& target) {
    bool isRecord = target.object(), isPlayer = isRecord && !target.get("nickname").isUndefined();
    FriendVO other;
    if (!target.isText()) other.id = fromScript<int64_t>(isRecord ? target.get("id") : target);
    if (target.isText() || isRecord)
        other.name = (isRecord ? target.get(isPlayer ? "nickname" : "name") : target).text();
    return other;
}
static const OfferAs actions(
    "UserGNControl.clickother",
    [](int32_t action, ScriptValue target, std::string view, bool isleader) {
        UserGNControl::clickother(action, otherOf(target), view, isleader);
    },
    "otherinfo", false);
static const OfferAs copies("ScriptViewUtil.CopyUserName", copy);
static const Offer<&UserGNControl::Coypname, &UserGNControl::lookView> lastOnes;
static const OfferAs changed[] = {
    {"UserGNControl.Coypname=", [](std::string name) { UserGNControl::Coypname = name; }},
    {"UserGNControl.lookView=", [](std::string view) { UserGNControl::lookView = view; }}};

// var menu = MobileOtherView.thisView; menu.tag = other; menu.arr = [UserGNControl.LOOK]; menu.show();
static const OfferAs menu("MobileOtherView.thisView", Told{[] { return &session<MobileOtherView>(); }});
static const OfferMember opened("show", [](MobileOtherView& menu) {
    ScriptValue asked = toScript(&menu);
    menu.showOther(otherOf(asked.get("tag")), fromScript<std::vector<int>>(asked.get("arr")));
});
static const OfferMember closed("close", &MobileOtherView::close);

/*
 * Carries out what a player chooses to do with another player, mostly by sending an event with the
 * other one's id. clickother() lets deed() translate the action into an Asking, which is a
 * question and an order. Without a question the order runs at once, otherwise MyAlert() gets the
 * rule. The last part offers all this to scripts, whose loosely typed targets otherOf() first
 * turns into a FriendVO.
 */
#include "screens/widgets/UserGNControl.h"

#include "base/HtmlUtil.h"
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
    constexpr int32_t scenesOfGroup = 10000, sharedScenes = 3, notHere = 215301;
    bool isRanking = view == "paihangbang";
    // Scene 30005 divided by 10000 gives 3, so it is shared; 29999 gives 2 and isn't. The rankings
    // work in shared scenes too.
    bool isShared = myself().sceneId / scenesOfGroup == sharedScenes;  // players of several servers meet there
    if (!isRanking && isShared) alertLanguage(notHere);
    else if (isRanking && isHero) SendEvent(Events::s_lookotherhero, id);
    else SendEvent(Events::s_lookother, id, view);
}

void talk(const std::string& name) {
    // refusesSpeech() has already told the player why, so nothing else happens here.
    if (!UserGNControl::refusesSpeech())
        UIopenManager::Open({.type = "mobileChat", .action = MenuParams::OPEN, .tag = name});
}

void copy(const std::string& name) {
    UserGNControl::Coypname = name;
    // The name stays in Coypname even if there is no window whose clipboard could take it.
    if (TextInput::window) TextInput::window->clipboard(name);
}

Asking appointing(int32_t post, const FriendVO& other) {
    return {"", {[](int32_t post, const FriendVO& other) { Hooks::appoint(post, other); }, post, other}};
}

// The order for an action. The action has a question if only the other player could undo it.
Asking deed(UserGNControl::Action action, const FriendVO& other, const std::string& view, bool isleader) {
    // These numbers are sent with the events, so the order of the names matters. They don't follow
    // the rank: ViceLeader is 1 and Elder is 2.
    enum Post { Member, ViceLeader, Elder };
    enum List { Enemies, Blacklist };
    using Do = UserGNControl;
    int64_t id = other.id;
    // Only for the questions, which are markup. The chat and the clipboard get the plain name.
    std::string name = other.name.empty() ? "对方" : Html(other.name).markup;
    bool isFriend = Hooks::isFriend(id);
    switch (action) {
        case Do::ADDfriend: return {"", {Events::s_addfriend, std::vector<int64_t>{id}}};
        case Do::LOOK: return {"", {look, id, view, isleader}};
        case Do::TALK: return {"", {talk, other.name}};
        // An Asking without text and order: no question appears and no event is sent. The same
        // holds for DelFriend when the other player isn't a friend.
        case Do::FLLOW: return {};
        // s_shenq_team is sent only if the other player leads a team and the player himself
        // doesn't. If both are leaders, it is s_yaoq_team.
        case Do::Team: return {"", {isleader && !myself().leader() ? Events::s_shenq_team : Events::s_yaoq_team, id}};
        case Do::DelFriend:
            return isFriend ? Asking{"确定删除好友" + name + "吗？", {Events::s_delfriend, id}} : Asking();
        case Do::Delblack: return {"", {Events::s_delblack, id, int32_t{Blacklist}}};
        // There is a question only for a friend, because he is lost as a friend by this.
        case Do::AddBlack:
            return {isFriend ? "加入黑名单后" + name + "不再是你的好友，确定吗？" : "", {Events::s_addblack, id}};
        case Do::COPYname: return {"", {copy, other.name}};
        case Do::Jiaoyi: return {"", {Events::s_jiaoyi, id}};
        case Do::DelConFriend: return {"", {Events::s_delblack, id, int32_t{Enemies}}};
        case Do::ZHUANRANG: {
            // Handing over the guild also hands over the castle's privileges, so the question
            // mentions them if the guild holds it.
            std::string castle =
                Hooks::holdsCastle(myself().familyId) ? "托维克城城主的称号、战袍和坐骑也会归对方所有。" : "";
            return {"确定把会长转让给" + name + "吗？" + castle, {Events::s_zhuangrang, id}};
        }
        case Do::TISHENGFUHUIZHANG: return {"", {Events::s_fuhuizhang, id, int32_t{ViceLeader}}};
        // One event serves both actions, since it names the new post and not the direction of the
        // change.
        case Do::TISHENGZHANGLAO:
        case Do::JIANGDIZHANGLAO: return {"", {Events::s_fuhuizhang, id, int32_t{Elder}}};
        case Do::JIANGDICHENGYUAN: return {"", {Events::s_fuhuizhang, id, int32_t{Member}}};
        case Do::TICHUHANGHUI: return {"确定把" + name + "请出行会吗？", {Events::s_out_user, id}};
        case Do::T_team: return {"", {Events::s_stexit_team, id}};
        case Do::T_DuiZhang: return {"确定让" + name + "当队长吗？", {Events::change_duizhang, id}};
        // The posts are numbered differently from the actions: L_yijiao is the last action but has
        // post 0.
        case Do::L_yijiao: return appointing(0, other);
        case Do::L_renMing: return appointing(1, other);
        case Do::L_xie: return appointing(2, other);
    }
    // Reached by numbers outside the enum, which scripts can pass because clickother() takes a
    // plain int.
    return {};
}

}  // namespace

bool UserGNControl::refusesSpeech() {
    constexpr int silentScenes = 17;  // a row of the table
    constexpr int32_t noChatHere = 101933;
    bool isSilent =
        any(table("fight_sundry")[silentScenes].items(), [](const Value& scene) { return scene == myself().sceneId; });
    if (isSilent) alertLanguage(noChatHere);
    return isSilent;
}

void UserGNControl::clickother(int action, const FriendVO& other, const std::string& view, bool isleader) {
    // Stored before any question, so it changes even if the player then declines.
    lookView = view;
    Rule rule{deed, static_cast<Action>(action), other, view, isleader};
    Asking asking = rule();
    if (asking.text.empty()) asking.yes();
    else MyAlert(rule);
}

// Reads the other player from the argument of a script, which is his id, his name, or a record with both.
static FriendVO otherOf(const ScriptValue& target) {
    // A record with a `nickname` is a player and is named by it; other records use `name`. A bare
    // number sets only the id, so that questions fall back to a general word for the name.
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
// The script has to set `tag` and `arr` on the menu before it calls this, as they are read only
// now.
static const OfferMember opened("show", [](MobileOtherView& menu) {
    ScriptValue asked = toScript(&menu);
    menu.showOther(otherOf(asked.get("tag")), fromScript<std::vector<int>>(asked.get("arr")));
});
static const OfferMember closed("close", &MobileOtherView::close);

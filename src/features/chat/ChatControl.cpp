#include "features/chat/ChatControl.h"

#include "base/maps.h"
#include "config/ServerConfig.h"
#include "features/chat/ChatUtil.h"
#include "features/chat/events.h"
#include "features/guild/events.h"
#include "features/guild/window/events.h"
#include "features/tasks/escort/events.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "login/TamselUtil.h"
#include "net/ScriptRows.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "world/entities/events.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/notices/messages.h"
#include "world/replication/events.h"

namespace {

// Refusals of what was said have texts of their own.
const Refusal speech(Silent, {joinChat, speechRefused, sayToWorld, sayToGuild, sayToTeam, sayPrivately, sayToCamp,
                              sayNearby, showItems, askShownItem});
const Refusal speechOfCamps(Never, {speakInCamp});
const Refusal redPackets(Silent, {guildPacketGiven, guildPacketTaken});

// By channel. The first one only collects what is said on the others.
constexpr int32_t SendCmd[] = {401000,       sayToWorld.id,   sayToGuild.id, sayToTeam.id,
                               sayNearby.id, sayPrivately.id, sayToCamp.id};
constexpr int32_t tooLow = -104, repeated = -103;

int32_t ownStamp() {
    const PlayerData& player = myself();
    return player.lvl * 1000 + player.vip * 10 + session<UserData>().line;
}

// -1 for none.
int32_t channelOf(int32_t reply) {
    const auto* command = std::ranges::find(SendCmd, reply - 500000);
    return command == std::end(SendCmd) ? -1 : static_cast<int32_t>(command - SendCmd);
}

ChatObjVO lineFrom(const Message& message, int32_t channel) {
    ChatObjVO line;
    line.type = channel;
    line.id = static_cast<int64_t>(static_cast<uint64_t>(static_cast<uint32_t>(message.head[3])) << 32 |
                                   static_cast<uint32_t>(message.head[2]));
    line.flag(message.head[4]);
    return line;
}

ChatObjVO packetLine(std::string markup) {
    ChatObjVO line;
    line.type = ChatObjVO::Guild;
    line.cont = std::move(markup);
    line.center = line.hongbao = true;
    return line;
}
ChatObjVO sendhongbao(const std::string& name, const std::string& amount, int32_t id) {
    Html text = Html::of(language(10167, Html(name).markup, amount));
    return packetLine(text + hrefAndU(language(10169), "hongbao," + std::to_string(id), "#00ff00"));
}
ChatObjVO getHongbaoOk(const std::string& opener, const std::string& owner, const std::string& amount) {
    return packetLine(language(10168, Html(opener).markup, Html(owner).markup, amount));
}

// Items that were shown, by the ids of the chat's server.
struct Flaunts : Owner {
    std::map<int32_t, std::shared_ptr<const DragVO>> known;
};

void nameSpeaker(ChatObjVO& line, const std::string& name, int32_t sex, int32_t faction) {
    line.sendName = name;
    line.sex = line.sendSex = sex;
    line.faction = faction;
    if (name == myself().nickname) {
        line.vip = myself().vip;
        line.lvl = myself().lvl;
    }
}

}  // namespace

ChatControl::ChatControl(IChat& view) : view_(view), chat_(ConnectionManager::getConnection("chat")) {
    chat_.con.connected.add(then(&ChatControl::connectServer));
    chat_.con.connectError.add(then(&ChatControl::connectError));
    chat_.reply(joinChat, *this, &ChatControl::entered);
    addEvent(Events::connectchat, [this] { doOnce(500, &ChatControl::initConnect); });
    listenToPlayers();
    listenToServer();
    listenToNotices();
    initConnect();
}

// What the chat's server must know of the player.
void ChatControl::listenToServer() {
    addEvent(Events::sceneenter, [this](int32_t scene) { chat_.con.Send(tellChatScene, scene); });
    addEvent(Events::playerlvlup, &ChatControl::tellLevel);
    addEvent(Events::change_tequanlvl, &ChatControl::tellLevel);
    addEvent(Events::team_userupdate, &ChatControl::tellTeam);
    addEvent(Events::s_familychange,
             [this] { chat_.con.Send(tellChatGuild, myself().familyId ? myself().familyName : ""); });
    addEvent(Events::s_rolechangename, [this] { chat_.con.Send(tellChatName, myself().nickname); });
}

void ChatControl::tellLevel() { chat_.con.Send(tellChatLevel, ChatLevel{1, myself().lvl, myself().tequanLvl}); }
void ChatControl::tellTeam() { chat_.con.Send(tellChatTeam, myself().teamname); }

void ChatControl::listenToPlayers() {
    addEvent(Events::startSendChat, [this](const ChatObjVO& line) {
        if (isHeard(line.type)) return sendChat(line);
        alertLanguage(linkLost);
        SendEvent(Events::send_isclickyabiao);
    });
    addEvent(Events::addchat, [this](const ChatObjVO& line) { view_.returnChat(line); });
    addEvent(Events::addallchat, [this](const std::string& markup) { view_.SendAll(markup); });
    addEvent(Events::flauntpro, [this](const Hooks::Item& item) {
        if (auto* shown = dynamic_cast<const PropsVO*>(item.get())) view_.Xuanyao(*shown);
    });
    addEvent(Events::s_flauntinfo, &ChatControl::showFlaunt);
    reply(Events::s_labadata, [this] { view_.SendChat(); });
    auto tellsWhy = [&](Incoming answer) {
        chat_.refused(answer, [this](const Message& refusal) { showRefusal(refusal.ErrorCode(), refusal.head[4]); });
    };
    tellsWhy(showItems);
    chat_.failed(showItems, [this](int32_t, const Asked<FlauntSpeech>& speech, const Asked<std::string>& typed) {
        view_.giveBack(typed, speech->items);
    });
    for (int64_t channel = ChatObjVO::World; channel < std::ssize(SendCmd); ++channel) {
        Incoming said(wire::answerTo(SendCmd[channel]));
        tellsWhy(said);
        if (channel == ChatObjVO::Private) {
            chat_.reply(said, *this, &ChatControl::whispered);
            chat_.failed(said, [this](int32_t code, const Asked<std::string>& partner, const Asked<std::string>& cont,
                                      const Asked<std::string>& typed) {
                notSaid(code, {.type = ChatObjVO::Private, .cont = cont, .otherName = partner}, typed);
            });
        } else {
            chat_.reply(said, *this, &ChatControl::spoken);
            chat_.failed(
                said, [this, channel](int32_t code, const Asked<std::string>& cont, const Asked<std::string>& typed) {
                    notSaid(code, {.type = static_cast<int32_t>(channel), .cont = cont}, typed);
                });
        }
    }
    // Who has called his guild for help may try again at once.
    chat_.refused(sayToGuild, [] { SendEvent(Events::send_isclickyabiao); });
    chat_.reply({unusedSpeech, mergedServersChanged}, [] {});
    chat_.refused(speechRefused, [this](const Message& answer) { refused(answer.ErrorCode(), answer.head[4]); });
    chat_.reply(showItems, *this, &ChatControl::flaunted);
    chat_.reply(askShownItem, *this, &ChatControl::flauntCame);
    reply(speakInCamp, *this, &ChatControl::campSpoken);
    reply(guildPacketGiven, *this, &ChatControl::redPacketSent);
    reply(guildPacketTaken, *this, &ChatControl::redPacketOpened);
}

// Only for who is in the game: after a lost link the new login asks again.
void ChatControl::initConnect() {
    if (con.IsConnect()) chat_.con.connect(ServerConfig::chatServer, ServerConfig::chatPort);
}

void ChatControl::connectServer() {
    const PlayerData& player = myself();
    Cell cell = session<MapData>().currPoint;
    chat_.con.Send(joinChat, ChatEnterGame{player.id, player.lvl, player.sceneId, static_cast<int16_t>(cell.x),
                                           static_cast<int16_t>(cell.y), player.gender, player.faction, player.nickname,
                                           "", player.familyId ? player.familyName : ""});
}

void ChatControl::connectError() {
    view_.returnLine(false);
    doOnce(3000, &ChatControl::initConnect);
}

// What he entered with lacks his privileges and his team, which a server that was left has forgotten.
void ChatControl::entered() {
    tellLevel();
    tellTeam();
    view_.returnLine(true);
    chat_.con.tellLost();
}

bool ChatControl::isHeard(int32_t channel) {
    bool isOfCamps = channel >= ChatObjVO::Camp;
    const Connection& link = isOfCamps ? ConnectionManager::getConnection() : ConnectionManager::getConnection("chat");
    return !TamselUtil::canTalk || link.IsConnect();
}

// The view shows a line when the server sends it back. Who may not chat sees it as if it had been sent.
void ChatControl::sendChat(const ChatObjVO& line, const std::string& typed) {
    if (!line.hasChannel()) return;
    if (!TamselUtil::canTalk) {
        ChatObjVO shown = line;
        nameSpeaker(shown, myself().nickname, myself().gender, myself().faction);
        return view_.returnChat(shown);
    }
    if (line.type >= ChatObjVO::Camp) return con.Send(speakInCamp, CampSpeech{line.type == ChatObjVO::Camp, line.cont});

    int32_t command = SendCmd[line.type];
    Writer body, aside;
    aside(typed);
    if (line.isisFlaunt) {
        FlauntSpeech speech{command, line.otherName, line.cont, {}};
        for (const ChatObjVO::Flaunt& item : line.Flauntarr) speech.items.push_back({item.cid, item.state});
        body(speech);
        command = showItems.id;
    } else if (line.type == ChatObjVO::Private) body(line.otherName, line.cont);
    else body(line.cont);
    chat_.con.Send(Message{{command, 0, 0, 0, ownStamp()}, body.bytes}, aside.bytes);
}

// What he has typed he may send again. What he has spoken goes once more when the link was lost with it.
void ChatControl::notSaid(int32_t code, ChatObjVO line, const std::string& typed) {
    if (!ChatUtil::voiceOf(line.cont)) view_.giveBack(typed, {});
    else if (!code) SendEvent(Events::spoken, line);
}

void ChatControl::spoken(const Message& message, const Spoken& said) {
    ChatObjVO line = lineFrom(message, channelOf(message.id()));
    nameSpeaker(line, said.sendName, said.sex, said.faction);
    line.cont = said.cont;
    if (!Hooks::isInBlacklist(line.sendName)) view_.returnChat(line);
}

void ChatControl::whispered(const Message& message, const Whispered& said) {
    ChatObjVO line = lineFrom(message, ChatObjVO::Private);
    nameSpeaker(line, said.sendName, said.sex, said.faction);
    line.otherName = said.otherName;
    line.cont = said.cont;
    if (!Hooks::isInBlacklist(line.sendName)) view_.returnChat(line);
}

void ChatControl::campSpoken(const CampSpoken& said) {
    ChatObjVO line;
    line.type = said.scope ? ChatObjVO::Camp : ChatObjVO::AllCamps;
    line.id = said.id;
    line.zhenIndex = ChatUtil::getZhenIndex(said.id);
    nameSpeaker(line, said.sendName, said.sex, 0);
    line.vip = said.vip;
    line.lvl = said.lvl;
    line.cont = said.cont;
    view_.returnChat(line);
}

// A channel may ask for a level, a VIP level, or both.
void ChatControl::showRefusal(int32_t code, int32_t needed) {
    if (code == repeated) return;
    if (code != tooLow) return AlertCode(code);
    int32_t level = needed / 1000, vip = needed % 1000 / 10;
    std::string text = level ? language(101930, level) : "";
    if (level && vip) text += language(101932);
    if (vip) text += "VIP" + std::to_string(vip);
    if (level || vip) text += language(101931);
    Alert(text);
}

void ChatControl::refused(int32_t code, int32_t needed) {
    if (code >= 0) return;
    if (code == tooLow) {
        showRefusal(code, needed);
        SendEvent(Events::send_isclickyabiao);
        return;
    }
    ChatObjVO line;
    line.cont = Html(language(code));
    view_.returnChat(line);
    AlertCode(code);
}

void ChatControl::flaunted(const Message& message, const FlauntSpoken& said) {
    int32_t channel = said.reply == wire::answerTo(sayToCamp) ? ChatObjVO::World : channelOf(said.reply);
    if (channel < 0) return;
    ChatObjVO line = lineFrom(message, channel);
    nameSpeaker(line, said.sendName, said.sex, said.faction);
    line.otherName = said.otherName;
    line.otherSex = said.otherSex;
    line.cont = said.cont;
    for (const ShownItemId& item : said.items) line.Flauntarr.push_back({item.id, item.cid, {}});
    line.isisFlaunt = !line.Flauntarr.empty();
    view_.returnChat(line);
}

// The server tells the state of a shown item once it is asked for.
void ChatControl::showFlaunt(int32_t id) {
    if (auto item = valueIn(session<Flaunts>().known, id)) return Hooks::showTips(item, false, "chat");
    chat_.con.Send(askShownItem, id);
}

void ChatControl::flauntCame(const ShownItem& came, Asked<int32_t> id) {
    auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(came.cid));
    if (!item) return;
    if (auto* forged = dynamic_cast<ForgedVO*>(item.get())) forged->fromString(came.state);
    session<Flaunts>().known[id] = item;
    Hooks::showTips(item, false, "chat");
}

void ChatControl::redPacketSent(const RedPacketSent& packet) {
    view_.returnChat(sendhongbao(packet.name, MoneyUtil::getMoneyStr(packet.value, MoneyUtil::Yuanbao), packet.id));
    SendEvent(Events::s_gengxinhongbao, packet);
}

void ChatControl::redPacketOpened(const RedPacketOpened& packet) {
    view_.returnChat(getHongbaoOk(packet.name1, packet.name, MoneyUtil::getMoneyStr(packet.value, MoneyUtil::Yuanbao)));
    SendEvent(Events::s_lingquhongbao, packet);
}

// For scripts.
static const Offer<sendhongbao, getHongbaoOk> packetLines("ChatUtil");
static const OfferAs talks[] = {
    {"ChatControl.sendChat", [](ChatObjVO line) { SendEvent(Events::startSendChat, line); }},
    {"ChatUtil.getFlauntVo", [](int32_t id) { return valueIn(session<Flaunts>().known, id); }},
    {"ChatUtil.AddflauntVo",
     [](int32_t id, std::shared_ptr<const DragVO> item) { session<Flaunts>().known[id] = item; }},
};
static const ScriptNews<> packetWaits("s_gethongbaoshan", guildPacketGiven,
                                      [] { return UIopenManager::isOpen("hanghui"); });

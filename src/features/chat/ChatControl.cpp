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

// When the server refuses a line, showRefusal() tells the player why.
const Refusal speech(Silent, {joinChat, speechRefused, sayToWorld, sayToGuild, sayToTeam, sayPrivately, sayToCamp,
                              sayNearby, showItems, askShownItem});
const Refusal speechOfCamps(Never, {speakInCamp});
const Refusal redPackets(Silent, {guildPacketGiven, guildPacketTaken});

// The command for each channel of ChatObjVO. Nobody can speak on the first channel.
constexpr int32_t SendCmd[] = {401000,       sayToWorld.id,   sayToGuild.id, sayToTeam.id,
                               sayNearby.id, sayPrivately.id, sayToCamp.id};

// The error codes for a player whose level is too low for the channel, and for a line that he repeats.
constexpr int32_t levelTooLow = -104, isRepeated = -103;

// The player's level, VIP level and line in one number. It is sent with all that he says.
int32_t ownStamp() {
    const PlayerData& player = myself();
    return player.lvl * 1000 + player.vip * 10 + session<UserData>().line;
}

// The channel to whose command this answer belongs, or -1.
int32_t channelOf(int32_t answer) {
    auto isAnswered = [=](int32_t command) { return wire::answerTo(command) == answer; };
    const auto* command = std::ranges::find_if(SendCmd, isAnswered);
    return command == std::end(SendCmd) ? -1 : static_cast<int32_t>(command - SendCmd);
}

// Begins a line with the speaker's id, level and VIP level, which are in the head of the message.
ChatObjVO lineFrom(const Message& message, int32_t channel) {
    ChatObjVO line;
    line.type = channel;
    auto lowHalf = static_cast<uint32_t>(message.head[2]), highHalf = static_cast<uint32_t>(message.head[3]);
    line.id = static_cast<int64_t>(uint64_t{highHalf} << 32 | lowHalf);
    line.flag(message.head[4]);
    return line;
}

// The lines that announce a red packet of the guild, and a share that a member has taken.
ChatObjVO packetLine(std::string markup) {
    ChatObjVO line;
    line.type = ChatObjVO::Guild;
    line.cont = std::move(markup);
    line.center = line.hongbao = true;
    return line;
}
ChatObjVO sendhongbao(const std::string& giver, const std::string& amount, int32_t id) {
    constexpr int32_t packetGiven = 10167, tapToTake = 10169;
    Html text = Html::of(language(packetGiven, Html(giver).markup, amount));
    return packetLine(text + hrefAndU(language(tapToTake), "hongbao," + std::to_string(id), "#00ff00"));
}
ChatObjVO getHongbaoOk(const std::string& taker, const std::string& giver, const std::string& amount) {
    constexpr int32_t shareTaken = 10168;
    return packetLine(language(shareTaken, Html(taker).markup, Html(giver).markup, amount));
}

// The items that players have shown in the chat, by their ids at the chat server.
struct Flaunts : Owner {
    std::map<int32_t, std::shared_ptr<const DragVO>> known;
};

void setSpeaker(ChatObjVO& line, const std::string& name, int32_t sex, int32_t faction) {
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
    chat_.con.connected.add(then(&ChatControl::join));
    chat_.con.connectError.add(then(&ChatControl::retryConnect));
    chat_.reply(joinChat, *this, &ChatControl::joined);
    addEvent(Events::connectchat, [this] { doOnce(500, &ChatControl::initConnect); });
    listenToGame();
    listenToChannels();
    listenToOthers();
    reportPlayer();
    listenToNotices();
    initConnect();
}

// Reports changes of the player to the chat server, which decides by them who hears whom.
void ChatControl::reportPlayer() {
    addEvent(Events::sceneenter, [this](int32_t scene) { chat_.con.Send(tellChatScene, scene); });
    addEvent(Events::playerlvlup, &ChatControl::sendLevel);
    addEvent(Events::change_tequanlvl, &ChatControl::sendLevel);
    addEvent(Events::team_userupdate, &ChatControl::sendTeam);
    addEvent(Events::s_familychange,
             [this] { chat_.con.Send(tellChatGuild, myself().familyId ? myself().familyName : ""); });
    addEvent(Events::s_rolechangename, [this] { chat_.con.Send(tellChatName, myself().nickname); });
}

void ChatControl::sendLevel() { chat_.con.Send(tellChatLevel, ChatLevel{1, myself().lvl, myself().tequanLvl}); }
void ChatControl::sendTeam() { chat_.con.Send(tellChatTeam, myself().teamname); }

// Listens to the events with which other parts of the game send a message or show something in the chat.
void ChatControl::listenToGame() {
    addEvent(Events::startSendChat, [this](const ChatObjVO& line) {
        if (isHeard(line.type)) return sendChat(line);
        alertLanguage(linkLost);
        SendEvent(Events::send_isclickyabiao);  // the button for calls for help takes a tap again
    });
    addEvent(Events::addchat, [this](const ChatObjVO& line) { view_.returnChat(line); });
    addEvent(Events::addallchat, [this](const std::string& markup) { view_.SendAll(markup); });
    addEvent(Events::flauntpro, [this](const Hooks::Item& item) {
        if (auto* shown = dynamic_cast<const PropsVO*>(item.get())) view_.Xuanyao(*shown);  // adds it to the message
    });
    addEvent(Events::s_flauntinfo, &ChatControl::showItemTip);
    reply(Events::s_labadata, [this] { view_.SendChat(); });  // the player has used a loudspeaker
}

// Listens on all channels. The answer to the command of a channel is either a line of any player, or the news that a
// line of the player himself was refused or lost.
void ChatControl::listenToChannels() {
    for (int32_t channel = ChatObjVO::World; channel < std::ssize(SendCmd); ++channel) {
        Incoming said(wire::answerTo(SendCmd[channel]));
        tellReasonOf(said);
        if (channel == ChatObjVO::Private) listenToPrivate(said);
        else listenToChannel(said, channel);
    }
    tellReasonOf(showItems);
    chat_.failed(showItems, [this](int32_t, const Asked<FlauntSpeech>& speech, const Asked<std::string>& typed) {
        view_.giveBack(typed, speech->items);
    });
}

void ChatControl::listenToChannel(Incoming said, int64_t channel) {
    chat_.reply(said, *this, &ChatControl::showSpoken);
    chat_.failed(said, [this, channel](int32_t code, const Asked<std::string>& text, const Asked<std::string>& typed) {
        handleLostLine(code, {.type = static_cast<int32_t>(channel), .cont = text}, typed);
    });
}

void ChatControl::listenToPrivate(Incoming said) {
    chat_.reply(said, *this, &ChatControl::showWhispered);
    chat_.failed(said, [this](int32_t code, const Asked<std::string>& partner, const Asked<std::string>& text,
                              const Asked<std::string>& typed) {
        handleLostLine(code, {.type = ChatObjVO::Private, .cont = text, .otherName = partner}, typed);
    });
}

void ChatControl::tellReasonOf(Incoming answer) {
    chat_.refused(answer, [this](const Message& refusal) { showRefusal(refusal.ErrorCode(), refusal.head[4]); });
}

void ChatControl::listenToOthers() {
    // If the call for help to the guild was refused, its button takes a tap again at once.
    chat_.refused(sayToGuild, [] { SendEvent(Events::send_isclickyabiao); });
    chat_.reply({unusedSpeech, mergedServersChanged}, [] {});
    chat_.refused(speechRefused,
                  [this](const Message& answer) { showRefusedSpeech(answer.ErrorCode(), answer.head[4]); });
    chat_.reply(showItems, *this, &ChatControl::showLineWithItems);
    chat_.reply(askShownItem, *this, &ChatControl::keepShownItem);
    reply(speakInCamp, *this, &ChatControl::showCampSpoken);
    reply(guildPacketGiven, *this, &ChatControl::showPacketGiven);
    reply(guildPacketTaken, *this, &ChatControl::showPacketTaken);
}

// Connects to the chat server if the player is in the game. If the game server is lost too, its new login raises
// `connectchat`, and this is called again.
void ChatControl::initConnect() {
    if (con.IsConnect()) chat_.con.connect(ServerConfig::chatServer, ServerConfig::chatPort);
}

void ChatControl::join() {
    const PlayerData& player = myself();
    Cell cell = session<MapData>().currPoint;
    chat_.con.Send(joinChat, ChatEnterGame{player.id, player.lvl, player.sceneId, static_cast<int16_t>(cell.x),
                                           static_cast<int16_t>(cell.y), player.gender, player.faction, player.nickname,
                                           "", player.familyId ? player.familyName : ""});
}

void ChatControl::retryConnect() {
    view_.returnLine(false);
    doOnce(3000, &ChatControl::initConnect);
}

// Sends what joinChat doesn't contain: the player's privilege and his team. The server has forgotten them if the
// connection was lost.
void ChatControl::joined() {
    sendLevel();
    sendTeam();
    view_.returnLine(true);
    chat_.con.tellLost();
}

bool ChatControl::isHeard(int32_t channel) {
    if (!TamselUtil::canTalk) return true;         // sendChat() only shows the line
    bool isForCamps = channel >= ChatObjVO::Camp;  // the game server passes on what is said to camps
    const Connection& server =
        isForCamps ? ConnectionManager::getConnection() : ConnectionManager::getConnection("chat");
    return server.IsConnect();
}

// The window shows the line when the server sends it back. A player who is banned from the chat isn't told: his lines
// are shown to him, but not sent.
void ChatControl::sendChat(const ChatObjVO& line, const std::string& typed) {
    if (!line.hasChannel()) return;
    if (!TamselUtil::canTalk) {
        ChatObjVO shown = line;
        setSpeaker(shown, myself().nickname, myself().gender, myself().faction);
        return view_.returnChat(shown);
    }
    if (line.type >= ChatObjVO::Camp) con.Send(speakInCamp, CampSpeech{line.type == ChatObjVO::Camp, line.cont});
    else sendToChatServer(line, typed);
}

// The body of the command depends on the channel, and on whether the line shows items. `typed` isn't sent: the
// connection keeps it, and returns it together with the answer.
void ChatControl::sendToChatServer(const ChatObjVO& line, const std::string& typed) {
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

// A line of the player wasn't sent. He gets a typed one back into the input. A voice message is sent again if only the
// connection was lost; then the code is 0.
void ChatControl::handleLostLine(int32_t code, const ChatObjVO& line, const std::string& typed) {
    bool isVoice = ChatUtil::voiceOf(line.cont).has_value();
    if (!isVoice) view_.giveBack(typed, {});
    else if (code == 0) SendEvent(Events::spoken, line);
}

void ChatControl::showSpoken(const Message& message, const Spoken& said) {
    ChatObjVO line = lineFrom(message, channelOf(message.id()));
    setSpeaker(line, said.sendName, said.sex, said.faction);
    line.cont = said.cont;
    if (!Hooks::isInBlacklist(line.sendName)) view_.returnChat(line);
}

void ChatControl::showWhispered(const Message& message, const Whispered& said) {
    ChatObjVO line = lineFrom(message, ChatObjVO::Private);
    setSpeaker(line, said.sendName, said.sex, said.faction);
    line.otherName = said.otherName;
    line.cont = said.cont;
    if (!Hooks::isInBlacklist(line.sendName)) view_.returnChat(line);
}

void ChatControl::showCampSpoken(const CampSpoken& said) {
    ChatObjVO line;
    line.type = said.scope ? ChatObjVO::Camp : ChatObjVO::AllCamps;
    line.id = said.id;
    line.zhenIndex = ChatUtil::getZhenIndex(said.id);
    setSpeaker(line, said.sendName, said.sex, 0);
    line.vip = said.vip;
    line.lvl = said.lvl;
    line.cont = said.cont;
    view_.returnChat(line);
}

// Tells the player why he can't speak on a channel. A channel can require a level, a VIP level, or both. `needed` has
// them in one number, like ownStamp().
void ChatControl::showRefusal(int32_t code, int32_t needed) {
    constexpr int32_t reachLevel = 101930, toSpeakHere = 101931, andReach = 101932;  // texts
    if (code == isRepeated) return;
    if (code != levelTooLow) return AlertCode(code);
    int32_t level = needed / 1000, vip = needed % 1000 / 10;
    std::string text = level ? language(reachLevel, level) : "";
    if (level && vip) text += language(andReach);
    if (vip) text += "VIP" + std::to_string(vip);
    if (level || vip) text += language(toSpeakHere);
    Alert(text);
}

void ChatControl::showRefusedSpeech(int32_t code, int32_t needed) {
    if (code >= 0) return;
    if (code == levelTooLow) {
        showRefusal(code, needed);
        SendEvent(Events::send_isclickyabiao);
        return;
    }
    ChatObjVO line;
    line.cont = Html(language(code));
    view_.returnChat(line);
    AlertCode(code);
}

void ChatControl::showLineWithItems(const Message& message, const FlauntSpoken& said) {
    int32_t channel = said.reply == wire::answerTo(sayToCamp) ? ChatObjVO::World : channelOf(said.reply);
    if (channel < 0) return;
    ChatObjVO line = lineFrom(message, channel);
    setSpeaker(line, said.sendName, said.sex, said.faction);
    line.otherName = said.otherName;
    line.otherSex = said.otherSex;
    line.cont = said.cont;
    for (const ShownItemId& item : said.items) line.Flauntarr.push_back({item.id, item.cid, {}});
    line.isisFlaunt = !line.Flauntarr.empty();
    view_.returnChat(line);
}

// Shows the tip of an item from a line. Its properties are requested from the server when the player taps it for the
// first time.
void ChatControl::showItemTip(int32_t id) {
    if (auto item = valueIn(session<Flaunts>().known, id)) return Hooks::showTips(item, false, "chat");
    chat_.con.Send(askShownItem, id);
}

void ChatControl::keepShownItem(const ShownItem& received, Asked<int32_t> id) {
    auto item = std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(received.cid));
    if (!item) return;
    if (auto* forged = dynamic_cast<ForgedVO*>(item.get())) forged->fromString(received.state);
    session<Flaunts>().known[id] = item;
    Hooks::showTips(item, false, "chat");
}

void ChatControl::showPacketGiven(const RedPacketSent& packet) {
    view_.returnChat(sendhongbao(packet.name, MoneyUtil::getMoneyStr(packet.value, MoneyUtil::Yuanbao), packet.id));
    SendEvent(Events::s_gengxinhongbao, packet);
}

void ChatControl::showPacketTaken(const RedPacketOpened& packet) {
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

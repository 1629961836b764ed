#include "base/clock.h"
#include "base/lists.h"
#include "base/text.h"
#include "features/chat/AutoPlayRecordView.h"
#include "features/chat/ChatBiaoQing.h"
#include "features/chat/ChatControl.h"
#include "features/chat/ChatPanel.h"
#include "features/chat/ChatUtil.h"
#include "features/chat/ChatVoice.h"
#include "features/chat/events.h"
#include "features/chat/Speaking.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/events.h"
#include "gamedata/FilterText.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "liaotian_siliao_listUI.h"
#include "liaotianUI.h"
#include "net/ScriptRows.h"
#include "screens/GMControl.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/UserGNControl.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "velm/OfferRow.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"
#include "world/map/MapData.h"
#include "world/notices/events.h"
#include "world/replication/updates.h"

#include <deque>

namespace {

constexpr int tabCount = 8;       // one for each channel
constexpr int mostTyped = 50;     // the length of a message, in characters
constexpr int mostForItems = 40;  // an item can only be added to a message that is shorter
constexpr int mostWaiting = 61;   // lines that are kept for a tab which isn't shown
// Between two messages there must be a pause. If the player sends the next one much too fast, he is told so.
constexpr double pause = 1000, muchTooFast = 300;  // milliseconds

constexpr int teamPrompt = 30, privatePrompt = 2;  // the buttons on the main screen for unread messages

namespace ChatTexts {
constexpr int32_t tooSoon = -102, notInTeam = -1906, connectedAgain = 10189, notInGuild = 101925,
                  choosePartner = 101922, placeIsSecret = 50090;
}

// A player with whom the player exchanges private messages.
struct Partner {
    std::string name;
    int64_t id = 0;  // 0 until the partner has said something
};

// A row in the menu of partners, with a button to remove the partner.
struct SiLiaoNameView : liaotian_siliao_listUI {
    ChatObjVO partner;
    SiLiaoNameView() {
        click(nameButton, [this] { SendEvent(Events::CHANGESILIAOINDEX, partner); });
        click(removeButton, [this] { SendEvent(Events::REMOVESILIAO, partner); });
    }
    void dataSource(const Partner& shown) {
        partner.id = shown.id;
        partner.sendName = shown.name;
        nameButton.label(shown.name);
    }
};

// The chat window of the game, with a tab for each channel.
class MobileChatView : public liaotianUI, IChat {
public:
    MobileChatView();
    void show() override;
    void close(const std::string& type) override;
    void removedFromStage() override;
    void renamed(int64_t id, const std::string& name);
    bool isPrivate() const { return tabs_.index() == ChatObjVO::Private; }
    bool isTeam() const { return tabs_.index() == ChatObjVO::Team; }
    void addSiLiaoDataByname(const ScriptValue& partner);
    void selectSiLiao() { tabs_.setindex(ChatObjVO::Private, true); }
    void returnChat(const ChatObjVO& line) override;
    void SendAll(const std::string& markup) override;
    void SendChat() override;
    void returnLine(bool connected) override;
    void choosePartner(const std::string& name);
    void removePartner(const std::string& name);
    void deleteChatByName(const std::string& name);
    bool refuses(int channel);
    void SendFaster() { warn(ChatTexts::tooSoon, selectedChannel()); }

private:
    void addTabs();
    void showTab(int tab);
    // The channel on which the player writes. The first tab shows all channels; what he writes there goes to the world.
    int selectedChannel() const { return tabs_.index() > 0 ? tabs_.index() : int{ChatObjVO::World}; }

    void Xuanyao(const PropsVO& item) override;
    void removeErasedItems();
    void notifyOthers(const ChatObjVO& line);
    void keepPartner(const ChatObjVO& line);
    void addLine(int tab, const ChatText::Line& line);
    void showWaiting(int tab);

    void giveBack(const std::string& typed, const std::vector<ShownItem>& items) override;
    bool mustWait(int channel);
    ChatObjVO makeLine(int channel);
    void showText(const std::string& markup, int tab);
    void warn(int32_t text, int tab);

    void addPartner(const std::string& name, int64_t id = 0);
    void showPartners();

    void shareplace();
    void showFaces();

    int32_t voiceChannel() const;
    void pressVoice();
    void sendVoice();

    TabPane& tabs_ = addOver<TabPane>(linesBox, then(&MobileChatView::showTab));
    std::array<ChatPanel*, tabCount> panes_{};
    // The lines that have arrived while the tab wasn't shown. It creates their components when the player opens it.
    std::array<std::deque<ChatText::Line>, tabCount> waiting_;

    std::vector<Partner> partners_;
    std::string partner_;                   // the one to whom the player writes; empty if none is chosen
    std::vector<ChatObjVO::Flaunt> items_;  // the items in the message that the player is writing
    // The place that the player shares in his message: as text in the input, and as markup in the line that is sent.
    std::string placeName_, placeMarkup_;
    double lastSent_ = -pause * 10;
    std::deque<ChatObjVO> voiceMessages_;  // that are stored, but not sent yet
    // The panel with faces and items opens beside the chat, so that the player can go on typing.
    Sheet<ChatBiaoQing>& faces_ = add<Sheet<ChatBiaoQing>>(makeObject<ChatBiaoQing>, false);
    const std::shared_ptr<AutoPlayRecordView> autoPlay_ = makeObject<AutoPlayRecordView>();
    ChatControl control_{*this};
};

MobileChatView::MobileChatView() {
    popupCenter(false);
    uirect = Rectangle{0, 0, width(), height()};
    addTabs();
    messageInput.text("");
    messageInput.maxChars(mostTyped);
    showIf(false, partnersMenu, partnerButton, partnerLabel);
    addChild(partnersMenu);  // again, so that it lies above the lines
    click(sendButton, &MobileChatView::SendChat);
    messageInput.enterHandler(then(&MobileChatView::SendChat));
    click(partnerButton, [this] { showIf(!partnersMenu.visible(), partnersMenu); });
    click(placeButton, &MobileChatView::shareplace);
    click(facesButton, &MobileChatView::showFaces);
    click(autoPlayButton, [this] {
        autoPlay_->setPosition(autoPlayButton.x(), autoPlayButton.y() - autoPlay_->height() - 6);
        addChild(autoPlay_);
    });
    listen(voiceButton, UIEvent::mouseDown, &MobileChatView::pressVoice);
    listen(voiceButton, UIEvent::mouseUp, [] { session<Speaking>().release(); });
    listen(voiceButton, UIEvent::rollOut, [] { session<Speaking>().leave(); });
    follow(*this, [] { return session<Speaking>().isSending(); }).tell([this](bool isSending) {
        voiceButton.disabled(isSending);
    });
    follow(*this, &ChatUtil::isShowZhen).tell([this](bool hasCamps) {
        showIf(hasCamps, campTab, allCampsTab);
        if (!hasCamps && tabs_.index() >= ChatObjVO::Camp) tabs_.setindex(0, true);
    });
    addEvent(Events::CHANGESILIAOINDEX, [this](const ChatObjVO& partner) { choosePartner(partner.sendName); });
    addEvent(Events::REMOVESILIAO, [this](const ChatObjVO& partner) { removePartner(partner.sendName); });

    // The listeners of `control_` are called while the window is hidden, too.
    control_.addEvent(Events::addprivatechat, [this](const ChatObjVO& line) { keepPartner(line); });
    control_.addEvent(Events::deleteChatByName, [this](const std::string& name) { deleteChatByName(name); });
    control_.addEvent(Events::chat_btnyinevent, [this](const std::string& action) {
        if (action == "mouseDown") pressVoice();
        else if (action == "mouseUp") session<Speaking>().release();
        else session<Speaking>().leave();
    });
    control_.addEvent(Events::spoken, [this](const ChatObjVO& message) {
        voiceMessages_.push_back(message);
        sendVoice();
    });
}

void MobileChatView::addTabs() {
    UIButton* buttons[] = {&allTab, &worldTab, &guildTab, &teamTab, &nearTab, &privateTab, &campTab, &allCampsTab};
    for (int i = 0; i < tabCount; ++i) {
        double partnerHeight = i == ChatObjVO::Private ? 60 : 0;  // for the button with the partner's name
        panes_[i] = &add<ChatPanel>(linesBox.width(), linesBox.height() - partnerHeight);
        tabs_.additem(*buttons[i], *panes_[i]);
    }
    tabs_.setindex(0);
}

// Opens the chat window. The caller can say in `tag` what the window shows: the number of a tab, or the player to whom
// the message goes, as his name or as a script's object.
void MobileChatView::show() {
    UIopenManager::closeDialog("hanghui");
    closeOther = false;
    liaotianUI::show();
    Tween::stop(*this);
    setPosition(UILayout::getOff(), StageObj::stageHeight() - height());

    int tab = std::max(tabs_.index(), 0);
    if (index == ChatObjVO::Private || index == ChatObjVO::Team) tab = index;  // the tab that UIopenManager was given
    if (auto* requestedTab = std::any_cast<int>(&tag); requestedTab && *requestedTab) tab = *requestedTab;
    if (auto* name = std::any_cast<std::string>(&tag)) {
        choosePartner(*name);
        tab = ChatObjVO::Private;
    }
    if (auto* partner = std::any_cast<ScriptValue>(&tag)) {
        addSiLiaoDataByname(*partner);
        tab = ChatObjVO::Private;
    }
    tag.reset();
    tabs_.setindex(tab, true);
}

// When the player closes the window, it slides away to the left.
void MobileChatView::close(const std::string& type) {
    if (type == "close" && isPopup())
        Tween::to(*this, 0.5, {.x = -width() - UILayout::getOff()}, then([this] { liaotianUI::close("close"); }));
    else liaotianUI::close(type);
}

void MobileChatView::showTab(int tab) {
    if (tab < 0) return;
    if (tab == ChatObjVO::Team) SendEvent(Events::guanzhutishi, teamPrompt);
    if (tab == ChatObjVO::Private) SendEvent(Events::guanzhutishi, privatePrompt);
    showWaiting(tab);
    showIf(tab == ChatObjVO::Private && !partner_.empty(), partnerButton, partnerLabel);
    showIf(false, partnersMenu);
}

// Shows a line that has arrived: on the main screen, and in the tabs of the window.
void MobileChatView::returnChat(const ChatObjVO& line) {
    SendEvent(Events::MobileZhuKongChat, line);
    notifyOthers(line);
    auto voice = ChatUtil::voiceOf(line.cont);
    if (voice && AutoPlayRecordView::autoPlays(line.type)) session<ChatVoice>().play(voice->url);
    if (!line.hasChannel()) return;

    // The first tab shows the lines of most channels. Private messages are only added there while the window is open.
    auto shared = std::make_shared<const ChatObjVO>(line);
    int lastChannelInAll = isPopup() ? ChatObjVO::Private : ChatObjVO::Near;
    addLine(line.type, shared);
    if (line.type > 0 && line.type <= lastChannelInAll) addLine(0, shared);
}

void MobileChatView::addLine(int tab, const ChatText::Line& line) {
    waiting_[tab].push_back(line);
    if (waiting_[tab].size() > mostWaiting) waiting_[tab].pop_front();
    if (isPopup()) showWaiting(tab);
}

void MobileChatView::showWaiting(int tab) {
    for (const ChatText::Line& line : std::exchange(waiting_[tab], {})) panes_[tab]->appendMessage(line);
}

// Shows a button on the main screen for an unread message of the team, and passes on lines of the guild and private
// messages.
void MobileChatView::notifyOthers(const ChatObjVO& line) {
    bool isOwn = line.sendName == myself().nickname;
    bool isTeamShown = isPopup() && (isTeam() || tabs_.index() == 0);
    if (line.type == ChatObjVO::Team && !isOwn && !isTeamShown) SendEvent(Events::zhutishi, teamPrompt);
    if (line.type == ChatObjVO::Guild && UIopenManager::getDiaog("hanghui")) SendEvent(Events::sendtoFamliyChat, line);
    if (line.type == ChatObjVO::Private && !isOwn) SendEvent(Events::addprivatechat, line);
}

// A private message has arrived: its sender becomes a partner. If the player doesn't see his private messages now, a
// button on the main screen tells him.
void MobileChatView::keepPartner(const ChatObjVO& line) {
    addPartner(line.sendName, line.id);
    bool isRead = isPopup() && isPrivate();
    if (!isRead) SendEvent(Events::zhutishi, privatePrompt, line);
}

void MobileChatView::SendAll(const std::string& markup) { showText(markup, 0); }

// Shows a text of the game itself in the first tab and in another one.
void MobileChatView::showText(const std::string& markup, int tab) {
    auto line = std::make_shared<ChatObjVO>();
    line->cont = markup;
    addLine(0, line);
    if (tab > 0) addLine(tab, line);
}

// The text that the connection is back is also shown in the selected tab, where the player may have read that it was
// lost.
void MobileChatView::returnLine(bool connected) {
    int32_t text = connected ? ChatTexts::connectedAgain : ChatControl::linkLost;
    showText(colored("#00ff00", language(text)), connected ? tabs_.index() : 0);
}

void MobileChatView::warn(int32_t text, int tab) { showText(colored("#ff0000", language(text)), tab); }

// Sends the message that the player has typed. A text that begins with "@" is a command for testers: it is carried out
// by GMControl, and isn't sent as a message.
void MobileChatView::SendChat() {
    std::string typed = messageInput.text();
    bool isCommand = typed.starts_with("@");
    if (isCommand && session<GMControl>().Cheek(typed, true)) return messageInput.text("");
    int channel = selectedChannel();
    if (refuses(channel) || FilterText::getFilterStr(typed).empty()) return;
    if (isCommand) {
        session<GMControl>().Cheek(typed, false);
        return messageInput.text("");
    }
    if (mustWait(channel)) return;
    control_.sendChat(makeLine(channel), typed);
    messageInput.text("");
    items_.clear();
}

// If the player has begun another message in the meantime, he keeps that one.
void MobileChatView::giveBack(const std::string& typed, const std::vector<ShownItem>& items) {
    if (!messageInput.text().empty()) return;
    messageInput.text(typed);
    for (const ShownItem& item : items) items_.push_back({0, item.cid, item.state});
}

// Whether the player can't speak on this channel. Then the chat tells him why.
bool MobileChatView::refuses(int channel) {
    if (UserGNControl::refusesSpeech()) return true;
    int32_t reason = 0;
    if (channel == ChatObjVO::Guild && !myself().familyId) reason = ChatTexts::notInGuild;
    if (channel == ChatObjVO::Team && myself().teamKind <= 0) reason = ChatTexts::notInTeam;
    if (channel == ChatObjVO::Private && partner_.empty()) reason = ChatTexts::choosePartner;
    if (reason) warn(reason, channel);
    return reason != 0;
}

// Whether a message can't be sent now, because the connection is lost or the last message was sent less than a second
// ago. Otherwise the next pause begins.
bool MobileChatView::mustWait(int channel) {
    if (!control_.isHeard(channel)) {
        warn(ChatControl::linkLost, channel);
        return true;
    }
    double sinceLast = CacheTimer::time - lastSent_;
    if (sinceLast < muchTooFast) warn(ChatTexts::tooSoon, channel);
    if (sinceLast < pause) return true;
    lastSent_ = CacheTimer::time;
    return false;
}

// Makes a line of the message in the input, with the items and the place that the player shares.
ChatObjVO MobileChatView::makeLine(int channel) {
    removeErasedItems();
    ChatObjVO line;
    line.type = channel;
    line.id = myself().id;
    line.sendName = myself().nickname;
    line.otherName = channel == ChatObjVO::Private ? partner_ : "";
    line.isisFlaunt = !items_.empty();
    line.Flauntarr = items_;

    std::string typed = messageInput.text();
    size_t place = placeMarkup_.empty() ? typed.npos : typed.find(placeName_);
    if (place == typed.npos) line.cont = FilterText::getFilterStr(typed);
    else {
        std::string before = typed.substr(0, place), after = typed.substr(place + placeName_.size());
        line.cont = FilterText::getFilterStr(before) + placeMarkup_ + FilterText::getFilterStr(after);
    }
    return line;
}

// Removes items whose names the player has deleted from the message. Otherwise the name of another item with the same
// name would become a link to them.
void MobileChatView::removeErasedItems() {
    std::string typed = messageInput.text();
    drop(items_, [&](const ChatObjVO::Flaunt& item) {
        std::string name = "[" + table("item")[item.cid].s("name") + "]";
        size_t at = typed.find(name);
        bool isErased = at == typed.npos;
        if (!isErased) typed.replace(at, name.size(), " ");  // each name in the text belongs to one item
        return isErased;
    });
}

void MobileChatView::Xuanyao(const PropsVO& item) {
    if (characters(messageInput.text()).size() >= mostForItems) return;
    removeErasedItems();
    items_.push_back({0, item.cid, item.toString()});
    messageInput.text(messageInput.text() + "[" + item.name + "]");
}

// Adds the player's present place to the message.
void MobileChatView::shareplace() {
    int32_t scene = myself().sceneId;
    if (scene == MAP_TOLVEK_B) return alertLanguage(ChatTexts::placeIsSecret);
    Cell cell = session<MapData>().currPoint;
    placeName_ = ChatUtil::placeName(scene, cell.x, cell.y);
    placeMarkup_ = ChatUtil::dingWeiStr(scene, cell.x, cell.y);
    messageInput.text(messageInput.text() + placeName_);
}

void MobileChatView::showFaces() {
    ChatBiaoQing* faces = faces_.turn();
    if (!faces) return;
    faces_.setPosition(width() + 10, height() - faces->height() - 10);
    faces->setText(&messageInput);
    faces->showFaces();
}

// Deletes all lines of a player, who was banned from the chat.
void MobileChatView::deleteChatByName(const std::string& name) {
    for (auto& lines : waiting_)
        std::erase_if(lines, [&](const ChatText::Line& line) { return line->sendName == name; });
    for (int tab = 0; tab <= ChatObjVO::Private; ++tab) panes_[tab]->DeleteByName(name);
}

// Adds a partner for private messages. If his id is known already, he may have changed his name, which is then updated.
void MobileChatView::addPartner(const std::string& name, int64_t id) {
    if (name.empty() || name == myself().nickname) return;
    Partner* known = id ? findIn(partners_, id, &Partner::id) : nullptr;
    if (!known) known = findIn(partners_, name, &Partner::name);
    if (!known) known = &partners_.emplace_back();
    if (id) known->id = id;
    if (known->name == name) return;
    if (partner_ == known->name) partner_ = name;
    known->name = name;
    showPartners();
}

void MobileChatView::renamed(int64_t id, const std::string& name) {
    if (findIn(partners_, id, &Partner::id)) addPartner(name, id);
}

void MobileChatView::choosePartner(const std::string& name) {
    partner_ = name;
    addPartner(name);
    showPartners();
}

// Scripts pass the record of a player or of a line. Depending on the record, the name is in another field.
void MobileChatView::addSiLiaoDataByname(const ScriptValue& partner) {
    for (const char* field : {"sendName", "name", "nickname"}) {
        ScriptValue name = partner.get(field);
        if (!name.isText() || name.text().empty()) continue;
        choosePartner(name.text());
        return selectSiLiao();
    }
}

void MobileChatView::removePartner(const std::string& name) {
    std::erase_if(partners_, [&](const Partner& partner) { return partner.name == name; });
    if (partner_ == name) partner_ = partners_.empty() ? "" : partners_[0].name;
    showPartners();
}

void MobileChatView::showPartners() {
    partnerLabel.text(partner_);
    partnersMenu.partnerList.array<SiLiaoNameView>(partners_);
    showIf(tabs_.index() == ChatObjVO::Private && !partner_.empty(), partnerButton, partnerLabel);
    showIf(false, partnersMenu);
}

// If the player is speaking, his voice message ends here, because the button can't be released any more.
void MobileChatView::removedFromStage() {
    session<Speaking>().release();
    autoPlay_->removeSelf();
}

int32_t MobileChatView::voiceChannel() const {
    int32_t channelOfScript = session<Speaking>().isHangHui;
    return channelOfScript ? channelOfScript : selectedChannel();
}

void MobileChatView::pressVoice() { session<Speaking>().press(voiceChannel(), partner_); }

// Sends the next voice message. It isn't refused like a typed one, because the player can't easily repeat it: it waits
// until the connection is back and the pause after the last message is over.
void MobileChatView::sendVoice() {
    if (voiceMessages_.empty()) return;
    doOnce(200, &MobileChatView::sendVoice);
    bool isPauseOver = CacheTimer::time - lastSent_ >= pause;
    if (!ChatControl::isHeard(voiceMessages_.front().type) || !isPauseOver) return;
    ChatObjVO message = std::move(voiceMessages_.front());
    voiceMessages_.pop_front();
    if (!Speaking::checkChannel(message.type)) return;
    lastSent_ = CacheTimer::time;

    ChatObjVO line = makeLine(message.type);  // without the text and the items in the input
    line.cont = message.cont;
    if (message.type == ChatObjVO::Private) line.otherName = message.otherName;  // `partner_` may be another one by now
    line.isisFlaunt = false;
    line.Flauntarr.clear();
    control_.sendChat(line);
    if (message.type == ChatObjVO::World) ChatUtil::setLiaoTime(message.type);
}

const Registered<MobileChatView> chat("mobileChat");
// The server reports that a player has changed his name.
constexpr int32_t nameChanged = 3;
const OnInfo newName(nameChanged, [](int64_t id, const std::string& name) {
    if (auto* window = dynamic_cast<MobileChatView*>(UIopenManager::getDiaog("mobileChat"))) window->renamed(id, name);
});

// For scripts.
static const Offer<&MobileChatView::isPrivate, &MobileChatView::isTeam, &MobileChatView::addSiLiaoDataByname,
                   &MobileChatView::selectSiLiao, &MobileChatView::returnChat, &MobileChatView::SendAll,
                   &MobileChatView::SendChat, &MobileChatView::returnLine, &MobileChatView::deleteChatByName,
                   &MobileChatView::SendFaster>
    functions;
template <ChatObjVO::Channel channel> static bool refuses(MobileChatView& window) { return window.refuses(channel); }
static const OfferRow<SiLiaoNameView> partnerRow([](const Value& record) {
    return Partner{record.s("sendName"), static_cast<int64_t>(record.d("id"))};
});
static const OfferMember partners[] = {
    {"addTalk", [](MobileChatView&, ChatObjVO line) { SendEvent(Events::addprivatechat, line); }},
    {"ischangeListIndex", [](MobileChatView& window, ChatObjVO partner) { window.choosePartner(partner.sendName); }},
    {"isshanchu", [](MobileChatView& window, ChatObjVO partner) { window.removePartner(partner.sendName); }},
    {"sendSiLiao", refuses<ChatObjVO::Private>},
    {"SendTeam", refuses<ChatObjVO::Team>},
    {"SendHang", refuses<ChatObjVO::Guild>},
};
static const OfferAs moreFunctions[] = {
    {"MobileChatView.Xuanyao", [](std::shared_ptr<const DragVO> item) { SendEvent(Events::flauntpro, item); }},
    {"GlobalVar.PrivatechatCreate", Told{[] { return UIopenManager::getDiaog("mobileChat") != nullptr; }}},
    {"GlobalVar.HhchatCreat", Told{[] { return UIopenManager::getDiaog("hanghui") != nullptr; }}},
};
static const ScriptNews<bool> guildLine("hangtishi", Events::MobileZhuKongChat,
                                        [](const ChatObjVO& line) -> std::optional<bool> {
                                            if (line.type != ChatObjVO::Guild) return {};
                                            return true;
                                        });

}  // namespace

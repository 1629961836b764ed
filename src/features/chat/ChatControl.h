#pragma once
#include "features/chat/messages.h"
#include "gamedata/ChatObjVO.h"
#include "net/BaseControl.h"

#include <memory>

struct PropsVO;

// The window that shows the chat: the game's own one, or one that a package has written.
class IChat {
public:
    virtual void Xuanyao(const PropsVO& item) = 0;        // adds an item to the message that the player is writing
    virtual void returnChat(const ChatObjVO& line) = 0;   // shows a line that has arrived
    virtual void SendAll(const std::string& markup) = 0;  // shows a text of the game itself
    virtual void SendChat() = 0;                          // sends the message that the player has written
    // Puts a message that the server has refused into the input again.
    virtual void giveBack(const std::string& typed, const std::vector<ShownItem>& items) = 0;
    virtual void returnLine(bool connected) = 0;  // the connection to the chat server was established or lost

protected:
    ~IChat() = default;
};

// Keeps the connection to the chat server during the whole session, and connects again whenever it is lost. It passes
// what players say, and the notices of the game, to the window of the chat.
class ChatControl : public BaseControl {
public:
    explicit ChatControl(IChat& view);

    // Sends a line on its channel. `typed` is the text as the player has typed it: if the server refuses the line, he
    // gets it back.
    void sendChat(const ChatObjVO& line, const std::string& typed = {});
    // Whether a message on this channel would arrive. False while its connection is lost.
    static bool isHeard(int32_t channel);
    static constexpr int32_t linkLost = 10188;  // the text for that

private:
    void reportPlayer();
    void listenToGame();
    void listenToChannels();
    void listenToChannel(Incoming said, int64_t channel);
    void listenToPrivate(Incoming said);
    void tellReasonOf(Incoming answer);
    void listenToOthers();
    void listenToNotices();

    void initConnect();
    void join();
    void retryConnect();
    void joined();
    void sendLevel();
    void sendTeam();

    void sendToChatServer(const ChatObjVO& line, const std::string& typed);
    void handleLostLine(int32_t code, const ChatObjVO& line, const std::string& typed);
    void showSpoken(const Message& message, const Spoken& said);
    void showWhispered(const Message& message, const Whispered& said);
    void showCampSpoken(const CampSpoken& said);
    void showRefusal(int32_t code, int32_t needed);
    void showRefusedSpeech(int32_t code, int32_t needed);

    void showLineWithItems(const Message& message, const FlauntSpoken& said);
    void showItemTip(int32_t id);
    void keepShownItem(const ShownItem& received, Asked<int32_t> id);
    void showPacketGiven(const RedPacketSent& packet);
    void showPacketTaken(const RedPacketOpened& packet);

    void showNotice(const Message& message);
    void showCampNotice(const Message& message);
    void showVillaNotice(const Message& message);

    IChat& view_;
    BaseControl chat_;  // listens to the chat server, while the base class listens to the game server
};

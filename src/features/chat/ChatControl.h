#pragma once
#include "features/chat/messages.h"
#include "gamedata/ChatObjVO.h"
#include "net/BaseControl.h"

#include <memory>

struct PropsVO;

// Who shows the chat.
class IChat {
public:
    virtual void Xuanyao(const PropsVO& item) = 0;  // becomes a part of what the player is writing
    virtual void returnChat(const ChatObjVO& line) = 0;
    virtual void SendAll(const std::string& markup) = 0;  // a line of the game's own
    virtual void SendChat() = 0;                          // what the player has written
    virtual void giveBack(const std::string& typed, const std::vector<ShownItem>& items) = 0;  // it was refused
    virtual void returnLine(bool connected) = 0;

protected:
    ~IChat() = default;
};

// The link to the chat's server, which lasts as long as the session: it comes back by itself whenever it is lost. What
// players say there and what the game announces goes to the view.
class ChatControl : public BaseControl {
public:
    explicit ChatControl(IChat& view);

    void sendChat(const ChatObjVO& line, const std::string& typed = {});
    static bool isHeard(int32_t channel);  // or the link is lost
    static constexpr int32_t linkLost = 10188;

private:
    void listenToPlayers();
    void listenToServer();
    void listenToNotices();

    void initConnect();
    void connectServer();
    void connectError();
    void entered();
    void tellLevel();
    void tellTeam();

    void notSaid(int32_t code, ChatObjVO line, const std::string& typed);
    void spoken(const Message& message, const Spoken& said);
    void whispered(const Message& message, const Whispered& said);
    void refused(int32_t code, int32_t needed);
    void campSpoken(const CampSpoken& said);
    void showRefusal(int32_t code, int32_t needed);

    void flaunted(const Message& message, const FlauntSpoken& said);
    void showFlaunt(int32_t id);
    void flauntCame(const ShownItem& came, Asked<int32_t> id);
    void redPacketSent(const RedPacketSent& packet);
    void redPacketOpened(const RedPacketOpened& packet);

    void returnSeverchat(const Message& message);
    void campNotice(const Message& message);
    void diaoxiangtishi(const Message& message);

    IChat& view_;
    BaseControl chat_;  // with the chat's server
};

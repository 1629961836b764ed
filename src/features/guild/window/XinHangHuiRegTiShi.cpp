#include "base/lists.h"
#include "features/chat/messages.h"
#include "features/guild/events.h"
#include "features/guild/HanghuiNewControl.h"
#include "features/guild/window/events.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "screens/panels/RedPacketView.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "script/Offer.h"

namespace {

// If the packet is empty already, the window tells the player. He needs no further text.
const Refusal packetIsEmpty(Silent, {Events::s_getHongbao});

constexpr int32_t noPacketLeft = 215184, wonIngots = 215296, goToGuild = 215297;  // texts
constexpr const char *packetsKey = "hongbao", *packetOf = "派发的红包";

// The red packets from which the player can still take a share.
const std::vector<GuildPacket>& openPackets() { return session<HanghuiNewControl>().packets; }

// The window of a red packet that a member has given to the guild. The first members who open it get a share.
class XinHangHuiRegTiShi : public RedPacketView {
public:
    XinHangHuiRegTiShi() : RedPacketView("行会红包") {
        closesWithScene(*this);
        addEvent(Events::s_lingquhongbao, &XinHangHuiRegTiShi::received);
        redrawOn(Events::r_getHongbaojilu, &XinHangHuiRegTiShi::refresh);
        server_.refused(Events::s_getHongbao, [this](int32_t) { showRefusal(); });
    }
    // Shows the packet that was shown before if it still has shares, or else the first one.
    void showPacket() override {
        isRefused_ = false;
        nextButton.label(language(goToGuild));
        lab_num.text("");
        if (openPackets().empty()) return showNoneLeft();
        auto* previous = findIn(openPackets(), packet_, &GuildPacket::id);
        const GuildPacket& packet = previous ? *previous : openPackets()[0];
        packet_ = packet.id;
        lab_num.text(packet.name + packetOf);
    }
    // While the packet isn't opened yet, the window stays open when the game closes all windows. Only the player, or a
    // window that takes its place, closes it: then `type` isn't empty.
    void close(const std::string& type = {}) override {
        bool isOpened = !openButton.visible();
        if (!type.empty() || isOpened) RedPacketView::close(type);
    }

    // Scripts call the following functions. They choose the packet, and report what was in it.
    struct Chosen {
        int32_t type = 0, index = 0;  // `index`: the id of the packet
    };
    void showDates(const Chosen& packet) {
        packet_ = packet.index;
        startOver();
        opened();
    }
    struct Result {
        std::string name;
        int32_t value = 0;
    };
    void returnAwardDate(const Result& result) { showShare(result.name, result.value); }
    void teshuFuc(bool hasShare) {
        if (!hasShare) showRefusal();
    }

private:
    void open() override { SendEvent(Events::s_getHongbao, packet_); }
    void next() override {
        close("ok");
        if (!isRefused_) UIopenManager::Open({"hanghui", 1, MenuParams::OPEN});
    }
    void showRefusal() {
        isRefused_ = true;
        lab_num.text("");
        nextButton.label(language(Texts::ok));
        showNoneLeft();
    }
    void showNoneLeft() { showEmpty(language(noPacketLeft)); }
    void refresh() {
        if (!isRefused_) opened();
    }
    void received(const RedPacketOpened& packet) {
        bool isOwnShare = packet.name1 == myself().nickname;
        if (isPopup() && isOwnShare) showShare(packet.name, packet.value);
    }
    // Shows how many ingots the player got. The name of the giver is a parameter, because `packet_` may already be the
    // next packet.
    void showShare(const std::string& giver, int32_t ingots) {
        constexpr int32_t ingotItem = 1;
        lab_num.text(giver + packetOf);
        showOpened(ingotItem, ingots, language(wonIngots, ingots));
    }

    int32_t packet_ = 0;
    bool isRefused_ = false;  // the server has answered that the packet is empty
    BaseControl server_;
};

const Registered<XinHangHuiRegTiShi> hongbao(packetsKey);
const Offer<&XinHangHuiRegTiShi::showDates, &XinHangHuiRegTiShi::returnAwardDate, &XinHangHuiRegTiShi::teshuFuc>
    forScripts;
const Running hasPackets(packetsKey, [] { return !openPackets().empty(); });

}  // namespace

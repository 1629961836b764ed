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

const Refusal tooSlow(Silent, {Events::s_getHongbao});  // the packet says so itself

constexpr int32_t noPackets = 215184, someCame = 215296, toGuild = 215297;
constexpr const char *packetsKey = "hongbao", *ofHim = "派发的红包";

const std::vector<GuildPacket>& waiting() { return session<HanghuiNewControl>().packets; }

// Somebody of the guild has given a red packet, and whoever is fast gets some of it.
class XinHangHuiRegTiShi : public RedPacketView {
public:
    XinHangHuiRegTiShi() : RedPacketView("行会红包") {
        closesWithScene(*this);
        addEvent(Events::s_lingquhongbao, &XinHangHuiRegTiShi::received);
        redrawOn(Events::r_getHongbaojilu, &XinHangHuiRegTiShi::packetsCame);
        server_.refused(Events::s_getHongbao, [this](int32_t) { refuse(); });
    }
    void showPacket() override {
        isRefused_ = false;
        nextButton.label(language(toGuild));
        lab_num.text("");
        if (waiting().empty()) return tooLate();
        auto* before = findIn(waiting(), packet_, &GuildPacket::id);
        const GuildPacket& shown = before ? *before : waiting()[0];
        packet_ = shown.id;
        lab_num.text(shown.name + ofHim);
    }
    // Until he has opened it, it waits for him, unless another window takes its place.
    void close(const std::string& type = {}) override {
        if (!type.empty() || !openButton.visible()) RedPacketView::close(type);
    }

    // For scripts, which choose the packet, and tell what has become of it.
    struct Chosen {
        int32_t type = 0, index = 0;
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
    void teshuFuc(bool isReceived) {
        if (!isReceived) refuse();
    }

private:
    void open() override { SendEvent(Events::s_getHongbao, packet_); }
    void next() override {
        close("ok");
        if (!isRefused_) UIopenManager::Open({"hanghui", 1, MenuParams::OPEN});
    }
    void refuse() {
        isRefused_ = true;
        lab_num.text("");
        nextButton.label(language(Texts::ok));
        tooLate();
    }
    void tooLate() { showEmpty(language(noPackets)); }
    void packetsCame() {
        if (!isRefused_) opened();
    }
    void received(const RedPacketOpened& packet) {
        if (isPopup() && packet.name1 == myself().nickname) showShare(packet.name, packet.value);
    }
    // Behind the closed one another may be the next by now.
    void showShare(const std::string& giver, int32_t ingots) {
        lab_num.text(giver + ofHim);
        showOpened(1, ingots, language(someCame, ingots));
    }

    int32_t packet_ = 0;
    bool isRefused_ = false;
    BaseControl server_;
};

const Registered<XinHangHuiRegTiShi> hongbao(packetsKey);
const Offer<&XinHangHuiRegTiShi::showDates, &XinHangHuiRegTiShi::returnAwardDate, &XinHangHuiRegTiShi::teshuFuc> faces;
const Running some(packetsKey, [] { return !waiting().empty(); });

}  // namespace

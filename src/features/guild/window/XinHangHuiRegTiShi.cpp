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

namespace {

const Refusal tooSlow(Silent, {500630});  // the packet says so itself

constexpr int32_t noPackets = 215184, someCame = 215296, toGuild = 215297;
constexpr const char* packetsKey = "hongbao";

const std::vector<GuildPacket>& waiting() { return session<HanghuiNewControl>().packets; }

// Somebody of the guild has given a red packet, and whoever is fast gets some of it.
class XinHangHuiRegTiShi : public RedPacketView {
public:
    XinHangHuiRegTiShi() : RedPacketView("行会红包") {
        closesWithScene(*this);
        addEvent(Events::s_lingquhongbao, &XinHangHuiRegTiShi::received);
        redrawOn(Events::r_getHongbaojilu, &XinHangHuiRegTiShi::packetsCame);
        server_.refused(500630, [this](int32_t) { refuse(); });
    }
    void showPacket() override {
        isRefused_ = false;
        btn_qianwang.label(language(toGuild));
        lab_num.text("");
        if (waiting().empty()) return tooLate();
        packet_ = waiting()[0].id;
        lab_num.text(waiting()[0].name + "派发的红包");
    }
    // Until he has opened it, it waits for him, unless another window takes its place.
    void close(const std::string& type = {}) override {
        if (!type.empty() || !btn_c.visible()) RedPacketView::close(type);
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
        btn_qianwang.label(language(Texts::ok));
        tooLate();
    }
    void tooLate() { showEmpty(language(noPackets)); }
    void packetsCame() {
        if (!isRefused_) opened();
    }
    void received(const RedPacketOpened& packet) {
        if (isPopup() && packet.name1 == myself().nickname)
            showOpened(1, packet.value, language(someCame, packet.value));
    }

    int32_t packet_ = 0;
    bool isRefused_ = false;
    BaseControl server_;
};

const Registered<XinHangHuiRegTiShi> hongbao(packetsKey);
const Running some(packetsKey, [] { return !waiting().empty(); });

}  // namespace

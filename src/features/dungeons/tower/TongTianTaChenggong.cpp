#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/Tower.h"
#include "screens/widgets/BigitemBox.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"
#include "tongtianta_zhangjieUI.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"

namespace {

// What a floor brings to whoever clears it for the first time, and the way on. The server says when a chapter is over.
class TongTianTaChenggong : public tongtianta_zhangjieUI {
public:
    TongTianTaChenggong() {
        left_.overHandler(then(&TongTianTaChenggong::goOn));
        click(btn_next, &TongTianTaChenggong::goOn);
        click(putong, [this] { close(), SendEvent(Events::s_tongtiantuichu); });
    }
    void show() override {
        constexpr int toRead = 8;
        floor_ = session<MapData>().dangguan;
        auto& tower = session<Tower>();
        showIf(floor_ >= tower.maxGuan && !table("tongguan")[floor_ + 1].isNull(), btn_next);
        tower.maxGuan = std::max(tower.maxGuan, floor_);
        const Value& award = table("tongguan")[floor_]["first_award"];
        for (size_t i = 0; i < item.size(); ++i) {
            const Value& cid = award["award_item"][static_cast<int64_t>(i)];
            showIf(!cid.isNull(), *item[i]);
            item[i]->show(cid.s(), award["award_num"][static_cast<int64_t>(i)].d());
        }
        closeOther = false;
        tongtianta_zhangjieUI::show();
        left_.start(toRead);
    }
    void close(const std::string& type = {}) override {
        left_.stop();
        tongtianta_zhangjieUI::close(type);
    }

private:
    void goOn() {
        close();
        if (MapUtil::here() == MAP_TONGTIAN) SendEvent(Events::s_tongtiannext, floor_);
    }

    Countdown left_{wenzi};
    int32_t floor_ = 0;
};

const Registered<TongTianTaChenggong> tongTianTaChenggong("TongTianTaCheng");

}  // namespace

#include "config/GlobalConfig.h"
#include "config/StoredSettings.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/Player.h"
#include "world/replication/events.h"

namespace {

const Refusal character(Silent, {500203, 500618, 800405});
const Refusal power(Never, {800907});

// The player's own character: his titles, settings, mount, name and class.
struct CharacterNotices : BaseControl {
    int64_t mergedUntil = 0;  // with his hero

    CharacterNotices() {
        reply(500203, *this, &CharacterNotices::setTitles);
        reply(800405, *this, &CharacterNotices::setTitles);
        refused(500204, [](int32_t) { SendEvent(Events::r_chenghaocheng); });  // he wears what he wore
        reply(500008, [](const StoredSettings& stored) {
            if (!stored.take()) SendEvent(Events::s_xitong);
        });
        addEvent(Events::s_xitong,
                 [this] { Setting::loaded ? con.Save(100007, SettingsUpdate::current()) : con.Send(100008); });

        addEvent(Events::s_addmounts, [this] {
            if (MapUtil::isCanAddzuoji()) con.Send(100673);
        });
        reply(800907, [](int32_t power) {
            myself().zhandou = power;
            SendEvent(Events::updataZuoShangZhanDouLi);
            SendEvent(Events::upzhangdouli_num);
            SendEvent(Events::playerprochange);
        });
        reply(800908, *this, &CharacterNotices::activated);
        reply(801901, [](const std::string& name) { SendEvent(Events::deleteChatByName, name); });
        reply(800216, [] { MyAlert(215252); });

        reply(500618, [] {
            for (const auto& hero : myself().heroId)
                if (hero) hero->gjstate = 0;
            SendEvent(Events::return_hero_zhaohuan);
        });
        reply(500803, [this](int32_t seconds) {
            mergedUntil = GlobalConfig::secondsAfter(seconds);
            avatar().yingxiongheit(seconds);
        });
        reply(500804, [] {});
        addEvent(Events::longcheng_zhanling,
                 [this](int32_t state, std::optional<int32_t> on) { con.Send(100352, state, on.value_or(1)); });
    }
    void start() override {
        con.Send(100203);
        if (!Setting::loaded) con.Send(100008);
    }

    void setTitles(const std::vector<OwnTitle>& titles) {
        session<OwnTitles>().all = titles;
        SendEvent(Events::TitleChange, titles);
    }

    // The server has given him something that he wears from now on.
    void activated(int32_t cid) {
        int32_t part = table("item")[cid].i("part");
        if (part == EqConst::MOUNT) SendEvent(Events::jihuozuoqi, cid);
        else if (part == EqConst::MEDAL || part == EqConst::WING) session<ItemDataManager>().addEquByCid(cid);
    }
};

const Controller<CharacterNotices> characterNotices;
const OfferAs isHeti("GlobalVar.isHeti",
                     Told{[] { return GlobalConfig::daojishi(session<CharacterNotices>().mergedUntil) > 0; }});

}  // namespace

/*
 * Shows the escort carts that enter the scene and keeps a record of the player's own cart in
 * session<OwnDart>. Server messages drive it: enters and isAt fill the record, and ended empties
 * its data when the escort is over. follow reads the record to walk after the cart, so it also
 * works while the cart is out of the scene. isAt and ended change isDart and the record first and
 * send renwuChargeDartData last, so that listeners find the new values.
 */
#include "engine/effects/EffectUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/OwnDart.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/HtmlUtil.h"
#include "script/registry.h"
#include "world/entities/Dart.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/map/AutoRouteVO.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"
#include "world/replication/messages.h"

namespace {

constexpr int nearCells = 16;

struct DartPlace {  // 802203
    int64_t id;
    int32_t state, sceneId;
    int16_t px, py;
    int32_t began;
};

// The message has a single name field: with kind 0 it fills the owner's name, otherwise the
// family's. The scene isn't set here.
std::shared_ptr<DartData> recordOf(const DartEnters& cart) {
    auto data = std::make_shared<DartData>();
    data->id = cart.id, data->cid = std::to_string(cart.cid), data->hp = cart.hp, data->maxhp = cart.maxhp;
    data->px = cart.px, data->py = cart.py, data->dir = cart.dir;
    data->ownerId = cart.ownerId, data->familyId = cart.familyId, data->dartColor = cart.color, data->lvl = cart.lvl;
    (cart.kind ? data->familyName : data->ownerName) = cart.name;
    if (cart.kind == 1) data->ownerName = cart.color;
    data->nickname = table("robot")[cart.cid].s("name");
    return data;
}

// The cart that the player escorts, and those of others.
struct EscortControl : BaseControl {
    EscortControl() {
        reply(802201, *this, &EscortControl::enters);
        reply(802203, *this, &EscortControl::isAt);
        reply(802204, [](int32_t state, int32_t) { myself().dartState = state; });
        reply(802202, *this, &EscortControl::ended);
        addEvent("dartGenSui", &EscortControl::follow);
    }

    void enters(const DartEnters& cart) {
        auto data = recordOf(cart);
        auto shown = make<Dart>(data);
        session<ThingSprite>().addThing(shown);
        // Carts of other players are only shown; the rest concerns the player's own.
        if (cart.ownerId != myself().id) return;
        // Has to come before the next statement, which copies the record: follow needs the scene
        // to find the way back.
        data->sceneId = MapUtil::here();
        session<OwnDart>().data = *data;
        shown->body->addeffect(EffectUtil::getEffect("yabiao"));
    }

    void isAt(const DartPlace& place) {
        auto& own = session<OwnDart>();
        own.data.id = place.id, own.data.sceneId = place.sceneId, own.data.px = place.px, own.data.py = place.py;
        own.began = place.began;
        bool isNear = MapUtil::here() == place.sceneId && MapUtil::isInview({place.px, place.py}, nearCells, nearCells);
        if (!isNear) alertLanguage(10267);
        myself().isDart = 1;
        SendEvent("renwuChargeDartData");
    }

    // Takes the raw message because its layout depends on the code at its start: a name, a name
    // and a count, two names, or nothing more is read. The strings must be read in the order in
    // which they were sent.
    void ended(const Message& message) {
        enum End { Arrived = 1, Robbed = 2, Robbery = 3, Award = 10, ArrivedToo = 11, GuildFailed = 12 };
        Reader body(message.body);
        auto& own = session<OwnDart>();
        const Value& rules = table("escort")["single"];
        auto end = body.get<int32_t>();
        if (end == Arrived || end == ArrivedToo) MessageAlert(language(102693));
        if (end == Robbed) {
            own.robber = body.get<std::string>();
            MessageAlert(language(102695, Html(own.robber).markup));
        }
        if (end == Robbery) {
            auto name = body.get<std::string>();
            // The count shown never exceeds the limit from the table: with a limit of 3, a
            // received 5 is shown as 3 of 3.
            int32_t most = rules.i("time"), count = std::min(body.get<int32_t>(), most);
            MessageAlert(language(102685, Html(name).markup) + "\n" + language(215482, count, most));
        }
        if (end == Award) UIopenManager::Open({"hangdartaward", 0, MenuParams::OPEN});
        if (end == GuildFailed) {
            own.guild = body.get<std::string>(), own.failedName = body.get<std::string>();
            MessageAlert(language(102694, Html(own.failedName).markup, Html(own.guild).markup));
        }
        // Codes 3 to 10 leave the player's own escort untouched. With 1, 2, 11 and 12 it is over,
        // and its record is reset.
        if (end >= Robbery && end <= Award) return;
        myself().isDart = 0;
        own.data = {};
        SendEvent("renwuChargeDartData");
    }

    // An id of 0 means that there is no cart to follow. A cart in the scene is followed as it
    // moves; otherwise the player walks to its last recorded cell.
    void follow() {
        const DartData& cart = session<OwnDart>().data;
        if (!cart.id) return;
        if (Thing* shown = ThingUtil::getThingById(cart.id)) avatar().moveToObject(shown->key, Player::ACTION_FOLLOW);
        else SendEvent("player_automove", AutoRouteVO{.sceneId = cart.sceneId, .cell = Cell{cart.px, cart.py}});
    }
};

const Registered<EscortControl> entered;

}  // namespace

/*
 * Runs the client and the local server in one process and plays the client as a user would. A test
 * names a component by a path, find() looks it up on the screen, and the touch methods send input
 * events to the client's window. Time passes in frames(), which lets the server take a step, draws
 * a frame of the client and then moves the server's clock by the same amount. start() and stop()
 * replace the client while the server keeps running; startServer() replaces both and keeps the
 * accounts and the clock. fail() ends the test with an exception, so callers need no checks of
 * their own.
 */
#include "Play.h"

#include "Bag.h"
#include "base/files.h"
#include "base/random.h"
#include "base/tasks.h"
#include "base/text.h"
#include "clone.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "Deeds.h"
#include "fields.h"
#include "Fighter.h"
#include "folders.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "Goals.h"
#include "Guilds.h"
#include "killAll.h"
#include "Lots.h"
#include "OnCommand.h"
#include "OnOrder.h"
#include "pictures.h"
#include "screens/panels/UIopenManager.h"
#include "script/WithoutSession.h"
#include "velm/Asker.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "velm/TextInput.h"
#include "velm/UI3D.h"
#include "velm/UIButton.h"
#include "velm/UILabel.h"
#include "velm/UIMouseMgr.h"
#include "velm/View.h"
#include "world/map/MapData.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/Fight.h"
#include "world/replication/messages.h"

namespace {

// In milliseconds, about 16.67, like time_ and the server's clock.
constexpr double frameTime = 1000.0 / 60;

// Whether a component is meant by this part of a path: by its own name, by the name of its layout or by its label.
bool isCalled(const Node3D& node, std::string_view name) {
    auto* view = dynamic_cast<const View*>(&node);
    auto* button = dynamic_cast<const UIButton*>(&node);
    return node.name == name || (view && view->layout() == name) || (button && button->label() == name);
}

// Calls `select` for the visible descendants of `from`, the topmost on the screen first, and returns the first result
// that isn't null.
template <class F> UIBase3D* findBelow(const Node3D& from, F select) {
    for (auto child = from.children().rbegin(); child != from.children().rend(); ++child) {
        // A hidden component hides what it contains, so its whole branch is left out. Below, a
        // component is tested before its own descendants.
        if (!(*child)->visible()) continue;
        if (UIBase3D* found = select(**child)) return found;
        if (UIBase3D* found = findBelow(**child, select)) return found;
    }
    return nullptr;
}

// Puts the best weapon, armour and helmet on a character that his class and level allow.
void equip(demo::Role& role) {
    // The numbers of the parts serve as indexes of `best`, whose entry 0 stays null.
    constexpr int32_t weapon = 1, helmet = 3;  // the armour is between them
    const Value::Field* best[helmet + 1]{};
    for (const Value::Field& field : table("item").fields()) {
        const Value& item = field.value;
        int32_t part = item.i("part"), level = item.i("lvl");
        bool isForClass = item.i("job") == role.record.faction;
        if (part < weapon || part > helmet || !isForClass || level > role.record.lvl) continue;
        // For a character of level 12 and items of levels 1, 10 and 20, the item of level 20 was
        // skipped above and 10 replaces 1. Of two items with the same level the first one in the
        // table stays.
        if (!best[part] || best[part]->value.i("lvl") < level) best[part] = &field;
    }
    for (const Value::Field* item : best)
        if (item) role.get<demo::Bag>().wearNew(item->key.i());
}

// Whether a component and all that contain it are visible, up to the root of the scene. False for null.
bool isOnScreen(const Node3D* node) {
    for (; node; node = node->parent()) {
        if (!node->visible()) return false;
        // The topmost ancestor must be the scene itself. A component that was taken out of the
        // scene, or never added, has another topmost ancestor or none and doesn't count as shown.
        if (!node->parent()) return node->scene() == node;
    }
    return false;
}

// Finds a visible component below `from` by its own name. If there is none, by the name that it has in the layout of a
// view below `from`. Null if there is none either.
UIBase3D* findCalled(const Node3D& from, std::string_view name) {
    auto byOwnName = [&](Node3D& node) { return isCalled(node, name) ? dynamic_cast<UIBase3D*>(&node) : nullptr; };
    // A layout also knows its hidden components. If the one with this name is hidden, the result
    // is null and the search goes on in the next view.
    auto byLayout = [&](Node3D& node) {
        auto* view = dynamic_cast<const View*>(&node);
        UIBase3D* part = view ? view->getComp(name) : nullptr;
        return isOnScreen(part) ? part : nullptr;
    };
    // The whole tree is searched by own names before any layout is asked, so an own name wins even
    // if it lies deeper.
    UIBase3D* found = findBelow(from, byOwnName);
    return found ? found : findBelow(from, byLayout);
}

}  // namespace

Play::Play() : folder(newFolder("play")) {
    randomRow.seed();
    demo::lots().seed(1);  // the same random numbers in each test
    startServer();
}

void Play::startServer() {
    constexpr double firstStart = 1800000000;  // in seconds since 1970
    // Must be read before the old server is destroyed. The new one goes on at the same time, which
    // now() gives in milliseconds and the setting takes in seconds.
    double time = server ? static_cast<double>(server->now()) / 1000 : firstStart;
    stop();
    server.reset();  // saves the accounts
    server = std::make_unique<demo::Server>(
        Value::object({{"files", inBuild("package")}, {"accounts", folder + "/accounts"}, {"time", time}}));
}

Play::~Play() {
    // The order matters: the client goes while the server can still notice it, and the server
    // saves the accounts in `folder`, which is therefore removed last.
    stop();
    server.reset();
    // Lists the commands that the client hasn't sent in this test. The script `test` shows those that are in all lists.
    std::string unasked;
    for (int32_t command : demo::OnCommand::unasked()) unasked += std::to_string(command) + "\n";
    // The last part of the folder's path, with its slash, becomes the file's name, so each test
    // folder gets its own list.
    writeFile(inBuild("unasked") + folder.substr(folder.rfind('/')), unasked);
    removeTree(folder);
}

// The launch parameters tell the client where the files and the servers are.
void Play::start(const Value& parameters) {
    stop();
    std::string web = "http://127.0.0.1:" + server->ports().s("web") + "/";
    Value launch = Value::object({{"package", inBuild("package")},
                                  {"storage", folder + "/storage"},
                                  {"mc_res", web},
                                  {"mc_server", web},
                                  {"server", "127.0.0.1"},
                                  {"port", server->port(demo::Door::Login)},
                                  {"chatport", server->port(demo::Door::Chat)},
                                  {"isp", 2},
                                  {"res", web}});
    // Later values replace earlier ones: `device` overrides the defaults above, and the parameters
    // of the test override both.
    for (const Value& more : {device, parameters})
        for (const auto& field : more.fields()) launch.set(field.name(), field.value);
    game = std::make_unique<MobileMain>(launch);
    isSeen = false;  // nothing is drawn, except for the pictures
    frames();
}

void Play::stop() {
    game.reset();
    purse.forget();
    // There is no server yet when the constructor calls startServer(), which stops the client
    // first.
    if (server) server->step();  // it notices now that the client has gone, before any time passes
}

void Play::enterGame(const std::string& account, const Value& parameters) {
    Value launch = Value::object({{"userid", account}});
    for (const auto& field : parameters.fields()) launch.set(field.name(), field.value);
    start(launch);
    waitFor(chooseCharacterWindow);
    watchFields();
    tap(enterGameButton);
    // The character's data may be asked for only once there is a session, so hasSession() stands
    // first.
    until("the session has begun", [] { return hasSession() && myself().sceneId; });
    // The scene may change once more: if the player was in a dungeon that has ended, he is led out of it.
    until("the scene is ready", [&] { return session<MapData>().sceneReady && !isShown("ScenceLoading"); });
    UIopenManager::closeDialog("huanying");
}

void Play::makeGuild(demo::Role& leader) {
    auto& guilds = server->get<demo::Guilds>();
    demo::Guild guild;
    guild.id = server->newId();
    guild.leader = leader.record.id;
    guild.name = "青云阁";
    // The first guild has the plain name, the second one gets a 2 behind it, so that names differ.
    if (!guilds.all.empty()) guild.name += std::to_string(guilds.all.size() + 1);
    guilds.all.push_back(guild);
    if (leader.gate) session<UserData>().foundsGuild = true;
    // The list holds a copy of `guild`, so the leader must join the one in the list and not the
    // local variable.
    guilds.join(guilds.all.back(), leader, demo::Guild::Leader);
}

// The first visit provides the character. It grows while no client is connected, and the second
// visit loads the result. The reference points into the server's accounts, so don't use it after
// startServer().
demo::Role& Play::enterGrown(int32_t lvl) {
    enterGame();
    auto role = server->accounts["test1"].roles[0];
    stop();
    grow(*role, lvl);
    enterGame();
    return *role;
}

void Play::grow(demo::Role& role, int32_t lvl) {
    while (role.record.lvl < lvl && demo::neededExp(role) > 0) demo::gainExp(role, 1000);
    // Comes after the levels, because equip() chooses by the level reached. The life is filled
    // last, up to the maximum that holds by then.
    equip(role);
    role.record.hp = role.record.maxhp;
    // The rewards for the character's levels count as claimed. Otherwise their windows would lie over what the test
    // uses.
    for (const Value::Field& goal : table("goal").fields())
        if (goal.value.i("auto_open") && goal.value.i("level") <= lvl) role.get<demo::Goals>().taken[goal.key.i()] = 1;
}

// The time counts from the midnight before the first start. On a new server enterAt(18, 30)
// advances the clock from 16:00 by 9,000,000 ms. The time must not lie before the server's present
// one; hours above 23 reach the following days, so 26 means 2:00 on the next day.
void Play::enterAt(int hours, int minutes) {
    constexpr int64_t minute = 60000, hour = 60 * minute;
    constexpr int64_t firstStart = 1800000000000, midnight = firstStart - 16 * hour;  // the first start is at 16:00
    stop();
    server->advance(midnight + (hours * 60 + minutes) * minute - server->now());
    enterGame();
    waitFor(offlineExpWindow);
    tap(claimOfflineExpButton);
}

// `life` is what the player loses from his maximum, not what he keeps: with a maximum of 500,
// weaken(20) leaves 480. His mana becomes 0.
void Play::weaken(int64_t life) {
    constexpr int32_t manaChanged = 2;
    demo::Player& player = role().get<demo::Player>();
    player.hp = player.maxhp - life;
    demo::hurt(player, 0, demo::Hurt::Plain, player);  // tells the client the new value
    role().record.mp = 0;
    role().send(valuesChanged, player.id, manaChanged, 0, 0, role().record.mp);
    until("the client knows it", [&] { return myself().hp == player.hp && !myself().mp; });
}

// Valid only while the character of this account is connected, because the way to him leads
// through his connection.
demo::Role& Play::role() { return *server->accounts["test1"].gate->role; }

void Play::passDays(double days) {
    // The server's clock jumps without frames of the client, which has to learn the new time
    // before the test goes on. Parts of a day are possible: 0.5 is 43,200,000 ms.
    server->advance(static_cast<int64_t>(days * 86'400'000));
    if (!game) return;
    until("the client knows the new time", [&] { return std::abs(GlobalConfig::daojishi(server->seconds())) < 10; });
    seconds(2);
}

void Play::setDay(demo::Role& role, int32_t day) {
    demo::OnOrder::all().at("day")(role, {day});
    seconds(1);
}

void Play::waitForScene(int32_t scene) {
    until("scene " + std::to_string(scene) + " is ready", [&] {
        return hasSession() && MapUtil::here() == scene && session<MapData>().sceneReady && !isShown("ScenceLoading");
    });
}

void Play::waitForLostConnection(double longest, At at) {
    until(
        "the client has noticed that the connection is lost", [] { return ServerConfig::serverErr; }, longest, at);
}

// Call it after waitForLostConnection(). Until the client notices the loss, its error flag is
// still unset, and this would return at once.
void Play::waitForReturn(At at) {
    until(
        "the client is connected again", [] { return !ServerConfig::serverErr && session<MapData>().sceneReady; }, 20,
        at);
}

void Play::askForDungeon(int32_t dungeon) { SendEvent(Events::s_jinrufuben, dungeon); }
void Play::askForBattle(int32_t scene) { SendEvent(Events::zhenying_join, scene); }
void Play::walkTo(int32_t scene, std::optional<Cell> cell) {
    SendEvent(Events::player_automove, AutoRouteVO{.sceneId = scene, .cell = cell});
}

void Play::startAutoFight() { fight().startHook(); }
void Play::stopAutoFight() { fight().stophook(); }
bool Play::isAutoFighting() { return fight().isHook(); }

// The `::` leads to the free function; without it the name would mean this method.
void Play::killAll(demo::Role& role) { ::killAll(role.get<demo::Player>()); }

void Play::open(const std::string& key, int tab) {
    {
        // Lives just for the call of Open(), so it is gone before any frame passes. Inside the
        // block its name hides the method tap().
        Asker tap(UI3D::main().self());
        UIopenManager::Open({.type = key, .index = tab, .action = MenuParams::OPEN});
    }
    seconds(1);
}

void Play::openPage(int32_t activity, const std::string& part, const std::string& window) {
    // If the window is still open from an earlier call, it must open anew for this activity.
    UIopenManager::closeDialog(window);
    {
        Asker tap(UI3D::main().self());
        UIopenManager::Open({.type = window, .action = MenuParams::OPEN, .tag = ActivityTag{activity}});
    }
    waitFor(part);
    seconds(1);
}

void Play::closeNotices() {
    // Gives the notices time to appear. Below, each button is tapped until it is gone, because
    // another notice of the same kind may follow.
    seconds(1);
    constexpr auto closeVipButton = "vipshengjitishi/but_guanbi", closeSkillButton = "xinjineng/but_sc";
    for (const char* button : {closeVipButton, closeRewardsButton, closeSkillButton})
        while (isShown(button)) {
            tap(button);
            seconds(.5);
        }
    seconds(.5);
}

void Play::confirm(At at) {
    waitFor(messageWindow, 20, at);
    seconds(.5);
    tap(yesButton, at);
}

void Play::choose(const std::string& action, At at) {
    waitFor("tips", 20, at);
    // The place of an action among the buttons can differ, so the label decides.
    for (const char* button : {"tips/but_1", "tips/but_2", "tips/but_3"})
        if (isShown(button) && the<UIButton>(button).label() == action) {
            tap(button, at);
            return seconds(.5);
        }
    fail("the tip doesn't offer " + action, at);
}

bool Play::take(demo::Role& role, int32_t scene, Cell cell) {
    demo::World& world = role.server.world;
    // Null if the world has no such scene at hand; then the player travels to a new copy. A
    // refusal by the server's rules becomes false, while other exceptions pass through.
    auto place = world.scene(scene);
    try {
        role.get<demo::Player>().travel(place ? place : world.copy(scene), cell);
    } catch (const demo::Refused&) { return false; }
    return true;
}

void Play::tapMap(Cell cell, int times) {
    constexpr double aboveFeet = 5;  // a figure in the cell has its feet in the middle: the tap must hit the figure
    MapPoint middle = MapUtil::getRealPosition(cell), view = session<MapSprite>().mapMove.view();
    // The vertical axis of the map runs against that of the stage, hence the minus signs. With the
    // middle at (300, -200) and the view at (-100, 50), the tap lands at (200, 155) on the stage.
    DevicePoint place = StageObj::toDevice({middle.x + view.x, aboveFeet - middle.y - view.y});
    for (; times > 0; --times) {
        touch(Input::Press, place);
        touch(Input::Release, place);
        if (times > 1) seconds(.3);
    }
}

void Play::frames(int count) {
    // One pass stands for `drawnOnceIn` frames. If that is 3, a pass takes 50 ms, and frames(4)
    // makes two passes, because a begun group runs in full.
    const double passing = frameTime * drawnOnceIn;
    for (; count > 0; count -= drawnOnceIn) {
        turn();
        Task::settle();
        time_ += passing;
        purse.frameBegins();
        if (game) game->frame(time_);
        purse.frameEnds();
        // Taking the difference of the rounded times keeps both clocks together: the first two
        // frames give 16 and 17 ms. Rounding each frame down to 16 would lose about 40 ms per
        // second.
        server->advance(static_cast<int64_t>(time_) - static_cast<int64_t>(time_ - passing));
    }
}

void Play::turn() {
    WithoutSession guard;
    server->step();
}

void Play::fail(const std::string& why, At at) {
    if (game) picture("failed");
    ADD_FAILURE_AT(at.file_name(), static_cast<int>(at.line())) << why;
    constexpr auto fatal = testing::TestPartResult::kFatalFailure;
    // ADD_FAILURE_AT alone would let the test go on. GoogleTest takes this type of exception as a
    // failure that is already reported, so it isn't listed twice.
    throw testing::AssertionException({fatal, at.file_name(), static_cast<int>(at.line()), why.c_str()});
}

// Goes one component further down for each name in the path.
UIBase3D* Play::find(const std::string& path) const {
    const Node3D* found = UI3D::main().parent();
    const View* view = nullptr;  // the innermost view that contains `found`. It knows all components of its layout
    for (std::string_view name : split(path, '/')) {
        if (auto* innerView = dynamic_cast<const View*>(found)) view = innerView;
        // If the last component found is itself a view, its layout is asked first, then what lies
        // below it. In `tips/but_1` the second name is looked up this way when `tips` is a view.
        UIBase3D* part = found == view ? view->getComp(name) : nullptr;
        if (!part) part = findCalled(*found, name);
        // The layout of the surrounding view may hold the name elsewhere than below the last
        // component, so it is asked at the end.
        if (!part && view) part = view->getComp(name);
        if (!part || !isOnScreen(part)) return nullptr;
        found = part;
    }
    return dynamic_cast<UIBase3D*>(const_cast<Node3D*>(found));
}

std::string Play::text(const std::string& path, At at) { return the<UILabel>(path, at).text(); }

// Doesn't ask whether a label is visible, unlike find(), so hidden texts count too.
bool Play::isSaid(const Node3D& from, const std::string& text) {
    auto* label = dynamic_cast<const UILabel*>(&from);
    if (label && label->text().find(text) != std::string::npos) return true;
    return std::ranges::any_of(from.children(), [&](const auto& child) { return isSaid(*child, text); });
}
bool Play::isToldOf(const std::string& text) { return isSaid(*UI3D::main().parent(), text); }

int64_t Play::count(int32_t cid) { return session<ItemDataManager>().getItemCntByItemCid(cid); }

DevicePoint Play::middle(const std::string& path, At at) {
    UIBase3D& part = the(path, at);
    // The size includes the scale, but the place is given in the component's own units. A width of
    // 200 at scale 2 is 100 units, so the middle is at 50.
    return part.devicePlace(part.width() / part.scaleX() / 2, part.height() / part.scaleY() / 2);
}

void Play::touch(Input::Kind kind, DevicePoint place) {
    game->window.happen({kind, 1, static_cast<float>(place.x), static_cast<float>(place.y)});
    // The client handles each event in a frame of its own before the next one comes.
    frames();
}

void Play::touchBeside() {
    constexpr DevicePoint place{2, 420};
    touch(Input::Press, place);
    touch(Input::Release, place);
}

void Play::tap(const std::string& path, At at) {
    // The client ignores a tap that follows another one too quickly. After this time the next tap counts.
    constexpr double moment = .4;
    // If the client didn't accept a try, the next one follows after the pause, until the second is
    // over.
    until(
        path + " takes a tap",
        [&] {
            if (tapAtOnce(path, at)) return true;
            seconds(moment);
            return false;
        },
        1, at);
}

// Returns false if the client didn't count the touch as a tap, so that tap() can try again. A
// component that is missing, outside the screen or covered ends the test.
bool Play::tapAtOnce(const std::string& path, At at) {
    waitFor(path, 1, at);
    DevicePoint place = middle(path, at);
    UIPoint onStage = StageObj::toUI(place);
    bool isInWidth = onStage.x >= 0 && onStage.x <= StageObj::stageWidth();
    bool isInHeight = onStage.y >= 0 && onStage.y <= StageObj::stageHeight();
    if (!isInWidth || !isInHeight) fail(path + " lies outside the screen", at);
    touch(Input::Press, place);
    auto hit = UIMouseMgr::getObjectsUnderPoint();
    const Node3D *wanted = &the(path), *top = hit.empty() ? nullptr : hit.front();
    // Climbs from the topmost component under the finger. The wanted one may be hit itself or
    // through something it contains; if the climb ends without meeting it, something else covers
    // it.
    for (const Node3D* node = top; node != wanted; node = node->parent())
        if (!node) {
            // Lets go in the corner of the screen, away from the pressed place, before the test
            // fails.
            touch(Input::Release, {});
            fail(path + " lies below " + (top ? top->name : "a component that takes no taps"), at);
        }
    // Must be asked before the release, because the tap may close the window, and then the path
    // would lead nowhere.
    bool isAccepted = UIMouseMgr::isTap(1) && !Taps::isHeld(the(path));
    touch(Input::Release, place);
    return isAccepted;
}

void Play::tapTwice(const std::string& path, At at) {
    waitFor(path, 1, at);
    DevicePoint place = middle(path, at);
    // The pause after the first tap separates the two; after the second none is needed. The
    // touches skip the checks of tapAtOnce().
    for (double pause : {.2, 0.}) {
        touch(Input::Press, place);
        touch(Input::Release, place);
        seconds(pause);
    }
}

void Play::drag(const std::string& path, double dx, double dy, int frames, At at) {
    DevicePoint from = middle(path, at);
    touch(Input::Press, from);
    // Moves in equal steps, one per event. With dx = 100, a scale of 2 and 4 frames, the finger is
    // 50, 100, 150 and 200 pixels from its start. It is released where the client last saw it, so
    // the release adds no movement.
    for (int i = 1; i <= frames; ++i)
        touch(Input::Move, {from.x + dx * StageObj::scaleX * i / frames, from.y + dy * StageObj::scaleY * i / frames});
    touch(Input::Release, UIMouseMgr::place(1));
}

void Play::type(const std::string& path, const std::string& text, At at) {
    // The tap comes first, so that the field can receive the text, which arrives as a single
    // event.
    tap(path, at);
    Input input{Input::Text};
    input.text = text;
    game->window.happen(input);
    frames();
}

void Play::press(Key key) {
    purse.noteTap();
    for (Input::Kind kind : {Input::KeyDown, Input::KeyUp}) {
        Input input{kind};
        input.key = key;
        game->window.happen(input);
        frames();
    }
}

void Play::picture(const std::string& name) {
    // Drawing is switched on for this one rendering. No time passes, so a picture doesn't change
    // the course of the test. The client must be running.
    isSeen = true;
    game->engine.instance.render();
    writePicture(inBuild("pictures/") + name + ".png", drawnPixels());
    isSeen = false;
}

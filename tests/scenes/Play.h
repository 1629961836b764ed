#pragma once
#include "app/MobileMain.h"
#include "gamedata/Cell.h"
#include "scenes/Purse.h"
#include "Server.h"
#include "velm/UIBase3D.h"

#include <gtest/gtest.h>

#include <source_location>

// The base class of all tests that play the real client against the real server. A test uses the game as a player does:
// it reads what is on the screen, taps, and types. Client and server share one simulated clock, which runs as fast as
// the machine can.
//
// A component is named by a path such as "denglu/btn_denglu". A window is found by its name or by the name of its
// layout, the components in it by their names.
class Play : public testing::Test {
protected:
    // The line of the test that calls a function. A failure is reported for that line.
    using At = std::source_location;

    // Windows and components that many tests use
    static constexpr auto bagWindow = "beibao";
    static constexpr auto characterWindow = "juese";
    static constexpr auto mountWindow = "zuoqi";
    static constexpr auto wingsWindow = "chibang";
    static constexpr auto wardrobeWindow = "yichu";
    static constexpr auto skillsWindow = "jineng";
    static constexpr auto chooseCharacterWindow = "chuangjue";  // opens after the login
    static constexpr auto enterGameButton = "chuangjue/btn_jr";
    static constexpr auto messageWindow = "xinxitishi";  // shows a question or a message
    static constexpr auto yesButton = "xinxitishi/but_1";
    static constexpr auto noButton = "xinxitishi/but_2";
    static constexpr auto dontAskAgainBox = "xinxitishi/denglu";
    static constexpr auto rewardsWindow = "huodewupin";  // shows the items that the player has just got
    static constexpr auto closeRewardsButton = "huodewupin/btn_lq";
    static constexpr auto buyWindow = "goumai";  // asks how many pieces of an item the player buys
    static constexpr auto buyButton = "goumai/but_goumai";
    static constexpr auto reviveWindow = "fuhuo";  // opens when the player's character dies
    static constexpr auto reviveButton = "fuhuo/but_1";
    static constexpr auto showButtonsButton = "xiaoditu/but_dakai";  // unfolds the buttons beside the small map
    static constexpr auto offlineExpWindow = "lixianjingyan";        // offers experience for the time outside the game
    static constexpr auto claimOfflineExpButton = "lixianjingyan/btn_chongzhi";

    // The log contains this text when the connection to the server is lost. A test must expect it, see expectLog().
    static constexpr auto connectionError = "连接错误";

    // Some ids of money, items and monsters
    static constexpr int32_t ingot = 1, coin = 4, potion = 210200001;
    static constexpr int32_t goblin = 500910001, skeleton = 500910002, minotaur = 500910003;  // the last one is a boss

    Play();
    ~Play() override;

    // Launch parameters that describe the phone, such as "width". The client gets them at each start.
    Value device = Value::object();
    // Starts the server. If one is running already, it saves the accounts and ends, and the new server loads them. The
    // client must be started afterwards, by start() or enterGame().
    void startServer();

    // Starts the client with these launch parameters, in addition to the ones with the address of the server. What the
    // client has saved on the phone is kept between two starts.
    void start(const Value& parameters = {});
    void stop();

    // Starts the client and enters the game with the first character of the account. For a new account a character is
    // created. Returns when the scene has loaded.
    void enterGame(const std::string& account = "test1", const Value& parameters = {});
    // Enters the game with a character of this level, who wears suitable equipment.
    demo::Role& enterGrown(int32_t lvl);
    // Raises a character to this level and equips him.
    static void grow(demo::Role& role, int32_t lvl);
    // Leaves the game, and enters it again at this time of the day on which the test has begun.
    void enterAt(int hours, int minutes);
    void makeGuild(demo::Role& leader);
    // The server's record of the character that the client plays. Fails while the client isn't in the game.
    demo::Role& role();
    void waitForScene(int32_t scene);
    // Moves the clock of client and server on by this number of days.
    void passDays(double days);
    // Makes today the day number `day` since the opening of the server. Without this, tests begin on the sixth day.
    void setDay(demo::Role& role, int32_t day);
    // Takes this amount of life and all mana from the player's character, so that potions are of use to him.
    void weaken(int64_t life);
    // Kills all monsters in the scene of the character.
    static void killAll(demo::Role& role);
    // Moves a character into a scene, also into a dungeon, without its price. False if his level is too low for it.
    static bool take(demo::Role& role, int32_t scene, Cell cell);
    // Asks the server to let the player into a dungeon or a battle, as the buttons of windows do.
    static void askForDungeon(int32_t dungeon);
    static void askForBattle(int32_t scene);
    // Lets the player's character walk to a cell, also in another scene. Without a cell he walks to the scene.
    static void walkTo(int32_t scene, std::optional<Cell> cell = {});
    // Automatic fighting: the client selects the monsters and attacks them for the player.
    static void startAutoFight();
    static void stopAutoFight();
    static bool isAutoFighting();
    // Taps this cell of the map, which must be on the screen.
    void tapMap(Cell cell, int times = 1);

    // Lets client and server run for this number of frames.
    void frames(int count = 1);
    // Called in each frame before the client. Runs the server; derived classes can add more.
    virtual void turn();
    void seconds(double seconds) { frames(static_cast<int>(seconds * 60)); }
    // Lets time pass until `holds` returns true. After `longest` seconds the test fails, and the failure says `what` it
    // has waited for.
    template <class F> void until(const std::string& what, F holds, double longest = 20, At at = At::current()) {
        for (int left = static_cast<int>(longest * 60); !holds(); --left) {
            if (!left) fail("waited in vain until " + what, at);
            frames();
        }
    }
    void waitFor(const std::string& path, double longest = 20, At at = At::current()) {
        until(
            "there is " + path, [&] { return isShown(path); }, longest, at);
    }
    void waitForEnd(const std::string& path, double longest = 20, At at = At::current()) {
        until(
            path + " is gone", [&] { return !isShown(path); }, longest, at);
    }
    // Waits until the client has noticed that the connection is lost.
    void waitForLostConnection(double longest = 20, At at = At::current());
    // Waits until the client is connected again and the scene has loaded.
    void waitForReturn(At at = At::current());

    bool isShown(const std::string& path) const { return find(path) != nullptr; }
    // The component with this path. The test fails if it isn't on the screen or has another class than T.
    template <class T = UIBase3D> T& the(const std::string& path, At at = At::current()) {
        auto* part = dynamic_cast<T*>(find(path));
        if (!part) fail("there is no " + path + " of this kind on the screen", at);
        return *part;
    }
    // The text of the label with this path.
    std::string text(const std::string& path, At at = At::current());
    // Whether any label on the screen contains this text. Used for messages that appear anywhere.
    static bool isToldOf(const std::string& text);
    // Whether a component or one of its children contains this text.
    static bool isSaid(const Node3D& from, const std::string& text);
    // The number of items of this kind that the player has, as the client knows it.
    static int64_t count(int32_t cid);

    // Taps the middle of a component. Fails if another component lies over it. If the client ignores the tap, because
    // the component still waits for an answer of the server, it is repeated for up to a second.
    void tap(const std::string& path, At at = At::current());
    // Taps once. False if the client ignores the tap.
    bool tapAtOnce(const std::string& path, At at = At::current());
    // Taps twice in quick succession on the same place, even if another component lies there at the second tap.
    void tapTwice(const std::string& path, At at = At::current());
    // Drags a component by this distance, in units of the layouts, within this number of frames.
    void drag(const std::string& path, double dx, double dy, int frames = 10, At at = At::current());
    // Taps an input field and types a text into it.
    void type(const std::string& path, const std::string& text, At at = At::current());
    // Opens the window with this key, such as "beibao" for the bag, at one of its tabs.
    void open(const std::string& key, int tab = 0);
    // Opens the page of an activity, in a window with the pages of several activities. `part` is a component of the
    // page: the function waits until it is shown.
    void openPage(int32_t activity, const std::string& part, const std::string& window = "fuli");
    // Closes the windows that tell the player of new items, skills and VIP levels.
    void closeNotices();
    // Waits for the next question and answers it with yes.
    void confirm(At at = At::current());
    // Taps the button with this label in the tip of an item.
    void choose(const std::string& action, At at = At::current());
    void press(Key key);
    void touch(Input::Kind kind, DevicePoint place);
    // Taps the edge of the screen, outside the open window and where there is no button.
    void touchBeside();

    // Saves the screen as NAME.png in the folder "pictures" of the build, for developers to look at.
    void picture(const std::string& name);

    std::unique_ptr<demo::Server> server;
    std::unique_ptr<MobileMain> game;
    // Checks that the player loses only what he has agreed to. A test that takes something from him directly calls
    // noteTap() before, as if he had tapped.
    Purse purse;
    const std::string folder;  // contains the saved files of client and server
    int drawnOnceIn = 1;       // with 3, for example, only each third frame is computed, as on a slow phone

private:
    // Reports a failure at this line of the test, and ends the test.
    [[noreturn]] void fail(const std::string& why, At at);
    // Null if there is no such component on the screen.
    UIBase3D* find(const std::string& path) const;
    // Where the middle of this component is on the screen of the device.
    DevicePoint middle(const std::string& path, At at);

    double time_ = 0;  // since the start of the test, in milliseconds
};

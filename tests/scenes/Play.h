#pragma once
#include "app/MobileMain.h"
#include "gamedata/Cell.h"
#include "scenes/Purse.h"
#include "Server.h"
#include "velm/UIBase3D.h"

#include <gtest/gtest.h>

#include <source_location>

// Plays the real client against the real server, as a person does: it sees what is on the screen, and has fingers and
// a keyboard. Both run on one clock, as fast as the machine can.
//
// Parts are named by a path, such as "denglu/btn_denglu": a window by its layout or name, and what is in it by its
// name.
class Play : public testing::Test {
protected:
    using At = std::source_location;  // where the test asks: a failure names it

    Play();
    ~Play() override;

    Value device = Value::object();  // what each start of the game is told of it, such as its phone and width
    // Ends the server when there is one, and lets another go on with what it has saved. Then start() or enterGame().
    void startServer();

    // Starts the client, with launch parameters besides those that lead it to the server. The folder with what it has
    // saved stays from start to start.
    void start(const Value& parameters = {});
    void stop();

    // Goes on until this account's first character stands in its scene. A new account gets one.
    void enterGame(const std::string& account = "test1", const Value& parameters = {});
    // The same for somebody who has been playing for long.
    demo::Role& enterGrown(int32_t lvl);
    static void grow(demo::Role& role, int32_t lvl);
    // Who has left comes back at this time of the first day.
    void enterAt(int hours, int minutes);
    void makeGuild(demo::Role& leader);
    demo::Role& role();  // as the server has it, while he plays
    void waitForScene(int32_t scene);
    // The server's days: by its clock, and since it was opened. Who plays notices that.
    void passDays(double days);
    void setDay(demo::Role& role, int32_t day);
    // He lacks so much life, and all his magic, and sees it: potions help.
    void weaken(int64_t life);
    // All monsters of the scene fall by his hand.
    static void killAll(demo::Role& role);
    // Also into a dungeon, without paying at its door; not where somebody of his level can't be.
    static bool take(demo::Role& role, int32_t scene, Cell cell);
    // With a finger, which must find it on the screen; more than once by who taps on and on, wherever the map moves.
    void tapMap(Cell cell, int times = 1);

    void frames(int count = 1);
    // What happens in each frame besides the client.
    virtual void turn();
    void seconds(double seconds) { frames(static_cast<int>(seconds * 60)); }
    // Lets time pass until it holds; fails the test when it hasn't after so many seconds.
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

    bool isShown(const std::string& path) const { return find(path) != nullptr; }
    template <class T = UIBase3D> T& the(const std::string& path, At at = At::current()) {
        auto* part = dynamic_cast<T*>(find(path));
        if (!part) fail("there is no " + path + " of this kind on the screen", at);
        return *part;
    }
    std::string text(const std::string& path, At at = At::current());
    static bool isToldOf(const std::string& text);                    // anywhere, as notices are
    static bool isSaid(const Node3D& from, const std::string& text);  // on a part, or on what lies in it
    static int64_t count(int32_t cid);                                // of these things, as the client knows it

    // With the tip of a finger, in the middle of the part. Fails when something else lies over it. He taps until it
    // counts; who is in a hurry taps once, whether or not it does, or twice, wherever the second tap goes.
    void tap(const std::string& path, At at = At::current());
    bool tapAtOnce(const std::string& path, At at = At::current());
    void tapTwice(const std::string& path, At at = At::current());
    // In units of the screen's layout.
    void drag(const std::string& path, double dx, double dy, int frames = 10, At at = At::current());
    void type(const std::string& path, const std::string& text, At at = At::current());
    // The window of this key, as a button opens it.
    void open(const std::string& key, int tab = 0);
    // The page of an activity, in the window that holds several; `part` tells that it is there.
    void openPage(int32_t activity, const std::string& part, const std::string& window = "fuli");
    void closeNotices();                                            // of things that have come
    void confirm(At at = At::current());                            // says yes to the question that comes
    void choose(const std::string& action, At at = At::current());  // of those that an item's tip offers
    void press(Key key);
    void touch(Input::Kind kind, DevicePoint place);
    void touchBeside();  // what is open: at the edge, where no button lies that would open something else

    // Keeps what is on the screen as NAME.png in the build folder "pictures", to be looked at.
    void picture(const std::string& name);

    std::unique_ptr<demo::Server> server;
    std::unique_ptr<MobileMain> game;
    Purse purse;  // hears what takes something from him in a test, as from a finger, by isTouched()
    const std::string folder;
    int drawnOnceIn = 1;  // frames: a slow phone leaves some out, and as much happens in less work

private:
    [[noreturn]] void fail(const std::string& why, At at);
    UIBase3D* find(const std::string& path) const;
    DevicePoint middle(const std::string& path, At at);

    double time_ = 0;
};

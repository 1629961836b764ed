#pragma once
#include "engine/io/IO.h"
#include "folders.h"
#include "interface.h"
#include "net/ConnectionManager.h"
#include "patiently.h"
#include "script/session.h"

// A session of the game with the pictures, layouts, tables and texts of the demo world, but without a server. The test
// looks at the screen and taps on it.
struct Kit : GameFolders, Interface {
    // Loads all tables of the demo world, or only those in `tables` if there are any.
    explicit Kit(int width = 1280, int height = 720, std::initializer_list<std::string_view> tables = {});
    ~Kit() override;

    // Runs frames of the game. Files are loaded meanwhile.
    void frame(int count = 1);
    void seconds(double seconds) { frame(static_cast<int>(seconds * 60)); }
    // Runs frames until the condition holds. The test fails if it still doesn't after a minute.
    template <class F> void until(F holds) {
        EXPECT_TRUE(patiently(holds, [this] { frame(); }));
    }
    // Writes what is on the screen now into the folder "pictures" of the build. No test compares these pictures: the
    // developers look at them now and then.
    static void keepPicture(const std::string& name);
    // Adds rows to a table of the game, as JSON. A row with a known id replaces that of the demo world.
    static void addRows(const char* table, const char* rows);
    // Passes a message to the game as if the server had sent it.
    template <class... T> static void answer(Incoming message, const T&... body) {
        Writer writer;
        (writer.put(body), ...);
        ConnectionManager::getConnection().dispatch({{message.id}, writer.bytes});
    }
    // Adds an animation to the package: a small square that flashes in so many frames.
    static void addAnimation(const std::string& category, const std::string& name, int frames = 2, int action = 0,
                             int directions = 1);

    IO io;
    std::unique_ptr<Session> game;
};

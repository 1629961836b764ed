#pragma once
#include "engine/io/IO.h"
#include "folders.h"
#include "interface.h"
#include "net/ConnectionManager.h"
#include "patiently.h"
#include "script/session.h"

// A session on the small interface, with the pictures, layouts, tables and texts of the demo world's package.
struct Kit : GameFolders, Interface {
    // Of the tables only these, where some are named.
    explicit Kit(int width = 1280, int height = 720, std::initializer_list<std::string_view> tables = {});
    ~Kit() override;

    // Files come meanwhile.
    void frame(int count = 1);
    void seconds(double seconds) { frame(static_cast<int>(seconds * 60)); }
    template <class F> void until(F holds) {
        EXPECT_TRUE(patiently(holds, [this] { frame(); }));
    }
    // What is on the screen now, into the folder "pictures" of the build: somebody looks at it now and then. What lacks
    // a skin or a part warns, and fails the test.
    static void keepPicture(const std::string& name);
    // Rows of the game's data besides those of the demo world, as JSON.
    static void addRows(const char* table, const char* rows);
    // What the server would send.
    template <class... T> static void answer(Incoming message, const T&... body) {
        Writer writer;
        (writer.put(body), ...);
        ConnectionManager::getConnection().dispatch({{message.id}, writer.bytes});
    }
    // An animation that flashes in so many frames, as the package would bring it.
    static void addAnimation(const std::string& category, const std::string& name, int frames = 2, int action = 0,
                             int directions = 1);

    IO io;
    std::unique_ptr<Session> game;
};

#pragma once
#include "engine/io/IO.h"
#include "folders.h"
#include "interface.h"
#include "session/session.h"

// A session on the small interface, with the pictures and layouts of the demo world's package.
struct Kit : GameFolders, Interface {
    explicit Kit(int width = 1280, int height = 720);
    ~Kit() override;

    // Files come meanwhile.
    void frame(int count = 1);
    void seconds(double seconds) { frame(static_cast<int>(seconds * 60)); }
    template <class F> void until(F holds) {
        for (int i = 0; i < 2000 && !holds(); ++i) frame(), usleep(500);
        EXPECT_TRUE(holds());
    }
    // An animation that flashes in so many frames, as the package would bring it.
    static void addAnimation(const std::string& category, const std::string& name, int frames = 2, int action = 0,
                             int directions = 1);

    IO io;
    std::unique_ptr<Session> game;
};

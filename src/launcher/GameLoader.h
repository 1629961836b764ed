#pragma once
#include "velm/UIBase3D.h"

class MainPatchLoader;
class Mloading;
class UILabel;
class URLMonitor;

// The first screen after the start of the game. It shows a film or pictures, asks the player to install a newer version
// of the application if there is one, and updates the game's files.
class GameLoader : public UIBase3D {
public:
    // `complete` is called when the game's files can be used.
    explicit GameLoader(Callback complete);

    // Starts from the beginning, because the player has chosen a server with other files.
    void reload();
    void updateLayout() override;

    std::string verStr;  // the versions of the application and of its files, to be shown to the player

private:
    void waitForNetwork();
    void networkReached();
    void showFilm();
    void showSplash();
    void splashCame(bool isLoaded);
    void loadVersion();
    void compareVersion();
    void askForUpdate(const std::string& text);
    void openLink();
    void init();
    void updated();
    void finishSoon();
    void finish();
    void showVersion();

    Callback complete_;
    std::shared_ptr<Mloading> lod_;         // the loading screen, which is shown after the film or the pictures
    std::shared_ptr<MainPatchLoader> pat_;  // updates the files
    std::shared_ptr<URLMonitor> network_;   // exists while the game waits for access to the network
    size_t splashes_ = 0;                   // number of the pictures that were shown
    UILabel* version_ = nullptr;
    bool isUpdateOptional_ = false;  // the player can go on with his version of the application
};

#pragma once
#include "velm/UIBase3D.h"

class MainPatchLoader;
class Mloading;
class UILabel;
class URLMonitor;

// What every start begins with, before other files are read: a film or pictures to look at, the question whether there
// is a newer application, and the update of the files.
class GameLoader : public UIBase3D {
public:
    // `complete` is called once the files can be used.
    explicit GameLoader(Callback complete);

    // Does it all again, for the files of other servers.
    void reload();
    void updateLayout() override;

    std::string verStr;  // which versions the player has

private:
    void showFilm();
    void showSplash();
    void splashCame(bool came);
    void waitForNetwork();
    void networkReached();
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
    std::shared_ptr<Mloading> lod_;
    std::shared_ptr<MainPatchLoader> pat_;
    std::shared_ptr<URLMonitor> network_;
    size_t splashes_ = 0;  // shown so far
    UILabel* version_ = nullptr;
    bool mayGoOn_ = false;  // with the application as it is
};

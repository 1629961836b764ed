#pragma once
#include "screens/panels/MenuParams.h"
#include "script/session.h"

#include <map>

class Dialog;

// Opens and closes panels by their keys, such as "beibao" for the bag. A panel is created when it is opened for the
// first time, and exists until the session ends.
class UIopenManager : public Owner {
public:
    // Opens or closes a panel, as the request says. If the player may not open it yet, he is told why.
    static void Open(const MenuParams& request);
    static bool isOpen(std::string_view key);
    // The panel, whether it is shown or not. Null before it was opened for the first time.
    static Dialog* getDiaog(std::string_view key);
    static void closeDialog(std::string_view key);
    // Enters an existing window under this key, in place of the previous one.
    static void addDiaog(const std::string& key, std::shared_ptr<Dialog> panel);
    // Fills all open windows again, after the connection was lost or another day has begun. They request their data and
    // keep their tab. While the player is typing or touches the screen, or while answers are missing, this waits.
    static void showAnew();

    // Closes the panel when this creature or thing has left the scene, or is more than `cells` cells away from the
    // player.
    static void addDisclose(int64_t id, const std::string& key, int cells = 8);

    // Whether a panel is open that takes the place of the whole main screen. The game world then takes no taps.
    static bool isOpenModule();

    UIopenManager();

private:
    // A panel that is closed when the player goes away from something in the scene.
    struct Watch {
        int64_t id;
        std::string key;
        int cells;
    };
    void open(const MenuParams& request);
    Dialog* create(const std::string& key);
    void show(Dialog& panel, const MenuParams& request);
    void closeForNewScene();
    void tellMainScreen();
    void checkDistances();

    std::map<std::string, std::shared_ptr<Dialog>, std::less<>> panels_;
    std::vector<Watch> watches_;
    double lastPlayTime_ = 0;
    bool isOpenModule_ = false;
    bool isShowing_ = false;  // a panel is being opened
};

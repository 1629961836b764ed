#pragma once
#include "screens/panels/MenuParams.h"
#include "script/session.h"

#include <map>

class Dialog;

// Opens panels by their keys. Each is made when it is opened first, and kept for the session.
class UIopenManager : public Owner {
public:
    // Whatever stands against it is told to the player, and nothing else happens.
    static void Open(const MenuParams& request);
    static bool isOpen(std::string_view key);
    // The panel, shown or not; nothing before it was opened first.
    static Dialog* getDiaog(std::string_view key);
    static void closeDialog(std::string_view key);
    // One that is there already opens under this key from now on, in place of an earlier one.
    static void addDiaog(const std::string& key, std::shared_ptr<Dialog> panel);
    // A link was lost, or another day began: what is open asks anew, as if it was opened now at the tab that it shows.
    // It waits for what the session has asked.
    static void showAnew();

    // Closes the panel when this thing of the scene is gone, or is farther away than so many cells.
    static void addDisclose(int64_t id, const std::string& key, int cells = 8);

    // A panel is up that stands for the whole screen: the world takes no taps, and the main screen steps back.
    static bool isOpenModule();

    UIopenManager();

private:
    struct Watch {
        int64_t id;
        std::string key;
        int cells;
    };
    void open(const MenuParams& request);
    Dialog* create(const std::string& key);
    void show(Dialog& panel, const MenuParams& request);
    void tellMainScreen();
    void checkDistances();

    std::map<std::string, std::shared_ptr<Dialog>, std::less<>> DialogDic_;
    std::vector<Watch> closeArr_;
    double lastPlayTime_ = 0;
    bool isOpenModule_ = false, isShowing_ = false;
};

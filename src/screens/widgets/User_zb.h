#pragma once
#include "base/maps.h"
#include "juese_zbUI.h"
#include "screens/widgets/Itembox.h"

#include <map>

struct UsData;

// The slots with the equipment of a player. Each page shows one kind of equipment. A tap selects a slot and opens the
// tip of its item.
class User_zb : public juese_zbUI {
public:
    enum Page { Worn, Soul, Honour, Divine };

    // With `isOwn` the slots always show the player's own equipment, and usdata() has no effect. `from` is the name of
    // the screen, see Basebox::itemFrom.
    void init(bool isOwn = false, const std::string& from = {});
    void upDateType(int page);
    void usdata(std::shared_ptr<const UsData> shown);
    const UsData* usdata() const;
    void funIndex(
        int set);  // shows the equipment for another class of the player, by its index; -1 for his present class
    int funIndex() const { return set_; }

    void addvo(int part);     // updates a slot after its equipment has changed
    void setVisJia(bool on);  // shows a plus sign on empty slots, which leads to places where the player gets equipment
    void setShowTips(bool on);
    // For scripts whose window has pictures of the worn equipment: img_3 for men and img_32 for women is slot 3. This
    // class then shows the picture while something is worn there.
    void setOtherView(const View& window, int end);
    void selectClickHandler(Callback handler) { select_ = std::move(handler); }  // is called with the selected Basebox*
    void selectItem(Basebox& slot);
    void clearSelected();
    void startOver() override { selected_ = nullptr; }
    Itembox* getitemBox(int slot) const { return valueIn(slots_, slot); }

    Hooks::Item wornAt(int part) const;
    UsData dressed() const;      // a copy of the player with the shown equipment
    int partAt(int slot) const;  // the part of the body for a slot on the present page

private:
    void addSlot(int slot);
    int pictureOf(int slot, int set) const;
    bool isShown(int slot) const;
    void refresh();
    void show(int slot);
    void openMore();

    std::map<int, Itembox*> slots_;                  // by their numbers in the layout: 1 to 12, and 21 to 26
    std::map<int, std::weak_ptr<Node3D>> pictures_;  // see setOtherView
    std::shared_ptr<const UsData> shown_;
    Callback select_;
    Image& frame_ = add<Image>("png.yuanbaozhuanpan.xuanzhong");
    Basebox* selected_ = nullptr;
    std::string from_;
    int page_ = Worn, set_ = -1;
    bool self_ = false, visjia_ = false;
};

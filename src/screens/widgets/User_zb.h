#pragma once
#include "base/maps.h"
#include "juese_zbUI.h"
#include "screens/widgets/Itembox.h"

#include <map>

struct UsData;

// The slots of what somebody wears, one kind of equipment at a time. A tap opens the tip of the item and selects it.
class User_zb : public juese_zbUI {
public:
    enum Page { Worn, Soul, Honour, Divine };

    // `self`: it is the player's own, whoever is set. `from` is the screen in which it stands.
    void init(bool self = false, const std::string& from = {});
    void upDateType(int page);
    void usdata(std::shared_ptr<const UsData> shown);
    const UsData* usdata() const;
    void funIndex(int set);  // what he wears with this one of his classes; -1 for the present one
    int funIndex() const { return set_; }

    void addvo(int part);     // something else is worn there
    void setVisJia(bool on);  // a plus where more can be had
    void setShowTips(bool on);
    // For scripts: pictures of the window stand for what is worn, img_3 for men and img_32 for women.
    void setOtherView(const View& window, int end);
    void selectClickHandler(Callback handler) { select_ = std::move(handler); }  // hears the Basebox*
    void selectItem(Basebox& slot);
    void clearSelected();
    void startOver() override { selected_ = nullptr; }
    Itembox* getitemBox(int slot) const { return valueIn(slots_, slot); }

    Hooks::Item wornAt(int part) const;
    UsData dressed() const;      // as he stands there with all of it
    int partAt(int slot) const;  // on the present page

private:
    bool isShown(int slot) const;
    void refresh();
    void show(int slot);
    void openMore();

    std::map<int, Itembox*> slots_;  // 1 to 12, and 21 to 26
    std::map<int, std::weak_ptr<Node3D>> pictures_;
    std::shared_ptr<const UsData> shown_;
    Callback select_;
    Image& frame_ = add<Image>("png.yuanbaozhuanpan.xuanzhong");
    Basebox* selected_ = nullptr;
    std::string from_;
    int page_ = Worn, set_ = -1;
    bool self_ = false, visjia_ = false;
};

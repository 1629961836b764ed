#pragma once
#include "velm/StageObj.h"
#include "xinshouzhiyinUI.h"

struct DragVO;

// An arrow with a few words beside what the player should tap next. Taps go through it. One is seen at a time: the one
// that was asked for last.
class NewbieView : public xinshouzhiyinUI {
public:
    enum Side : uint8_t { Below, Left, Above, Right };  // of the target

    NewbieView();
    ~NewbieView() override;
    // The frame is a hint under the arrow; 0 is none.
    void showDis(UIBase3D& target, Side side, const std::string& words = "请点击这里", int frame = 0);
    void removeFromParent();
    bool isAtLists = false;  // left of the activities, whose rows would cover its words while they are unfolded
    UIBase3D* disTarget() const { return dynamic_cast<UIBase3D*>(target_.lock().get()); }

private:
    bool isCovered() const;
    void bob();

    static inline std::vector<NewbieView*> asked_;

    std::weak_ptr<Node3D> target_;
    UIPoint place_;
    bool isUpright_ = true;
    int bobbed_ = 0, step_ = 1;  // pixels
};

// Guides the player through the main line: the table "newbie" says for each task what is pointed at. Screens offer
// their parts by name, and an arrow appears when the present task wants it:
//   session<NewbieControl>().show("npc_renwu", but_wcrw);
class NewbieControl : public Owner {
public:
    // `step` tells the parts of one screen that are guided to one after the other.
    bool show(std::string_view type, UIBase3D& part, int step = 0, std::optional<NewbieView::Side> side = {});
    // A part of the screen that the table names.
    bool showIn(const View& screen, std::string_view type, int step = 0, std::optional<NewbieView::Side> side = {});
    // Whether the main task wants this to be used or put on.
    static bool isWanted(const DragVO& item);
    // When it points at this.
    void removeFormlast(std::string_view type);
    void removeSelf();
    bool haveParent() const { return arrow_ && arrow_->parent(); }
    std::string lastTarget;  // what it pointed at last

private:
    std::shared_ptr<NewbieView> arrow_;
};

#pragma once
#include "velm/StageObj.h"
#include "xinshouzhiyinUI.h"

struct DragVO;

// An arrow with a short text that points at the component which the player should tap next. It takes no touches itself.
// If there are several arrows, only the last one is visible.
class NewbieView : public xinshouzhiyinUI {
public:
    enum Side : uint8_t { Below, Left, Above, Right };  // where the arrow stands beside the target

    NewbieView();
    ~NewbieView() override;
    // `frame` is the number of a picture below the arrow with a further hint; 0 shows none.
    void showDis(UIBase3D& target, Side side, const std::string& words = "请点击这里", int frame = 0);
    void removeFromParent();
    bool isAtLists = false;  // points at the list of tasks; the unfolded buttons of the activities would cover its text
    UIBase3D* disTarget() const { return dynamic_cast<UIBase3D*>(target_.lock().get()); }

private:
    UIPoint placeBeside(const UIBase3D& target, Side side) const;
    bool isHidden() const;
    void bob();

    static inline std::vector<NewbieView*> arrows_;  // the last one was shown last

    std::weak_ptr<Node3D> target_;
    UIPoint place_;
    bool isUpright_ = true;      // the arrow moves up and down, or else sideways
    int offset_ = 0, step_ = 1;  // of this movement, in pixels
};

// Guides new players through the main tasks with an arrow. The table "newbie" says at which components the arrow points
// during each task. Windows call show() for such a component, with its name in the table, and the arrow appears only if
// the present task needs it:
//   session<NewbieControl>().show("npc_renwu", but_wcrw);
class NewbieControl : public Owner {
public:
    // `step` is the number of the component if the table guides the player to several in the same window. Returns
    // whether the arrow is shown.
    bool show(std::string_view type, UIBase3D& part, int step = 0, std::optional<NewbieView::Side> side = {});
    // Shows the arrow at a component of the window `screen`, if the present task needs it. The name of the component is
    // taken from the table. Returns whether the arrow is shown.
    bool showIn(const View& screen, std::string_view type, int step = 0, std::optional<NewbieView::Side> side = {});
    // Whether the main task asks the player to use this item or to put it on.
    static bool isWanted(const DragVO& item);
    // Removes the arrow if it points at the component with this name.
    void removeFormlast(std::string_view type);
    void removeSelf();
    bool haveParent() const { return arrow_ && arrow_->parent(); }
    std::string lastTarget;  // the name of the last component in the table

private:
    std::shared_ptr<NewbieView> arrow_;
};

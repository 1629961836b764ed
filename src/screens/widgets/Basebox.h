#pragma once
#include "velm/Image.h"

class Clip;
class UILabel;
struct DragVO;

// The square cell that shows an item or a skill, with all marks that tell of it. A tap opens its tip.
class Basebox : public Image {
public:
    explicit Basebox(std::string_view skin = "png.comp.gezi_beibao1") : Basebox(skin, 70) {}

    // Nothing empties it. Catalogue ids from 1000 to 3499 aren't items: they mark cells that can't be used yet.
    virtual void data(std::shared_ptr<const DragVO> value);
    const std::shared_ptr<const DragVO>& data() const { return data_; }
    // So many of an item of the catalogue.
    void show(int32_t cid, double counts = 1);
    void clear() { data(nullptr); }
    // The address of its picture.
    const std::string& icon() const { return icon_.skin(); }

    // For slots that are used in a way of their own. They count from the next value on.
    bool isSkill = false;
    bool isShowZhenbao = false;  // items have another picture among treasures
    bool isKuan = true;          // the ground tells the quality,
    bool isShowColor = true;     // and so does the frame
    bool isShowCounts = true;

    // Where it stands. The tip has buttons for that, and in the bag a second tap uses the item.
    std::string itemFrom;
    bool showTips = true, isShowTipsBut = true;
    // What a second tap does; it takes the value as std::shared_ptr<const DragVO>. The first tap waits for it.
    void doubleHandler(Callback handler) { double_ = std::move(handler); }

    bool lock() const { return lock_; }
    void lock(bool on);  // grey, and out of reach
    bool itemSelect() const { return itemSelect_; }
    void itemSelect(bool on);  // ticked
    void showbind(bool on);
    void showreglvl(int level);  // "+5"

    using Image::height;
    using Image::width;
    void width(double value) override;
    void height(double value) override;
    void setImageSize(double w, double h);
    void receive(const UIMouseEvent& event) override;

    // A mark of this name: it is made when it is needed first, and the next value hides it.
    template <class T> T& mark(std::string_view name, double x, double y) {
        Node3D* known = getChildByName(name);
        T& made = known ? static_cast<T&>(*known) : add<T>();
        made.name = name;
        made.setPosition(x, y);
        made.visible(true);
        return made;
    }

    int index = 0;       // its place in a grid
    const double itemW;  // its usual size

protected:
    Basebox(std::string_view skin, double size);

private:
    void showIcon(const DragVO& value);
    void showQuality(const DragVO& value);
    void arrange();
    void hideMarks();
    void tapped();
    void tappedTwice();
    bool isUsed() const { return itemFrom == "beibao" && showTips; }  // by a second tap, where nothing is chosen

    std::shared_ptr<const DragVO> data_;
    Image& ground_ = add<Image>();
    Image& icon_ = add<Image>();
    UILabel& counts_;
    const int parts_;  // the children so far; what comes behind them are marks
    Callback double_;
    bool lock_ = false, itemSelect_ = false;
};

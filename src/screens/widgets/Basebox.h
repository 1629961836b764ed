#pragma once
#include "velm/Image.h"

class Clip;
class UILabel;
struct DragVO;

// A square slot that shows an item or a skill, with marks for its level, its quality and so on. A tap opens the tip of
// the item.
class Basebox : public Image {
public:
    explicit Basebox(std::string_view skin = "png.comp.gezi_beibao1") : Basebox(skin, 70) {}

    // Shows an item or a skill; null empties the slot. An object with a catalogue id from 1000 to 3499 isn't an item,
    // but marks a slot that the player can't use yet.
    virtual void data(std::shared_ptr<const DragVO> value);
    const std::shared_ptr<const DragVO>& data() const { return data_; }
    // Shows an item by its catalogue id, with a count.
    void show(int32_t cid, double counts = 1);
    void clear() { data(nullptr); }
    // The address of the item's picture.
    const std::string& icon() const { return icon_.skin(); }

    // How the slot shows its content. A change takes effect with the next data().
    bool isSkill = false;
    bool isShowZhenbao = false;  // uses the second picture of an item, for treasures
    bool isKuan = true;          // the background shows the quality
    bool isShowColor = true;     // a coloured frame shows the quality
    bool isShowCounts = true;

    // The screen to which the slot belongs, such as "beibao" for the bag. It decides which buttons the tip has. In the
    // bag a double tap uses the item.
    std::string itemFrom;
    bool showTips = true, isShowTipsBut = true;  // a tap opens the tip; the tip has buttons
    // Sets what a double tap does. The handler gets a std::shared_ptr<const DragVO>. The tip then opens a little later,
    // because the slot has to wait for a possible second tap.
    void doubleHandler(Callback handler) { double_ = std::move(handler); }

    bool lock() const { return lock_; }
    void lock(bool on);  // a locked slot is grey and takes no taps
    bool itemSelect() const { return itemSelect_; }
    void itemSelect(bool on);  // shows a tick
    void showbind(bool on);
    void showreglvl(int level);  // "+5"

    using Image::height;
    using Image::width;
    void width(double value) override;
    void height(double value) override;
    void setImageSize(double w, double h);
    void receive(const UIMouseEvent& event) override;

    // Shows a mark on the slot, such as a star, and returns it. Each name stands for one mark, which is created at the
    // first call. The next data() hides all marks.
    template <class T> T& mark(std::string_view name, double x, double y) {
        Node3D* known = getChildByName(name);
        T& made = known ? static_cast<T&>(*known) : add<T>();
        made.name = name;
        made.setPosition(x, y);
        made.visible(true);
        return made;
    }

    int index = 0;       // of the slot in a grid
    const double itemW;  // the usual width and height

protected:
    Basebox(std::string_view skin, double size);

private:
    void showIcon(const DragVO& value);
    void showQuality(const DragVO& value);
    void showFrame(int color);
    void arrange();
    void hideMarks();
    void tapped();
    void tappedTwice();
    bool isUsedByDoubleTap() const { return itemFrom == "beibao" && showTips; }

    std::shared_ptr<const DragVO> data_;
    Image& ground_ = add<Image>();
    Image& icon_ = add<Image>();
    UILabel& counts_;
    const int partCount_;  // the number of fixed children; all children after them are marks
    Callback double_;
    bool lock_ = false, itemSelect_ = false;
};

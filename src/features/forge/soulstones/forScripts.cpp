// A row of equal pictures, such as stars, of which some are lit. Only the windows of scripts have it.
#include "script/Offer.h"
#include "velm/Box.h"
#include "velm/Image.h"

namespace {

class BaoShiBox : public Box {
public:
    // `darkSkin` and `litSkin` are the two pictures. `distance` is the distance from one to the next in pixels.
    void fill(const std::string& darkSkin, const std::string& litSkin, int count, double distance) {
        darkSkin_ = darkSkin;
        litSkin_ = litSkin;
        setSize(200, 50);
        for (int i = 0; i < std::min(count, maxCount); ++i) add<Image>(darkSkin).x(distance * i);
    }
    void setDates(int index) {  // lights up one picture
        if (index >= 0 && index < numChildren()) imageAt(index).skin(litSkin_);
    }
    void cleactBox() {  // makes all of them dark
        for (int i = 0; i < numChildren(); ++i) imageAt(i).skin(darkSkin_);
    }

private:
    static constexpr int maxCount = 100;
    Image& imageAt(int index) { return static_cast<Image&>(*children()[static_cast<size_t>(index)]); }

    std::string darkSkin_, litSkin_;
};

const OfferAs created(
    "BaoShiBox.new",
    [](std::string darkSkin, std::string litSkin, int count, double distance) -> std::shared_ptr<Owner> {
        auto box = make<BaoShiBox>();
        box->fill(darkSkin, litSkin, count, distance);
        return box;
    },
    "", "", 7, 30);
const OfferMember members[] = {{"setDates", &BaoShiBox::setDates}, {"cleactBox", &BaoShiBox::cleactBox}};

}  // namespace

// A row of marks that only scripts put into their windows: one for each slot.
#include "script/Offer.h"
#include "velm/Box.h"
#include "velm/Image.h"

namespace {

class BaoShiBox : public Box {
public:
    void fill(const std::string& dark, const std::string& lit, int count, double pitch) {
        dark_ = dark;
        lit_ = lit;
        setSize(200, 50);
        for (int i = 0; i < std::min(count, most); ++i) add<Image>(dark).x(pitch * i);
    }
    void setDates(int place) {
        if (place >= 0 && place < numChildren()) at(place).skin(lit_);
    }
    void cleactBox() {
        for (int i = 0; i < numChildren(); ++i) at(i).skin(dark_);
    }

private:
    static constexpr int most = 100;
    Image& at(int place) { return static_cast<Image&>(*children()[static_cast<size_t>(place)]); }

    std::string dark_, lit_;
};

const OfferAs made(
    "BaoShiBox.new",
    [](std::string dark, std::string lit, int count, double pitch) -> std::shared_ptr<Owner> {
        auto marks = make<BaoShiBox>();
        marks->fill(dark, lit, count, pitch);
        return marks;
    },
    "", "", 7, 30);
const OfferMember members[] = {{"setDates", &BaoShiBox::setDates}, {"cleactBox", &BaoShiBox::cleactBox}};

}  // namespace

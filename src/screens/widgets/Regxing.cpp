/*
 * Lets scripts create a row of stars, 200 by 50 in size, with default pictures for those they
 * leave out.
 */
#include "screens/widgets/Regxing.h"

#include "script/Offer.h"

// Scripts name the dark marks first.
static const OfferAs made(
    "Regxing.new",
    [](std::string dark, std::string lit, std::string grey) -> std::shared_ptr<Owner> {
        auto stars = make<Regxing>();
        // skin() takes the lit picture first, so the first two change places.
        stars->skin(lit, dark, grey);
        stars->setSize(200, 50);
        return stars;
    },
    "png.comp.xing2", "png.comp.xing1", "png.comp.tipsxinghui");

#include "screens/alerts/SystemAlert.h"

#include "screens/alerts/writeMiddle.h"
#include "script/Offer.h"
#include "velm/UILayout.h"

// Places the message in the middle of the screen, and behind it a dark veil that covers the whole screen. The OK button
// is hidden if there is no callback for it.
SystemAlert::SystemAlert(const std::string& text, Callback ok) {
    constexpr double largerThanAnyCanvas = 3000;
    auto veil = make<Image>("1");  // the skin "1" is a plain area
    veil->setSize(largerThanAnyCanvas, largerThanAnyCanvas);
    veil->setPosition(-largerThanAnyCanvas / 2, -largerThanAnyCanvas / 2);
    veil->color(0);
    veil->alpha(0.4);
    addAt(veil);
    showIf(false, dontAskBox, crossButton);
    showIf(ok.alive(), okButton);
    okButton.clickHandler(std::move(ok));
    setText(text);
    UILayout::layout(*this, {Anchor::Middle, Anchor::Middle});
}

void SystemAlert::setText(const std::string& text) {
    textLabel.y(top_);
    writeMiddle(textLabel, text);
}

// All scripts share one SystemAlert. They set what its button does:
//   SystemAlert.getInstance().but_1.clickHandler = closes
static const Registered<SystemAlert> ofScripts;
static const OfferMember says("setText", [](SystemAlert& notice, std::string text) {
    notice.setText(text);
    notice.okButton.visible(true);
});

/*
 * Keeps a text as styled runs in a TextLayout and puts off the costly steps until a result is
 * needed. Changes to the text or its layout only mark it as outdated, unless it shows pictures.
 * laidOut() arranges the characters for measuring and drawing, and prepare() then turns them into
 * quads. Pictures are child nodes tied to a placeholder character by its index, so both have to be
 * added and cleared together.
 */
#include "engine/text/TextField.h"

#include "base/maps.h"
#include "base/text.h"
#include "engine/text/CharSet.h"
#include "engine/text/TextMaterial.h"

namespace {

constexpr char32_t pictureSign = 0xE779;  // the character that stands for a picture

}  // namespace

TextField::TextField(std::string_view text, std::string_view font, int fontSize, uint32_t color) : font_(font) {
    // The style comes first, because append() copies it into the run. The parameters hide the
    // methods `color` and `text`, so those calls need the class name.
    plain_.fontSize = fontSize;
    TextField::color(color);
    TextField::text(text);
}

void TextField::text(std::string_view value) {
    // After htmlText() even an equal text is set anew, or the runs would keep the styles of the
    // markup.
    if (value == text_ && htmlText_.empty()) return;
    clear();
    if (value.find("\\n") == value.npos) append(value, {plain_});
    else append(replaceAll(std::string(value), "\\n", "\n"), {plain_});
}

void TextField::htmlText(std::string_view value) {
    clear();
    htmlText_ = value;
    Markup markup = readMarkup(value, plain_);
    links_ = std::move(markup.links);
    for (const MarkupRun& run : markup.runs)
        if (run.picture.empty()) append(run.text, {run.style});
        else appendImgTag(run);
}

void TextField::clear() {
    for (auto& [index, picture] : shownPictures_) picture->removeSelf();
    shownPictures_.clear();
    text_.clear();
    htmlText_.clear();
    links_.clear();
    layout_.clear();
    material = nullptr;
    changed();
}

void TextField::append(std::string_view text, const TextLayout::Run& run) {
    text_ += text;
    layout_.append(text, run);
    if (!text.empty()) material = &TextMaterial::getInstance();
}

// A picture with an unknown id leaves an empty place.
void TextField::appendImgTag(const MarkupRun& tag) {
    // Without any registered picture the tag is dropped and takes no place.
    if (pictures_.empty()) return;
    appendPicture(valueIn(pictures_, tag.picture), {tag.style, tag.width});
}

void TextField::appendPicture(std::shared_ptr<Node3D> dis, const TextLayout::Run& run) {
    if (dis) {
        // append() below puts the sign at this index: after "ab" the picture gets 2.
        shownPictures_.emplace_back(layout_.chars.size(), dis.get());
        add(std::move(dis));
    }
    std::string sign;
    appendCharacter(sign, pictureSign);
    append(sign, run);
}

// If the present text ends with a link, the new text belongs to that link as well.
void TextField::appendText(std::string_view value) {
    TextStyle style = plain_;
    if (!layout_.runs.empty()) style.link = layout_.runs.back().style.link;
    append(value, {style});
    changed();
}

void TextField::appendImg(std::shared_ptr<Node3D> dis, double xadvance) {
    appendPicture(std::move(dis), {plain_, std::trunc(xadvance)});
    changed();
}

template <class T> void TextField::restyle(T TextStyle::*part, T value) {
    plain_.*part = value;
    for (TextLayout::Run& run : layout_.runs) change(run.style.*part, value);
}

void TextField::fontSize(int value) { restyle(&TextStyle::fontSize, value); }
void TextField::underline(int thickness) { restyle(&TextStyle::underline, thickness); }

void TextField::a(double value) {
    auto alpha = static_cast<uint32_t>(std::clamp(value, 0.0, 1.0) * 255);
    Node3D::color(alpha << 24 | (Node3D::color() & 0xFFFFFF));
}

// The upper byte holds the alpha from a() and is kept. A new colour needs a new layout, since dark
// text has no outline and the quads carry the colour.
void TextField::color(uint32_t value) {
    value &= 0xFFFFFF;
    Node3D::color((Node3D::color() & 0xFF000000) | value);
    restyle(&TextStyle::color, value);
}

// A text with pictures is laid out at once. Its pictures are nodes of their own, and need their places before the next
// frame is drawn.
void TextField::changed() {
    dirty_ = true;
    if (!shownPictures_.empty()) laidOut();
}

const TextLayout& TextField::laidOut() const {
    // A new scale also counts as a change, for instance when a TextLine moves to a Text with
    // another `dpiScale`. The quads are then outdated too, so `filled_` is reset.
    if (!dirty_ && scale_ == glyphScale()) return layout_;
    scale_ = glyphScale();
    dirty_ = filled_ = false;
    layout_.arrange(scale_);
    for (auto& [index, picture] : shownPictures_) {
        Rectangle place = layout_.boundaries(layout_.chars[index]);
        picture->setPosition(place.x, place.y);
        picture->visible(layout_.chars[index].shown);
    }
    return layout_;
}

std::optional<Rectangle> TextField::getCharBoundaries(int charIndex) const {
    auto& chars = laidOut().chars;
    bool isShown = charIndex >= 0 && charIndex < static_cast<int>(chars.size()) && chars[charIndex].shown;
    if (!isShown) return std::nullopt;
    return layout_.boundaries(chars[charIndex]);
}

std::string TextField::linkAt(double x, double y) const {
    if (!hasATag()) return {};
    for (const TextLayout::Char& c : laidOut().chars) {
        int link = layout_.style(c).link;
        // Links are numbered from 1, and 0 means no link: link 1 is links_[0].
        if (link && c.shown && layout_.boundaries(c).contains(x, y)) return links_[link - 1];
    }
    return {};
}

// Lays the text out if needed, and looks up its characters in the texture. TextMaterial calls this before it draws.
void TextField::prepare() {
    // Read before laidOut() and fill(): if the version changes while they run, the stored number
    // is already old, and the next call looks the characters up again.
    int version = CharSet::getInstance().version;
    laidOut();
    if (filled_ && charSetVersion_ == version) return;
    filled_ = layout_.fill();
    charSetVersion_ = version;
}

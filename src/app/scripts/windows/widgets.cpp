// Offers tools to scripts for their own windows: the size of the display, touches, animations, pictures, lamps,
// colours, layouts, and icons that fly over the screen.
#include "base/HtmlUtil.h"
#include "base/number.h"
#include "engine/core/Engine3D.h"
#include "engine/sprites/Arc.h"
#include "engine/sprites/Image3D.h"
#include "engine/sprites/Lights2D.h"
#include "engine/sprites/LowHPEffect.h"
#include "gamedata/ColorUtil.h"
#include "platform/Window.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/Basebox.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/EffectFly.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/HeXie.h"
#include "velm/Label.h"
#include "velm/ObjFilterUtil.h"
#include "velm/PackMgr.h"
#include "velm/ProgressBar.h"
#include "velm/StringUtils.h"
#include "velm/Styles.h"
#include "velm/TextInput.h"
#include "velm/TS.h"
#include "velm/Tween.h"
#include "velm/UIButton.h"
#include "velm/UILayout.h"
#include "velm/UIMouseMgr.h"

namespace {

const Offer<&StageObj::initWidth, &StageObj::initHeight, &StageObj::screenResolutionX, &StageObj::screenResolutionY,
            &StageObj::startWidth, &StageObj::startHeight, &StageObj::mobileWidth, &StageObj::mobileHeight,
            &StageObj::scaleX, &StageObj::scaleY, &StageObj::SCALEV, &StageObj::stageWidth, &StageObj::stageHeight>
    display;
// `Told` holds a function instead of a value, because these values depend on the state of the
// game, such as the size of the screen, and can't be fixed when the table is built.
const OfferAs engineUnits[] = {
    {"Instance3D.current", Told{[] { return Script::getDef("Instance3D"); }}},
    {"Instance3D.width", Told{[] { return StageObj::screenResolutionX; }}},
    {"Instance3D.height", Told{[] { return StageObj::screenResolutionY; }}},
    {"Instance3D.cameraResizeScaleX", Told{[] {
         // The scale is found by converting a step of one to the right: the x of the result is the
         // length of this step in engine units.
         return StageObj::toEngine({1, 0}).x;
     }}},
    {"Instance3D.cameraResizeScaleY", Told{[] {
         // The sign is turned because the vertical axis of the engine runs the other way. If a
         // step of one down gives -1.5, scripts read 1.5.
         return -StageObj::toEngine({0, 1}).y;
     }}},
};
// The position of a touch in pixels, and the number of the finger.
struct Touch {
    double stageX, stageY;
    int touchPointID;
};
// Null if the event isn't a touch.
std::optional<Touch> touchOf(const ScriptValue& event) {
    // Compares with undefined and doesn't test for truth, because 0 is a valid number of a finger.
    // The event is only converted to a Touch once it is known to have this field.
    return event.get("touchPointID").isUndefined() ? std::nullopt : std::optional(fromScript<Touch>(event));
}
const OfferAs fingers[] = {
    {"GLTouchEvent.getMouseStagePos2",
     [](ScriptValue event) {
         auto touch = touchOf(event);
         // Null tells the script that the event has no position of a touch.
         return touch ? std::optional(DevicePoint{touch->stageX, touch->stageY}) : std::nullopt;
     }},
    {"GLTouchEvent.isSameTouch",
     [](ScriptValue one, ScriptValue other) {
         auto first = touchOf(one), second = touchOf(other);
         // If one of the events isn't a touch, there are no fingers to tell apart, and the answer
         // is true. Fingers 0 and 1 give false, but finger 0 and an event without a number give
         // true.
         return !first || !second || first->touchPointID == second->touchPointID;
     }},
};
// The styles of newly created parts.
const Offer<&Styles::fontSize, &Styles::buttonStateNum, &Styles::labelColor, &Styles::tipTextColor> styles;
// Each style gets its own function, which takes a value of the type of that style, so the argument
// is converted to the right type before it is assigned.
template <auto style> void setStyle(std::remove_pointer_t<decltype(style)> value) { *style = value; }
// A name that ends with "=" stands for an assignment in a script. `buttonStateNum` is missing here
// on purpose of the table's limits: scripts can read it through `styles`, but this table gives
// them no way to write it.
const OfferAs writableStyles[] = {{"Styles.fontSize=", setStyle<&Styles::fontSize>},
                                  {"Styles.labelColor=", setStyle<&Styles::labelColor>},
                                  {"Styles.tipTextColor=", setStyle<&Styles::tipTextColor>}};
const OfferRecord<ToolFlyVo> flight;
// The name is given explicitly, because scripts say Point while the type here is UIPoint.
const OfferRecord<UIPoint> point("Point");
const OfferRecord<Rectangle> rectangle;

// The functions of the game need a part, but scripts may pass null. Then showTishi() returns null,
// hasTarget() returns false and removeTishi() does nothing. Only showTishi() has defaults here; a
// script that calls getTishiClip() passes the skin, the columns and the rows itself.
const OfferAs dots[] = {
    {"AddTishi.showTishi",
     [](UIBase3D* target, bool on, double x, double y, std::string skin, int columns, int rows) {
         return target ? showTishi(*target, on, x, y, skin, columns, rows) : nullptr;
     },
     0, 0, "png.comp.clip_hongdian", 5, 2},
    {"AddTishi.hasTarget", [](UIBase3D* target) { return target && hasTarget(*target); }},
    {"AddTishi.removeTishi",
     [](UIBase3D* target) {
         if (target) removeTishi(*target);
     }},
    {"AddTishi.getTishiClip",
     [](std::string skin, int columns, int rows) { return getTishiClip(skin, columns, rows); }},
    {"AddTishi.getGlipQuan", getGlipQuan},
};

// The unnamed boolean argument of scripts says when an animation is loaded. The game always loads it at once.
const Offer<&UIeffadd::JIHUO, &UIeffadd::SHENGJI> celebrations;
const OfferAs animations[] = {
    {"UIeffadd.addEffect",
     [](double x, double y, std::string name, UIBase3D* target, bool, std::string category, int frameTime) {
         // The unnamed argument is dropped here, and the rest is passed on in the order of the
         // game's function. addClipEffect() also changes the order: scripts give the size before
         // the category, and the game wants it after.
         return UIeffadd::addEffect(x, y, name, target, category, frameTime);
     },
     nullptr, true, "effect", 0},
    {"UIeffadd.addClipEffect",
     [](double x, double y, std::string name, UIBase3D* target, bool, double width, double height,
        std::string category) { return UIeffadd::addClipEffect(x, y, name, target, category, width, height); },
     nullptr, true, 0, 0, "player"},
    {"UIeffadd.playOnceEff",
     [](std::string name, UIBase3D* target, double x, double y, bool, int frameTime) {
         // This needs a part to play on, so null does nothing. addEffect() differs: it gets the
         // pointer as it is, even if it is null.
         if (target) UIeffadd::playOnceEff(name, *target, x, y, frameTime);
     },
     true, 130},
    {"UIeffadd.playEffert",
     [](std::string name, UIBase3D* target, double x, double y, bool remove) {
         if (!remove) UIeffadd::addEffect(x, y, name, target);
     },
     false},
    {"ClipText.new",
     [](std::string skin, int columns, int rows) -> std::shared_ptr<Owner> {
         return make<ClipText>(skin, columns, rows);
     },
     "png.comp.num.clip_zhanli", 1, 10},
};
// setSourcedata() belongs to GameClip2D, and the other four to MovieClip2D. The false at the end
// is the default for the last argument of setSourcedata().
const OfferMember animationMembers[] = {
    {"setSourcedata", &GameClip2D::setSourcedata, false},
    {"gotoAndPlay", &MovieClip2D::gotoAndPlay},
    {"gotoAndStop", &MovieClip2D::gotoAndStop},
    {"play", &MovieClip2D::play},
    {"stop", &MovieClip2D::stop},
};
const OfferProperty speed("frameSpeed", &MovieClip2D::frameSpeed);

// Lamps. As soon as there is one, the scene is dark except around the lamps:
//   var lamp = new Light2D(); lamp.x = 640; GlobalVar.engine.light2d.addLight(lamp);
const OfferAs lamps[] = {
    {"Light2D.new", []() -> std::shared_ptr<Owner> { return make<Light2D>(); }},
    {"BasicEngine3D.light2d", Told{[]() -> Owner* { return BasicEngine3D::current->light2d.get(); }}},
    {"BasicEngine3D.lowHpEffect", Told{[]() -> Owner* { return BasicEngine3D::current->lowHpEffect.get(); }}},
};
const OfferProperty lampProperties[] = {{"pow", &Light2D::pow}, {"distance", &Light2D::distance}};
// These work on the lights of the running engine, which BasicEngine3D.light2d hands out. That
// object belongs to the engine, and scripts don't create one of their own.
const OfferMember lampMembers[] = {
    {"addLight", &Lights2D::addLight},
    {"removeLight", [](Lights2D& lights, std::shared_ptr<Light2D> lamp) { lights.removeLight(*lamp); }},
};

// A picture that is loaded by its path: var map = new Image3D(0, 0, 1, -1); map.loadImage(UrlManager.getMaxmapurl(id));
const OfferAs picture(
    "Image3D.new",
    [](double width, double height, double scaleX, double scaleY) -> std::shared_ptr<Owner> {
        // If a script leaves out everything, the picture starts with a size of 0 by 0, an x scale
        // of 1 and a y scale of 2. A script that wants the same scale both ways has to pass it.
        return make<Image3D>(width, height, scaleX, scaleY);
    },
    0, 0, 1, 2);
// `color` goes through a pair of functions, because Image3D has a getter and a setter of the same
// name and a plain address would be ambiguous. `loading`, `loaded` and `isLoadErr` let a script
// see how far a loadImage() has come.
const OfferProperty pictureProperties[] = {
    {"imageScaleX", &Image3D::imageScaleX},
    {"imageScaleY", &Image3D::imageScaleY},
    {"offsetX", &Image3D::offsetX},
    {"offsetY", &Image3D::offsetY},
    {"gray", &Image3D::gray},
    {"shadow", &Image3D::shadow},
    {"rotationAble", &Image3D::rotationAble},
    {"color", [](Image3D& picture) { return picture.color(); },
     [](Image3D& picture, uint32_t color) { picture.color(color); }},
    {"defuv", &Image3D::defuv},
    {"key", &Image3D::key},
    {"loading", &Image3D::loading},
    {"loaded", &Image3D::loaded},
    {"isLoadErr", &Image3D::isLoadErr},
    {"twidth", &Image3D::twidth},
    {"theight", &Image3D::theight},
};
const OfferMember pictureMembers[] = {
    {"loadImage",  // the unnamed argument says whether the file is a texture, but its path already tells that
     [](Image3D& image, std::string url, bool, int loadIndex, bool isSaveApp) {
         image.loadImage(url, loadIndex, isSaveApp);
     },
     true, 0, false},
    {"setSize", &Image3D::setSize},
    {"updateUV", [](Image3D&) {}},  // does nothing, because a change of `defuv` takes effect at once
    {"setBlendMode", &Image3D::setBlendMode},
    {"addEventListener",
     [](Image3D& picture, std::string event, ScriptValue f) {
         // "complete" is the only event that is passed on, and others are ignored without a
         // message. A script that wants to know about a failure reads `isLoadErr`.
         if (event == "complete") picture.onComplete(ScriptListener::callback(f));
     }},
};

// Sectors of an ellipse. An Arc is visible. A MaskArc is the mask of another part, which is only visible within the
// sector: picture.mask = new MaskNode(sector).
template <class Sector> std::shared_ptr<Owner> sector(double width, double height, uint32_t sectorColor,
                                                      uint32_t restColor, uint32_t outerColor) {
    // Both kinds take the same five arguments, so one template serves for them. The result is an
    // Owner in both cases, which gives the two entries in `arcs` the same form.
    return make<Sector>(width, height, sectorColor, restColor, outerColor);
}
// MaskNode isn't a type of its own here. Its constructor returns the sector it was given, so
// `mask` receives the MaskArc itself.
const OfferAs arcs[] = {
    {"Arc.new", sector<Arc>},
    {"MaskArc.new", sector<MaskArc>},
    {"MaskNode.new", [](ScriptValue shape) { return shape; }},
};
// `mask` can be set on any part and not only on a sector. The part gets shared ownership of the
// sector through self(), and null takes the mask away.
const OfferProperty arcProperties[] = {
    {"arcWidth", &Arc::arcWidth},
    {"arcHeight", &Arc::arcHeight},
    {"color0", &Arc::color0},
    {"color1", &Arc::color1},
    {"color2", &Arc::color2},
    {"arcRange", &Arc::arcRange},
    {"arcRotation", &Arc::arcRotation},
    {"mask", nullptr, [](Node3D& part, MaskArc* shape) { part.mask(shape ? shape->self() : nullptr); }},
};

const Offer<&Color::WHITE, &Color::LIGHT_GRAY, &Color::GRAY, &Color::DARK_GRAY, &Color::BLACK, &Color::RED,
            &Color::PINK, &Color::ORANGE, &Color::HALO_ORANGE, &Color::YELLOW, &Color::GREEN, &Color::HALO_GREEN,
            &Color::MAGENTA, &Color::CYAN, &Color::HUI, &Color::PALE_RED, &Color::PALE_GREEN, &Color::EQUIP_LAN,
            &Color::EQUIP_ZI, &Color::EQUIP_CHENG, &Color::WHITE_S, &Color::LIGHT_GRAY_S, &Color::GRAY_S,
            &Color::DARK_GRAY_S, &Color::BLACK_S, &Color::RED_S, &Color::WARNING, &Color::PINK_S, &Color::ORANGE_S,
            &Color::HALO_ORANGE_S, &Color::YELLOW_S, &Color::GREEN_S, &Color::HALO_GREEN_S, &Color::MAGENTA_S,
            &Color::CYAN_S, &Color::HUI_S, &Color::PALE_RED_S, &Color::PALE_GREEN_S, &Color::BROWN_S, &Color::BLUE_S,
            &Color::HALO_BLUE_S, &Color::DEFAULT>
    palette;

// Functions that show with a colour or a bar how much of something the player has.
const OfferAs progress[] = {
    {"LableChangeColor.setLableColor",
     [](UILabel* label, bool isMet, int32_t has, int32_t needed, bool withNumbers) {
         if (!label) return;
         // The colour depends only on `isMet`, which the script decides. `has` and `needed` are
         // just for the text and aren't compared: 3 and 5 with `isMet` true give "3 / 5" in green.
         label->color(isMet ? Color::GREEN : Color::RED);
         if (withNumbers) label->text(std::to_string(has) + " / " + std::to_string(needed));
     },
     false, 0, 0, false},
    {"LableChangeColor.setBarParasss",
     [](ProgressBar* bar, double has, double needed, bool withNumbers) {
         if (!bar) return;
         // The value is a fraction: 30 of 120 moves the bar to 0.25. The bar takes 0.2 seconds to
         // get there, while the label below shows the final numbers at once.
         Tween::to(*bar, .2, {.value = has / needed});
         if (withNumbers) bar->label(numberText(has) + "/" + numberText(needed));
     },
     false},
    {"LableChangeColor.ColorStr",
     [](std::string text, uint32_t color, std::string name) {
         // A colour of 0 means that none was given, and then `name` is used. Black can therefore
         // only be chosen by its name, not by the number 0.
         return colored(color ? ColorUtil::getColorStr(color) : name, Html::of(text));
     },
     0, ""},
};

// `values` plays two roles: its fields are the goal of the movement, and its `onComplete` is the
// function to call at the end. If the part is null, nothing moves and `onComplete` isn't called
// either.
void fly(Node3D* part, double seconds, ScriptValue values) {
    if (part)
        Tween::to(*part, seconds, fromScript<Tween::Goal>(values), fromScript<Callback>(values.get("onComplete")));
}
// The same with a fixed time of 0.4 seconds. Three names for scripts lead here, and two of them
// speak of closing, but this only moves the part. Whatever should happen afterwards belongs in
// `onComplete`.
void flyShortly(Node3D* part, ScriptValue values) { fly(part, .4, values); }

// Names that end with "=" are called when a script assigns a value. For `HeXie.ts` only the truth
// of the assigned value is kept, not the table itself, and reading it returns the class TS or
// null.
const OfferAs tools[] = {
    {"PackMgr.getAsset",
     [](std::string key) {
         const PackMgr::Entry* entry = PackMgr::getAsset(key);
         // The entry is copied, so the script doesn't depend on the pointer into PackMgr. An
         // unknown key gives null.
         return entry ? std::optional(*entry) : std::nullopt;
     }},
    {"UILayout.layout",
     [](Node3D* part, double percentX, double percentY, std::optional<UIPoint> offset) {
         // A script may leave out the offset, and then a default UIPoint takes its place, so its
         // two coordinates can be passed on without another check.
         UIPoint by = offset.value_or(UIPoint());
         if (part) UILayout::layout(*part, percentX, percentY, by.x, by.y);
     },
     0, 0, nullptr},
    {"UILayout.dolayout", &UILayout::dolayout},
    {"UILayout.doHLayout", &UILayout::doHLayout, 0, 0, 100},
    {"UILayout.doVLayout", &UILayout::doVLayout, 0, 0, 100},
    {"UILayout.doGridLayout", &UILayout::doGridLayout, 0, 0, 100, 100, 3},
    {"ObjFilterUtil.showEffect",
     [](Node3D* part, bool on) {
         if (part) ObjFilterUtil::showEffect(*part, on);
     }},
    {"ObjFilterUtil.addEffect1",
     [](UIButton* button, bool on, bool, bool second) {
         // The third argument of scripts has no name and is ignored, but it must stay in the list,
         // because `second` is recognized by its position after it.
         if (button) ObjFilterUtil::addEffect1(*button, on, second);
     },
     false, false},
    {"ObjFilterUtil.addEffect2",
     [](UIButton* button, bool on, std::string name) {
         if (button) ObjFilterUtil::addEffect2(*button, on, name);
     },
     "tanbao_kuang"},
    {"ObjFilterUtil.upDateFilter", [] {}},  // does nothing, because the effect always has the size of its button
    {"ObjectUtils.gray",
     [](Node3D* node, bool on) {
         // The two kinds of parts become grey in different ways: UIBase3D has a function for it,
         // and Image3D a field. The casts give null for null and for other nodes, which are then
         // left as they are.
         if (auto* part = dynamic_cast<UIBase3D*>(node)) part->gray(on);
         else if (auto* picture = dynamic_cast<Image3D*>(node)) picture->gray = on;
     },
     true},
    {"ObjectUtils.clone", [](Value value) { return value; }},
    {"HeXie.hexie",
     [](std::optional<std::string> text) { return text ? std::optional(HeXie::hexie(*text)) : std::nullopt; }},
    // The replacements of words in texts, or null while texts aren't changed.
    {"HeXie.hexieArr", Told{[] { return HeXie::active() ? std::optional(HeXie::hexieArr()) : std::nullopt; }}},
    {"HeXie.ts", Told{[] { return HeXie::ts() ? Script::getDef("TS") : ScriptValue(nullptr); }}},
    {"HeXie.hexieArr=",
     [](std::optional<std::vector<std::string>> pairs) {
         // Null empties the list of replacements. The strings are then copied into the container
         // that HeXie uses, which is why the call below gets a range.
         auto all = pairs.value_or(std::vector<std::string>());
         HeXie::hexieArr({all.begin(), all.end()});
     }},
    {"HeXie.ts=", [](ScriptValue table) { HeXie::ts(table.truthy()); }},
    {"TS.st", &TS::st},
    {"UIMouseMgr.getObjectsUnderPoint", &UIMouseMgr::getObjectsUnderPoint},
    {"UIMouseMgr.isUseTouch", Told{[] { return true; }}},
    {"StringUtils.fillArray",
     [](std::vector<Value> list, std::string text, ScriptValue type) {
         // Stays empty unless the script passes a type, and fillArray() then gets no conversion.
         std::function<Value(std::string_view)> convert;
         if (type.object())
             convert = [&](std::string_view part) {
                 // Calls the type like a function with one string, as in Number("12"), which gives
                 // 12. The lambda refers to `type` of this call, so it must not be kept after
                 // fillArray() has returned.
                 ScriptArgs args{std::string(part)};
                 return toValue(type.object()->call({}, args));
             };
         // `list` is a copy that belongs to this call, so it can be moved. The script has to use
         // the returned list.
         return StringUtils::fillArray(std::move(list), text, convert);
     },
     nullptr},
    {"StringUtils.rectToString",
     [](std::optional<Rectangle> area) -> ScriptValue {
         // The two branches return different types, a text and null, and so the lambda names
         // ScriptValue as its result.
         if (area) return StringUtils::rectToString(*area);
         return nullptr;
     }},
    {"TweenFlyControl.tweenDialogCenter",
     [](UIBase3D* window, ScriptValue values) {
         // `values` is read as in fly(), with the goal and `onComplete` in one object. Without a
         // window nothing happens, and `onComplete` isn't called.
         if (window)
             TweenFlyControl::tweenDialogCenter(*window, fromScript<Tween::Goal>(values),
                                                fromScript<Callback>(values.get("onComplete")));
     }},
    // The mouse cursor, as in `CursorControl.getInstance().ChangeCursor(CursorControl.CLICK)`.
    {"CursorControl.CLICK", Told{[] { return true; }}},
    {"CursorControl.NORMAL", Told{[] { return false; }}},
    {"CursorControl.ChangeCursor",
     [](bool isOverButton) {
         // CLICK and NORMAL are simply true and false, so ChangeCursor(CLICK) asks for the cursor
         // over a button. The call does nothing as long as there is no window.
         if (TextInput::window) TextInput::window->buttonCursor(isOverButton);
     }},
    {"TweenFlyControl.FlyTweenVied", fly},
    {"TweenFlyControl.FlyTweenVie", flyShortly},
    {"TweenFlyControl.CloseDialog", flyShortly},
    {"TweenFlyControl.CloseView", flyShortly},
    {"EffectFly.new", &EffectFly, 10, 300, 2000},
    {"ToolFlyUtlis.flyArr", &ToolFlyUtlis::flyArr, nullptr},
    {"ToolFlyUtlis.flyBuyitemArr", &ToolFlyUtlis::flyBuyitemArr, false, false},
    {"ToolFlyUtlis.flyOneRole",
     [](Basebox* slot, UIPoint end, bool big) {
         // The slot must exist, because the icon starts from it, but the end is only a point.
         // `big` is false if the script leaves it out.
         if (slot) ToolFlyUtlis::flyOneRole(*slot, end, big);
     },
     false},
    {"ToolFlyUtlis.flyOneImgBut",
     [](UIButton* button, UIPoint end) {
         // Like flyOneRole(), but the flight starts from a button, and null is ignored in the same
         // way.
         if (button) ToolFlyUtlis::flyOneImgBut(*button, end);
     }},
    {"ToolFlyUtlis.flyImgBuySkin", &ToolFlyUtlis::flyImgBuySkin, nullptr, 0, 0},
};

}  // namespace

// Offers functions and properties of the game's basic classes to scripts: texts, dates, sounds, the device, files,
// prices, windows and questions. Those classes lie in folders that can't use scripts themselves. Features offer their
// own functions in their own files.
#include "base/clock.h"
#include "base/files.h"
#include "base/HtmlUtil.h"
#include "config/AIRUtils.h"
#include "config/Config.h"
#include "config/DeviceLevel.h"
#include "config/GlobalConfig.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "engine/core/Engine3D.h"
#include "engine/core/OS.h"
#include "engine/core/Quat.h"
#include "engine/io/Version.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/reading.h"
#include "gamedata/UrlManager.h"
#include "platform/DeviceUtils.h"
#include "screens/alerts/Toasts.h"
#include "screens/Deal.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/nameTip.h"
#include "script/arguments.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/SharedTable.h"
#include "velm/App.h"
#include "velm/Dialog.h"
#include "velm/TipManager.h"
#include "world/entities/User.h"
#include "world/events.h"

#include <filesystem>

namespace {

// The game's texts by their numbers. Scripts can add texts of their own, which the game then uses as well.
struct NumberedTexts : Owner {
    // The function given to sharedTable converts nothing itself. It only registers, under the name
    // "ErrorUtil.langs", the step that turns the whole table back into ErrorUtil::langs. In that
    // step the assignment comes first, because App::tip is handed the new texts.
    ScriptValue all = sharedTable(ErrorUtil::langs, [] {
        beforeReading("ErrorUtil.langs", [texts = session<NumberedTexts>().all] {
            ErrorUtil::langs = toValue(texts);
            App::tip->setDataOBJ(ErrorUtil::langs);
        });
    });
};
// NumberedTexts belongs to a session. Without one, ErrorUtil.langs is converted from the game's
// texts at each reading, and nothing here carries a script's additions to that table back to the
// game.
const OfferAs numberedTexts[] = {
    {"ErrorUtil.get", [](std::string id) { return language(id); }},
    {"ErrorUtil.langs", Told{[] { return hasSession() ? session<NumberedTexts>().all : fromValue(ErrorUtil::langs); }}},
};

// Functions that format text. The texts of scripts may already contain markup, so it isn't escaped.
const OfferAs markup[] = {
    {"HtmlUtil.color", [](std::string text, std::string color) { return colored(color, Html::of(text)); }},
    {"HtmlUtil.sizeColor",
     [](std::string text, std::string color, int size) { return sizeColor(Html::of(text), color, size); }, "", 0},
    {"HtmlUtil.customColor", customColor},
    {"HtmlUtil.bold", [](std::string text) { return bold(Html::of(text)); }},
    {"HtmlUtil.br", [](std::string text) { return text + "\n"; }},
    {"HtmlUtil.autoBr", [](std::string text) { return text; }},
    {"HtmlUtil.MakeLeading", [](std::string text, int leading) { return MakeLeading(Html::of(text), leading); }, 5},
    {"HtmlUtil.href",
     [](std::string text, std::string data, std::string color) { return href(Html::of(text), data, color); },
     "#FF0000"},
    {"HtmlUtil.hrefAndU",
     [](std::string text, std::string data, std::string color) { return hrefAndU(Html::of(text), data, color); },
     "#FF0000"},
    {"HtmlUtil.removeHtml", removeHtml},
    {"HtmlUtil.nameTip", nameTip, 2, 12},
    {"HtmlUtil.nameTip1", nameTip1, 2, 12},
    {"HtmlUtil.nameSub", nameSub, 12},
};

// A text with markup that scripts build piece by piece.
struct HtmlString : Owner {
    // Holds the finished markup. The members below only add to its end or clear it, so the order
    // of the calls is the order of the text.
    std::string html;
};
// The "" at the end is the argument that is used when a script calls HtmlString.new without one.
// The other tables in this file give their default arguments in the same way.
const OfferAs htmlString(
    "HtmlString.new",
    [](std::string start) -> std::shared_ptr<Owner> {
        auto text = make<HtmlString>();
        text->html = start;
        return text;
    },
    "");
// The first parameter is the object on which the script calls the member. Called without an
// argument, append adds nothing, while appendBr adds a line break just as br does.
const OfferMember htmlStringMembers[] = {
    {"append", [](HtmlString& text, std::string more) { text.html += more; }, ""},
    {"appendBr", [](HtmlString& text, std::string more) { text.html += more + "\n"; }, ""},
    {"appendHtmlStr",
     [](HtmlString& text, std::string more, std::string color, int size, std::string align) {
         // Colour and size are applied first, and the paragraph goes around the result. Text
         // aligned to the left gets no paragraph, so it continues the line that was begun before
         // it.
         std::string part = sizeColor(Html::of(more), color, size);
         text.html += align == "left" ? part : "<p align='" + align + "'>" + part + "</p>";
     },
     "", 0, "left"},
    {"br", [](HtmlString& text) { text.html += "\n"; }},
    {"clears", [](HtmlString& text) { text.html.clear(); }},
    {"toString", [](HtmlString& text) { return text.html; }},
};

// A part of the current date, such as the hour.
template <auto field> auto today() {
    // Told makes this a property: a script reads GlobalConfig.getHours without parentheses,
    // although the name looks like a function's. The date is fetched at each reading, so the value
    // moves on with the clock.
    return Told{[] { return GlobalConfig::getDate().*field; }};
}
// Returns a date for scripts. Each of its parts can be read as a property or with a function: `hours` or `getHours()`.
ScriptValue dateAt(int64_t time) {
    // `time` is in milliseconds. The parts are calculated once, so a date that a script keeps
    // doesn't move on.
    Calendar at(time);
    // Calendar counts months from 1 and scripts count them from 0, so January becomes 0. All parts
    // are doubles to fit into one list. A time in milliseconds is still exact as a double.
    const std::pair<std::string, double> parts[] = {
        {"FullYear", at.year}, {"Month", at.month - 1}, {"Date", at.day},        {"Day", at.weekDay},
        {"Hours", at.hours},   {"Minutes", at.minutes}, {"Seconds", at.seconds}, {"Time", static_cast<double>(time)}};
    auto date = std::make_shared<ScriptMap>();
    for (const auto& [name, part] : parts) {
        // The function holds its own copy of the part and ignores whatever arguments it gets.
        // Assigning to the property `hours` therefore doesn't change what getHours() returns.
        date->set("get" + name,
                  scriptFunction([part = part](const ScriptValue&, ScriptArgs&) -> ScriptValue { return part; }));
        // Makes the first letter small, so "FullYear" gives the property `fullYear`. The
        // subtraction works only for names that begin with a capital letter from A to Z.
        date->set(static_cast<char>(name[0] - 'A' + 'a') + name.substr(1), part);
    }
    return ScriptValue(std::move(date));
}
// Returns the date with these parts, where January is 0. A part may be too large for its unit: day 32 of January is the
// 1st of February.
ScriptValue dateOf(int32_t year, int32_t month, int32_t day, int32_t hours, int32_t minutes, int32_t seconds) {
    // Brings the month into 0 to 11 and moves the rest into the year. Month 14 of 2027 becomes
    // month 2 of 2028. Division in C++ rounds towards zero, so month -1 stays -1 here and needs
    // the correction below, which makes it month 11 of the year before.
    year += month / 12;
    month %= 12;
    if (month < 0) {
        --year;
        month += 12;
    }
    // The number always names the first of the month, which exists in every month. The requested
    // day may not exist, so it is added as a distance in the next step.
    int32_t firstOfMonth = year * 10000 + (month + 1) * 100 + 1;  // as in 20270131
    // dayStart gives milliseconds, and the sum is made in seconds. Day 1 adds nothing, day 32 of
    // January adds 31 days and reaches the 1st of February, and day 0 gives the last day of the
    // month before. The 64-bit factor keeps a large number of days from overflowing.
    int64_t secondsToDay = dayStart(firstOfMonth) / 1000 + (day - 1) * int64_t{86400};
    // Hours, minutes and seconds needn't be within their units either: 90 minutes count as an hour
    // and a half, and negative parts go back in time. The result returns to milliseconds for
    // dateAt.
    return dateAt((secondsToDay + hours * int64_t{3600} + minutes * int64_t{60} + seconds) * 1000);
}
// Takes the server's time and not the device's, so a wrong clock on the device doesn't show in it.
ScriptValue dateNow() { return dateAt(GlobalConfig::serverTime()); }
// Several names share one value here: serverTime, zoneServerTime and _lastServerTime all give the
// server's time, which agrees with a zoneOffset of 0. Mind the similar names: getDate() returns a
// whole date, getDate2 is the day of the month and getDay the day of the week.
const OfferAs clock[] = {
    {"GlobalConfig.getDate", dateNow},
    {"DateUtil.SeverDate", Told{dateNow}},
    {"Date.new",
     [](std::optional<int64_t> first, std::optional<int32_t> month, int32_t day, int32_t hours, int32_t minutes,
        int32_t seconds) {
         // The number of arguments chooses the meaning: none gives the current date, one is a time
         // in milliseconds, and two or more are a year, a month and so on. Thus Date.new(2027, 0)
         // is the 1st of January 2027 at midnight, from the defaults 1, 0, 0 and 0.
         if (!first) return dateNow();
         // `first` has 64 bits because a time in milliseconds doesn't fit into 32. Only when a
         // month follows is it a year, which can be narrowed.
         return month ? dateOf(static_cast<int32_t>(*first), *month, day, hours, minutes, seconds) : dateAt(*first);
     },
     nullptr, nullptr, 1, 0, 0, 0},
    {"DateUtil.returndate", dateAt},
    {"DateUtil.getNumDate", dateAt},
    {"GlobalConfig.serverTime", Told{[] { return GlobalConfig::serverTime(); }}},
    {"GlobalConfig.zoneServerTime", Told{[] { return GlobalConfig::serverTime(); }}},
    {"GlobalConfig.lastServerTime", Told{&GlobalConfig::cipherTime}},
    // Scripts calculate the server's time as _lastServerTime plus the time that has passed since lastRunTime.
    {"GlobalConfig._lastServerTime", Told{[] { return GlobalConfig::serverTime(); }}},
    {"GlobalConfig.lastRunTime", Told{[] { return CacheTimer::time; }}},
    {"GlobalConfig.zoneOffset", Told{[] { return 0; }}},
    {"GlobalConfig.isMobile", Told{[] { return true; }}},
    {"GlobalConfig.autoSize", Told{[] { return true; }}},
    {"GlobalConfig.isHasFlaot", &GlobalConfig::isHasFlaot},
    {"GlobalConfig.getFullYear", today<&Calendar::year>()},
    {"GlobalConfig.getMonth", Told{[] { return GlobalConfig::getDate().month - 1; }}},
    {"GlobalConfig.getDate2", today<&Calendar::day>()},
    {"GlobalConfig.getDay", today<&Calendar::weekDay>()},
    {"GlobalConfig.getHours", today<&Calendar::hours>()},
    {"GlobalConfig.getMinutes", today<&Calendar::minutes>()},
    {"GlobalConfig.getSeconds", today<&Calendar::seconds>()},
    {"GlobalConfig.daojishi", &GlobalConfig::daojishi},
};

// Scripts call these by their C++ names, as in DateUtil.isOneDay, so renaming a method here also
// changes what scripts have to write.
const Offer<&DateUtil::getPeriodTimes, &DateUtil::getPeriodTimes2, &DateUtil::getPeriodTimes3,
            &DateUtil::getPeriodTimes4, &DateUtil::getPeriodTimes5, &DateUtil::getPeriodTimes5All,
            &DateUtil::getPeriodTimes_b, &DateUtil::getShowTime, &DateUtil::getfenMiaoStr, &DateUtil::getTimeFormat1,
            &DateUtil::getTimeFormat3, &DateUtil::isOneDay, &DateUtil::getShijianTime, &DateUtil::formatShow,
            &DateUtil::isHeOrOpen, &DateUtil::kfDayNum, &DateUtil::hfDayNum, &DateUtil::openday, &DateUtil::opedDayNum,
            &DateUtil::getOpenD, &DateUtil::MbKfday, &DateUtil::Mydays, &DateUtil::actDateNum,
            &DateUtil::shenyutimeNums, &DateUtil::getwhatDay, &DateUtil::getDayLong, &DateUtil::getTimeMofangStr,
            &DateUtil::getTimeMint, &DateUtil::getfenZhong, &DateUtil::getMiaoNum, &DateUtil::activityIsEnd,
            &DateUtil::isOpenActivity, &DateUtil::activityTime, &DateUtil::haveTimeNum, &DateUtil::activityAllTime,
            &DateUtil::isToDayOpen, &DateUtil::OpenTimeStart, &DateUtil::isOpenFirst, &DateUtil::isOnToday,
            &DateUtil::gongchen, &DateUtil::GongChengState, &DateUtil::SangSiOpen>
    dates;
// A pointer to a function doesn't carry the default arguments of its declaration. Functions that
// scripts may call with fewer arguments therefore have their defaults repeated in a table like
// this one.
const OfferAs datesWithDefaults[] = {
    {"DateUtil.getTimeFormat2", &DateUtil::getTimeFormat2, true},
    {"DateUtil.hefuOpen", &DateUtil::hefuOpen, false},
};

// These are methods of an object, so each is wrapped in a function. getInstance() runs only when a
// script calls one, not while the table is being built.
const OfferAs sounds[] = {
    {"NewSoundControl.playMusic", [](std::string url) { NewSoundControl::getInstance().playMusic(url); }},
    {"NewSoundControl.closeMousic", [] { NewSoundControl::getInstance().closeMousic(); }},
    {"NewSoundControl.setMusciValue", [](int volume) { NewSoundControl::getInstance().setMusciValue(volume); }},
    {"NewSoundControl.playAudio", [](std::string name) { NewSoundControl::getInstance().playAudio(name); }},
    {"NewSoundControl.playSound",
     [](std::string url, Callback ended) { NewSoundControl::getInstance().playSound(url, ended); }, nullptr},
    {"NewSoundControl.changeMusicVal", [] { NewSoundControl::getInstance().changeMusicVal(); }},
    {"NewSoundControl.setSoundOpen", [](bool on) { NewSoundControl::getInstance().setSoundOpen(on); }},
    {"NewSoundControl.closeAll", [] { NewSoundControl::getInstance().closeAll(); }},
    {"NewSoundControl.closeRecord", [](std::string url) { NewSoundControl::getInstance().closeRecord(url); }},
    {"NewSoundControl.isPlayerRecord",
     [](std::string url) { return NewSoundControl::getInstance().isPlayerRecord(url); }},
};

const Offer<&DeviceUtils::getMetris, &DeviceUtils::getTime, &DeviceUtils::getOperator, &DeviceUtils::getNetworkType,
            &DeviceUtils::getOsType, &DeviceUtils::getModel, &DeviceUtils::isSimulator, &DeviceUtils::getBangHeight,
            &DeviceUtils::openURL, &DeviceLevel::getHardwareLevel>
    device;
// This list only allows reading. A setting that scripts may also change has to be named in
// writableSettings too.
const Offer<&Config::GAME_FPS, &Config::MOVIE_INTERVAL, &Config::resPath, &Config::pngPathName, &Config::uiPath,
            &Config::tipFollowMove, &Config::touchScrollEnable, &Config::mouseWheelEnable, &Config::platformType,
            &Config::isJingJianBan, &Config::isVostra, &Config::invokeArguments, &URLConfig::chatFace,
            &AgentConfig::banben, &ServerConfig::userID, &ServerConfig::server, &ServerConfig::port,
            &ServerConfig::chatServer, &ServerConfig::chatPort, &ServerConfig::time, &ServerConfig::flag,
            &ServerConfig::isp, &ServerConfig::vd, &ServerConfig::pid, &ServerConfig::cm, &ServerConfig::cmObj,
            &ServerConfig::res, &ServerConfig::map, &ServerConfig::icon, &ServerConfig::player, &ServerConfig::effect,
            &ServerConfig::serverErr, &ServerConfig::isWebMode, &ServerConfig::isJSSDK, &MobileConfig::config,
            &MobileConfig::basePid, &MobileConfig::resize, &MobileConfig::cf, &MobileConfig::cnum, &MobileConfig::svip,
            &MobileConfig::ischeck>
    settings;
// Lets scripts also write static members, which a plain Offer only lets them read.
template <auto... fields> struct Writable {
    // Creating the object does the work: the constructor enters each field once.
    Writable() { (enter<fields>(), ...); }
    template <auto field> static void enter() {
        // The name comes from the field itself, so it can't differ from the one that Offer uses
        // for reading.
        std::string_view whole = wholeNameOf<field>();
        // Leaves only what follows the last "&" or space: "&Config::tipFollowMove" becomes
        // "Config::tipFollowMove". If neither occurs, find_last_of returns npos, adding 1 gives 0,
        // and nothing is cut off.
        whole.remove_prefix(whole.find_last_of("& ") + 1);
        // The "=" at the end of a name marks the function that receives an assigned value, here
        // "Config.tipFollowMove=". The parameter has the field's own type, so the script's value
        // is converted to it before the function runs.
        OfferAs(replaceAll(std::string(whole), "::", ".") + "=",
                [](std::remove_reference_t<decltype(*field)> value) { *field = value; });
    }
};
// For nearly all of these the reading half is in `settings`. That of isHasFlaot is in `clock`.
const Writable<&Config::tipFollowMove, &Config::touchScrollEnable, &Config::mouseWheelEnable, &ServerConfig::cm,
               &ServerConfig::cmObj, &MobileConfig::cf, &MobileConfig::cnum, &MobileConfig::svip,
               &MobileConfig::ischeck, &GlobalConfig::isHasFlaot>
    writableSettings;
// Told around a function makes a property of it, while members such as Config::isDebug are given
// directly. Assigning to appid writes into MobileConfig::config, whereas reading it goes through
// the function appid(). The names with an underscore read the same members as cf, cnum and svip,
// but can't be assigned.
const OfferAs configuration[] = {
    {"DebugParams.isDebug", &Config::isDebug},
    {"MobileConfig.needloaderOther", Told{&MobileConfig::needloaderOther}},
    {"MobileConfig.appid", Told{&MobileConfig::appid}},
    {"MobileConfig.appid=", [](std::string id) { MobileConfig::config.set("appid", id); }},  // set by the channel
    {"MobileConfig.sdkKey", Told{&MobileConfig::sdkKey}},
    {"MobileConfig.gameId", Told{&MobileConfig::gameId}},
    {"MobileConfig.cpId", Told{&MobileConfig::cpId}},
    {"MobileConfig.trackKey", Told{&MobileConfig::trackKey}},
    {"MobileConfig.promoteAccount", Told{&MobileConfig::promoteAccount}},
    {"MobileConfig.promoteId", Told{&MobileConfig::promoteId}},
    {"MobileConfig.deAppid", Told{&MobileConfig::deAppid}},
    {"MobileConfig.channel", Told{&MobileConfig::channel}},
    {"MobileConfig.version", Told{&MobileConfig::version}},
    {"Utils.isShowFaction", [] { return false; }},
    {"MobileConfig._cf", &MobileConfig::cf},
    {"MobileConfig._cnum", &MobileConfig::cnum},
    {"MobileConfig._svip", &MobileConfig::svip},
};
// Scripts can also assign GRAY, COLOR_MAP, COLOR_UI and SHADOWABLE. The functions for that are in
// the next table.
const Offer<&Engine3D::version, &Engine3D::GRAY, &Engine3D::COLOR_MAP, &Engine3D::COLOR_UI, &Engine3D::isSoftware,
            &Engine3D::SHADOWABLE, &Engine3D::checkDriver, &CacheTimer::time, &CacheTimer::frame, &Version::add>
    engine;
// Any other answer of getNetworkType, such as one for a mobile network, counts as no.
bool isWifi() { return DeviceUtils::getNetworkType() == "wifi"; }
// Entries with Told are read as properties, the others are called: OS.isIphone() but
// DeviceLevel.level. Several answers are fixed and don't depend on the device; OS.isInstalledApp,
// for one, says yes for every app. Instance3D.frame isn't a count of drawn frames but the time in
// steps of a thirtieth of a second: 2000 milliseconds give 60. The drawn frames are in
// frameCounter.
const OfferAs platform[] = {
    {"OS.isIphone", [] { return OS::isIphone; }},
    {"OS.isAndroid", [] { return OS::isAndroid; }},
    {"OS.isMobile", [] { return true; }},
    {"UDID.getUDID", &DeviceUtils::getUDID},
    {"DeviceUtils.getIMEI", &DeviceUtils::getUDID},
    {"GMControl.getDebugIPs", &DeviceUtils::getDebugIPs},
    {"OS.isInstalledApp", [] { return true; }},
    {"OS.isDesktop", [] { return false; }},
    {"OS.isGoogle", [] { return false; }},
    {"OS.isWindows", [] { return false; }},
    {"OS.isIpad", [] { return false; }},
    {"OS.isIphoneX", [] { return false; }},
    {"DeviceLevel.level", Told{[] { return DeviceLevel::level(); }}},
    {"DeviceLevel.AndroidVersion", Told{[] { return DeviceLevel::Facts().AndroidVersion; }}},
    {"WIFI.isWifi", Told{isWifi}},
    {"WIFI.mac", Told{&DeviceUtils::getMac}},
    {"AIRUtils.isWifi", Told{isWifi}},
    {"AIRUtils.getMac", &DeviceUtils::getMac},
    {"Engine3D.ready3d", Told{[] { return true; }}},
    {"Instance3D.time", Told{[] { return CacheTimer::time; }}},
    {"Instance3D.frame", Told{[] { return CacheTimer::time * 30 / 1000; }}},
    {"Instance3D.frameCounter", Told{[] { return CacheTimer::frame; }}},
    {"Engine3D.maxNumShadow", Told{&Engine3D::maxNumShadow}},
    {"Engine3D.onUnavailable=", [](Callback f) { Engine3D::onUnavailable = f; }},
    {"Engine3D.SHADOWABLE=", [](bool on) { Engine3D::SHADOWABLE = on; }},
    {"Engine3D.GRAY=", [](bool on) { Engine3D::GRAY = on; }},
    {"Engine3D.COLOR_MAP=", [](bool on) { Engine3D::COLOR_MAP = on; }},
    {"Engine3D.COLOR_UI=", [](bool on) { Engine3D::COLOR_UI = on; }},
    {"CacheTimer.GetTimer", [] { return CacheTimer::time; }},  // in milliseconds, constant during a frame
};

// Colour matrices. For scripts a matrix is a list of 20 numbers. Four numbers for each of the new red, green, blue and
// alpha say how much of the old red, green, blue and alpha they contain. The last four numbers are added to the new
// values. The game's matrices have three rows (the new red, green and blue) and four columns (the old ones, and the
// added value).
constexpr size_t colorNumbers = 20;
// This column lies apart from the others in a script's list: placeOf(0, 1) is 4, but
// placeOf(added, 1) is 17. Column 3 therefore never stands for the old alpha, whose places 3, 7
// and 11 have no counterpart in the game's matrix.
constexpr int added = 3;  // the column with the added values
// The place in the list of the matrix's number in this column and row.
constexpr int placeOf(int column, int row) { return column == added ? 16 + row : 4 * row + column; }
std::vector<double> listOf(const Matrix3D& colors) {
    // The list starts with zeros. Those that stay say that the old alpha adds nothing to the
    // colours and that the colours add nothing to the new alpha.
    std::vector<double> list(colorNumbers);
    list[15] = 1;  // the new alpha is the old one
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column <= added; ++column) list[placeOf(column, row)] = colors.columns[column][row];
    return list;
}
// Lets scripts read and write a colour matrix of the game.
struct OfferColors {
    // Both functions keep a reference to the matrix, so it has to exist as long as scripts can
    // run. The static members of Engine3D passed below do.
    OfferColors(const std::string& name, Matrix3D& colors) {
        // Each reading makes a new list. A script that changes one number in it has to assign the
        // whole list again before the game sees the change.
        OfferAs(name, Told{[&colors] { return listOf(colors); }});
        OfferAs(name + "=", [&colors](std::vector<double> list) {
            // A shorter list is filled up with zeros and a longer one is cut, so each place read
            // below exists. The numbers for alpha are ignored, since the matrix has no row or
            // column for them.
            list.resize(colorNumbers);
            for (int row = 0; row < 3; ++row)
                for (int column = 0; column <= added; ++column)
                    colors.columns[column][row] = static_cast<float>(list[placeOf(column, row)]);
        });
    }
};
// Each row gives scripts two names, for example "Engine3D.GRAY_MATRIX" for reading and
// "Engine3D.GRAY_MATRIX=" for assigning.
const OfferColors colorModes[] = {{"Engine3D.GRAY_MATRIX", Engine3D::GRAY_MATRIX},
                                  {"Engine3D.COLOR_MAP_MATRIX", Engine3D::COLOR_MAP_MATRIX},
                                  {"Engine3D.COLOR_UI_MATRIX", Engine3D::COLOR_UI_MATRIX}};
// The result has the same form as the colour modes above, so a script can assign it to one of them
// directly. The last line holds the defaults for brightness, contrast, hue and saturation, in this
// order.
const OfferAs colorFilter(
    "Quat.getColorMatrixFilter",
    [](double brightness, double contrast, double hue, double saturation) {
        return listOf(Quat::getColorMatrixFilter(brightness, contrast, hue, saturation));
    },
    0, 127, 0, 1);

// Scripts name the game's files by their paths within the package, as in AIRUtils.readString("assets/notes.txt"). A
// downloaded file goes before the package's own.
const Offer<&AIRUtils::isTest, &AIRUtils::domain, &AIRUtils::swf> folders;
// Returns the path itself, or null if there is no such file.
std::optional<std::string> existingPath(std::string path) {
    // The resolved path only serves as the test. The script gets back its own path, because
    // readString and writeFile resolve what they are given themselves.
    return AIRUtils::appStoOrDirResolvePath(path).empty() ? std::nullopt : std::optional(path);
}
// The path is resolved again at each reading. Once a script has written a file, it therefore reads
// its own version and no longer the package's.
std::string readString(std::string path) { return AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(path)); }

// The sizes of the files that scripts have written since the program's start.
std::map<std::string, uintmax_t> writtenFiles;
// Writes a file of a script into the folder of the downloads, with the function `write`. Together these files may not
// become larger than `maxTextSize`.
template <auto write> void writeFile(std::string path, std::string text, std::string charset) {
    // Even a tiny file takes up a whole block on the disk, so a text of 10 bytes counts as 4096.
    // Otherwise a script could fill the disk with very many small files without reaching the
    // limit.
    constexpr uintmax_t smallestOnDisk = 4096;
    std::string file = AIRUtils::appStoResolvePath(path);
    uintmax_t newSize = text.size();
    // Appending keeps the old content, so the file's present size counts as well, even if it was
    // written before the program's start. Writing replaces the content, and there the text alone
    // counts.
    if (write == appendString) {
        std::error_code isMissing;
        // With the error code as an argument file_size doesn't throw if the file doesn't exist
        // yet. The first append then counts only its own text.
        uintmax_t previousSize = std::filesystem::file_size(file, isMissing);
        if (!isMissing) newSize += previousSize;
    }
    newSize = std::max(smallestOnDisk, newSize);
    // The file itself is left out of the sum below, because its new size replaces the old one. If
    // a file of 5000 bytes is replaced by 6000 while another counts as 4096, the total is 10096
    // and not 15096.
    uintmax_t total = newSize;
    for (const auto& [otherFile, size] : writtenFiles)
        if (otherFile != file) total += size;
    // This comes before the writing, so a refused text leaves both the file and the recorded sizes
    // as they were. A total of exactly maxTextSize is still allowed.
    if (total > maxTextSize) throw ScriptError("no room is left for " + path);
    if (!write(file, text, charset.c_str())) throw ScriptError("couldn't be written: " + path);
    // Recorded only after the writing has succeeded, so a failed attempt doesn't use up room.
    writtenFiles[file] = newSize;
}
// appStoResolvePath returns its argument unchanged for the same reason as existingPath: the
// functions that read and write resolve paths themselves. Writing and appending share
// writtenFiles, so they use up the same room, whether a script calls AIRUtils or Files.
const OfferAs ownFiles[] = {
    {"AIRUtils.appStoOrDirResolvePath", existingPath},
    {"AIRUtils.appDirResolvePath", existingPath},
    {"AIRUtils.appStoResolvePath", [](std::string path) { return path; }},
    {"AIRUtils.readString", readString},
    {"AIRUtils.writeString", writeFile<writeString>, "utf-8"},
    {"Files.readString", readString},
    {"Files.writeString", writeFile<writeString>, "utf-8"},
    {"Files.appendString", writeFile<appendString>, "utf-8"},
};

// The values after a function fill its last parameters. haveMoenyByType has four of them, so a
// script may leave out up to four arguments from the end.
const OfferAs prices[] = {
    {"MoneyUtil.haveMoenyByType", &MoneyUtil::haveMoenyByType, 0, true, true, true},
    {"MoneyUtil.haveAllMoney", &MoneyUtil::haveAllMoney, true, true},
    {"MoneyUtil.haveyb", &MoneyUtil::haveyb, true, true},
    {"MoneyUtil.haveBDyb", &MoneyUtil::haveBDyb, true, true},
    {"MoneyUtil.haveMoenyNum", &MoneyUtil::haveMoenyNum, 0, true},
    {"MoneyUtil.getMoneyStr", &MoneyUtil::getMoneyStr, 0, true},
    {"MoneyUtil.getMoneyTypeStr", &MoneyUtil::getMoneyTypeStr, 0, true},
    {"MoneyUtil.getMoneyShowStr", &MoneyUtil::getMoneyShowStr, 1000000},
    {"MoneyUtil.chongzhi", &MoneyUtil::chongzhi, 2},
};
const Offer<&MoneyUtil::haveNeedb, &MoneyUtil::showMoneyIcon, &MoneyUtil::MoneyIconIndex, &MoneyUtil::isOpenCZ> money;

// UIopenManager.Open also accepts a second argument and ignores it. Isshow is another name for
// isOpen, and isOpenlvl is answered by SystemOpen although scripts ask UIopenManager.
const OfferAs panels[] = {
    {"MenuParams.new",
     [](std::string key, int tab, int action, std::any tag, int, int closeOther) -> MenuParams {
         // The fifth argument is accepted so that scripts can pass the sixth, but it has no
         // effect. For closeOther each number except 0 means yes, and so does the default of -1.
         return {key, tab, action, tag, closeOther != 0};
     },
     0, MenuParams::ACTION_AUTO, nullptr, 0, -1},
    {"MenuParams.ACTION_AUTO", Told{[] { return MenuParams::ACTION_AUTO; }}},
    {"MenuParams.OPEN", Told{[] { return MenuParams::OPEN; }}},
    {"MenuParams.CLOSE", Told{[] { return MenuParams::CLOSE; }}},
    {"UIopenManager.Open", [](MenuParams request, std::optional<bool>) { UIopenManager::Open(request); }},
    {"UIopenManager.addDisclose", &UIopenManager::addDisclose, 8},
    {"UIopenManager.Isshow", &UIopenManager::isOpen},
    {"UIopenManager.isOpenlvl", &SystemOpen::isOpenlvl},
};
// The keys of windows that a script wants to be closed when the player changes the scene.
ScriptValue changeMapCloseDialog = std::make_shared<ScriptList>();
// A script may assign any value here. One that isn't a list is kept, but closes no windows.
const OfferAs windowsOfScene[] = {
    {"UIopenManager.changeMapCloseDialog", Told{[] { return changeMapCloseDialog; }}},
    {"UIopenManager.changeMapCloseDialog=", [](ScriptValue keys) { changeMapCloseDialog = keys; }},
};
struct SceneWindowCloser : Owner {
    SceneWindowCloser() {
        // The number that comes with the event isn't needed, as the same windows are closed for
        // each scene. The list is looked up anew at each event, so a newly assigned one counts at
        // once. It isn't emptied afterwards, so its keys apply to later changes of the scene too.
        addEvent(Events::minmapChangeid, [](int32_t) {
            if (const ScriptList* keys = shapes::listOf(changeMapCloseDialog))
                for (const ScriptValue& key : keys->items) UIopenManager::closeDialog(key.text());
        });
    }
};
const Controller<SceneWindowCloser> sceneWindowCloser;
// hanhuiOpen always asks about "hanghui". Its first argument is ignored but must be passed,
// because `tab` is the second one. The functions under GongnengIsOpen come from two classes:
// IssystemOpen belongs to SystemOpen.
const OfferAs openRules[] = {
    {"SystemOpen.OpenMobuleBoo", &SystemOpen::OpenMobuleBoo, true},
    {"SystemOpen.PageOpen", &SystemOpen::PageOpen, 0, true},
    {"SystemOpen.PageBtn", &SystemOpen::PageBtn, 0, true},
    {"SystemOpen.hanhuiOpen",
     [](std::string, int tab, Tell tell) { return SystemOpen::PageOpen("hanghui", tab, tell); }, 0, true},
    {"SystemOpen.OpenMobule", &SystemOpen::OpenMobule},
    {"SystemOpen.isOpenlevel", &SystemOpen::isOpenlevel, true},
    {"SystemOpen.OpenLvls", &SystemOpen::OpenLvls, 0},
    {"GongnengIsOpen.OpenModler", &GongnengIsOpen::OpenModler, 0},
    {"GongnengIsOpen.isYijingkaiqi", &GongnengIsOpen::isYijingkaiqi, false},
    {"GongnengIsOpen.IssystemOpen", &SystemOpen::IssystemOpen},
};
const Offer<&UIopenManager::isOpen, &UIopenManager::getDiaog, &UIopenManager::closeDialog, &UIopenManager::addDiaog>
    openPanels;

// A question with a fixed text. The game's own questions are calculated again while they are open, but a script only
// gives the text.
Rule fixedQuestion(const std::string& text, const Order& yes) {
    // The Rule consists of a function and the arguments for it. The inner function captures
    // nothing and gets `text` and `yes` through its own parameters, so asking again gives the same
    // question each time.
    return {[](const std::string& text, const Order& yes) -> Asking { return {text, yes}; }, text, yes};
}
// Accepts null, which the functions such as shownMyAlert() return while no such window is open.
// Closing then does nothing.
void closeIfOpen(Dialog* window) {
    if (window) window->close();
}
// This belongs to the program and not to one window, so a call of visCloseBut() also counts for
// the questions that are opened later.
bool hasCloseButton = true;  // whether MyAlert has one, until a script calls visCloseBut()
// ErrAlert.Alert takes a second argument for the sake of scripts that pass one, and ignores it.
// The texts shown by ErrAlert.alertText and SystemMagess.ShenluPush go through the same function
// Alert.
const OfferAs alerts[] = {
    {"ErrAlert.Alert", [](std::string text, std::optional<bool>) { Alert(text); }},
    {"ErrAlert.AlertCode", AlertCode},
    {"ErrAlert.alertText", Alert},
    {"ErrAlert.alertLanguage", alertLanguage},
    {"SystemMagess.ShenluPush", Alert},
    // With a function as `no` the second button calls it. With null there is only one button. With any other value the
    // second button only closes the question.
    {"MyAlert.alertText",
     [](std::string text, Order yes, std::string ok, std::string cancel, ScriptValue no, int id) {
         // A negative id is treated as 0, the default.
         Question question{.ok = ok, .no = cancel, .id = std::max(id, 0), .closable = hasCloseButton};
         // The order of the tests matters: null has to be caught before object() is asked. If a
         // script leaves `no` out, it is 1, which is neither null nor an object, so there are two
         // buttons and the second only closes the question.
         if (no.isNothing()) return NoticeAlert(fixedQuestion(text, yes), question);
         if (no.object()) question.refused = fromScript<Order>(no);
         MyAlert(fixedQuestion(text, yes), question);
     },
     nullptr, nullptr, 1, 0},
    {"MyAlert.noTishi", [](int id) { return noTishi(id); }},
    {"MyAlert.close",  // closes the question only if the argument is "close"
     [](std::string type) {
         if (type == "close") closeIfOpen(shownMyAlert());
     },
     nullptr},
    {"MyAlert.visCloseBut",
     [] {
         // The variable covers later questions, and the lines below cover the one that is already
         // open. There may be no open question, or it may have no child named "close", so both
         // pointers are tested.
         hasCloseButton = false;
         Dialog* window = shownMyAlert();
         Node3D* closeButton = window ? window->getChildByName("close") : nullptr;
         if (closeButton) closeButton->visible(false);
     }},
    {"MyAlert.isPopup", Told{[] { return shownMyAlert() != nullptr; }}},
    {"MessageAlert.isPopup", Told{[] { return shownMessageAlert() != nullptr; }}},
    {"HuiMangestAlert.isPopup", Told{[] { return shownHuiMangestAlert() != nullptr; }}},
    {"MessageAlert.alertText",
     [](std::string text, Order yes, std::string ok, ScriptValue no, bool closable, int id, bool modal) {
         // Here `no` isn't a function as in MyAlert.alertText: a value that loosely equals 1 asks
         // for a second button. The default is 0, so without this argument there is only one.
         bool cancel = no.looselyEquals(1);
         MessageAlert(fixedQuestion(text, yes),
                      {.ok = ok, .cancel = cancel, .id = id, .closable = closable, .modal = modal});
     },
     nullptr, 0, true, 0, true},
    {"MoneyStarTishi.alertText",
     [](std::string text, Order yes, std::string label) { MessageAlert(fixedQuestion(text, yes), {.ok = label}); },
     nullptr},
    // If the player doesn't answer in time, that counts as a no, see TradingTimer.daojishiText.
    {"TradingTimer.alertText",
     [](std::string text, Order yes, std::string ok, std::string cancel, Order refused) {
         // Unlike MessageAlert.alertText, this lets the script name the second button and say what
         // follows a no. As closable is false, the window can't simply be closed without an
         // answer.
         MessageAlert(fixedQuestion(text, yes),
                      {.ok = ok, .no = cancel, .cancel = true, .refused = refused, .closable = false});
     },
     nullptr, nullptr, nullptr},
    {"MoneyTishiView.alertText",
     [](std::string text, Order yes, std::string label) {
         // The id is the one that check_gm asks about below, so the player's choice in this window
         // is what scripts read there.
         MessageAlert(fixedQuestion(text, yes), {.ok = label, .id = Again::Draw});
     },
     nullptr},
    {"MoneyTishiView.check_gm", Told{[] {
         // Scripts expect a check box here and read its `selected`. They get a plain object with
         // just that property, made anew at each reading, so assigning to it changes nothing in
         // the game.
         return Value::object({{"selected", noTishi(Again::Draw)}});
     }}},
    {"MessageAlert.noTishi", [](int id) { return noTishi(id); }},
    {"MessageAlert.alertYuBaoText",
     [](int32_t ingots, Order yes) {
         // The script passes an amount instead of a text. This question is built with the game's
         // own `paying` and a Price, so unlike a fixedQuestion it can be calculated again while it
         // is open.
         MessageAlert({paying, Price(MoneyUtil::Yuanbao, ingots), language(16009), yes});
     }},
    {"MessageAlert.close", [] { closeIfOpen(shownMessageAlert()); }},
    {"HuiMangestAlert.closeThis", [] { closeIfOpen(shownHuiMangestAlert()); }},
    {"ViewAlert.alertView", alertView, 3000},
    {"ViewAlert.WL_Boss", Told{[] { return Banner::WL_Boss; }}},
    {"HuiMangestAlert.alertText",
     [](std::string text, Order yes, Order closed, std::string label, ScriptValue, bool glows) {
         // The fifth argument has no name because it isn't used. It keeps its place so that
         // `glows` remains the sixth.
         HuiMangestAlert(text, yes, closed, label, glows);
     },
     nullptr, nullptr, nullptr, nullptr, false},
};
const Offer<&NewsErrAlert::push, &NewErrFangDa::push> toasts;

}  // namespace

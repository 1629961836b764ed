#include "launcher/MainPatchLoader.h"

#include "base/CRC32.h"
#include "base/files.h"
#include "base/Log.h"
#include "base/number.h"
#include "base/tasks.h"
#include "base/text.h"
#include "config/AIRUtils.h"
#include "launcher/PatchArchive.h"
#include "platform/Http.h"

#include <charconv>

namespace {

constexpr int idle = 3000;  // milliseconds without any bytes until a request fails
// Files with the number of the installed patch, and with the name of the version of the single files.
const std::string numberFile = "assets/patch/v.txt", versionFile = "assets/patch/wv.txt";

// Reads the number of the installed patch. The downloaded file counts before the one that was installed with the game.
// A damaged number is skipped, because a wrong one could prevent all future updates.
int readLocalNumber() {
    for (const std::string& file : {AIRUtils::appStoResolvePath(numberFile), AIRUtils::appDirResolvePath(numberFile)}) {
        double number = toNumber(trim(AIRUtils::readString(file)), -1);
        if (number >= 0) return toInt(number);
    }
    return 0;
}

bool write(const std::string& path, std::string_view text) {
    return writeFile(AIRUtils::appStoResolvePath(path), text);
}

// The web service writes checksums as hexadecimal digits.
uint32_t readChecksum(const std::string& text) {
    uint32_t checksum = 0;
    std::from_chars(text.data(), text.data() + text.size(), checksum, 16);
    return checksum;
}

std::string archiveFile() { return AIRUtils::appStoResolvePath("patch.zip"); }
std::string notesFile() { return AIRUtils::appStoResolvePath(PatchArchive::notes); }

}  // namespace

void MainPatchLoader::readVersions() {
    PatchArchive::finish(AIRUtils::appStoResolvePath());
    locv = readLocalNumber();
    applocVer = AIRUtils::readString(AIRUtils::appStoOrDirResolvePath(versionFile));
}

void MainPatchLoader::loadVersion(HttpRequest query, Callback complete) {
    complete_ = std::move(complete);
    if (locv >= updatesOff) return finish();
    query.idle = idle;
    Http::send(std::move(query), then(&MainPatchLoader::answered));
}

// The web service has told the newest versions, or hasn't answered. Compares the files on the device with them.
void MainPatchLoader::answered(const HttpAnswer& answer) {
    if (answer.ok()) appwebv = parseJson(answer.body).value_or(Value());
    else Log::warn("the version service didn't answer:", answer.error);
    if (!appwebv["swf"].isNull()) {  // this variant of the game has its own files
        AIRUtils::swf = appwebv.s("swf");
        readVersions();
    }
    verobj = parseJson(appwebv.s("verobj")).value_or(Value());  // about the newest version of the application
    webv = appwebv.i("patv");                                   // the number of the newest patch
    std::vector<File> files;
    for (const Value& file : appwebv["assets"].items())
        files.push_back({file.s("path"), file.s("link"), readChecksum(file.s("md5")),
                         AIRUtils::appStoOrDirResolvePath(file.s("path"))});
    if (files.empty()) return finish();
    runBeside([files = std::move(files)] { return findChanged(files); }, then(&MainPatchLoader::compared));
}

// Returns the files that are missing on the device or have another checksum there.
std::vector<MainPatchLoader::File> MainPatchLoader::findChanged(const std::vector<File>& files) {
    std::vector<File> changed;
    for (const File& file : files)
        if (file.local.empty() || CRC32(AIRUtils::readString(file.local)) != file.crc) changed.push_back(file);
    return changed;
}

void MainPatchLoader::compared(const std::vector<File>& changed) {
    apploads = changed;
    for (const File& file : apploads) Log::log("后台更新下载", file.path, file.link);
    finish();
}

void MainPatchLoader::load(Callback complete, Callback progress) {
    complete_ = std::move(complete);
    progress_ = std::move(progress);
    if (isPatchNeedLoad()) loadPatch();
    else loadFile();
}

void MainPatchLoader::loadPatch() {
    std::string name = std::to_string(locv + 1) + "_" + std::to_string(webv) + ".zip";
    Http::send({.url = appwebv.s("paturl") + "assets/patch/pak/" + name, .file = archiveFile(), .idle = idle},
               then(&MainPatchLoader::patchCame), progress_);
}

void MainPatchLoader::patchCame(const HttpAnswer& answer) {
    if (!answer.ok()) return unpacked(answer.error);
    removeTree(notesFile());  // the text of an earlier patch
    runBeside(
        [file = archiveFile(), folder = AIRUtils::appStoResolvePath()] { return PatchArchive::unpack(file, folder); },
        then(&MainPatchLoader::unpacked));
}

// `problem` says why the patch couldn't be installed. It is "" if it was.
void MainPatchLoader::unpacked(const std::string& problem) {
    removeTree(archiveFile());
    bool isInstalled = problem.empty() && write(numberFile, std::to_string(webv));
    if (isInstalled) {
        locv = webv;
        info = AIRUtils::readString(notesFile());
    } else {
        Log::warn("the patch is left for the next start:", problem);
    }
    loadFile();
}

// Downloads the next of the single files. After the last one it stores the name of the new version, if all of them were
// downloaded.
void MainPatchLoader::loadFile() {
    if (apploadp < apploads.size()) {
        Http::send({.url = appwebv.s("baseurl") + apploads[apploadp].link, .idle = idle, .longest = 0},
                   then(&MainPatchLoader::fileCame), progress_);
        return;
    }
    std::string version = appwebv.s("patchver");
    bool isComplete = !apploads.empty() && !hasFailed_;
    if (isComplete && write(versionFile, version)) applocVer = version;
    finish();
}

void MainPatchLoader::fileCame(const HttpAnswer& answer) {
    if (!answer.ok()) return fileStored(false);
    const File& file = apploads[apploadp];
    std::string bytes = AIRUtils::opath ? AIRUtils::opath->ob.decode(answer.body) : answer.body;
    runBeside([bytes = std::move(bytes), crc = file.crc,
               path = AIRUtils::appStoResolvePath(file.path)] { return CRC32(bytes) == crc && writeFile(path, bytes); },
              then(&MainPatchLoader::fileStored));
}

void MainPatchLoader::fileStored(bool isStored) {
    if (!isStored) {
        hasFailed_ = true;
        Log::warn("app下载错误", apploads[apploadp].path);
    }
    ++apploadp;
    loadFile();
}

void MainPatchLoader::finish() {
    Callback complete = complete_;  // a copy, because the callback may delete this object
    complete();
}

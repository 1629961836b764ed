#pragma once
#include "base/owner.h"
#include "base/value.h"

struct HttpAnswer;
struct HttpRequest;

// Updates the game's files on the device. A web service tells which version is the newest. Then a patch is downloaded:
// an archive with all files that have changed since the player's version. After that come single files whose checksums
// differ. What can't be downloaded is tried again at the next start of the game.
class MainPatchLoader : public Owner {
public:
    // Reads the versions of the files on the device.
    MainPatchLoader() { readVersions(); }

    // Asks the web service for the newest version. `complete` is called in any case. If the service doesn't answer,
    // nothing is updated.
    void loadVersion(HttpRequest query, Callback complete);
    bool isPatchNeedLoad() const { return locv < webv; }
    bool isAppNeedLoad() const { return !apploads.empty(); }
    // Downloads the patch and the files, as far as they are needed. For each download `progress` gets the bytes that
    // have arrived, and its size.
    void load(Callback complete, Callback progress);

    int locv = 0;           // number of the patch on the device
    int webv = 0;           // number of the newest patch
    std::string applocVer;  // name of the version to which the single files on the device belong
    Value appwebv;          // the whole answer of the web service
    Value verobj;           // the part of this answer about the newest version of the application itself
    std::string info;       // the text in the patch that tells the player what is new; "" if there is none

    static constexpr int updatesOff = 10000;  // with this patch number, or a higher one, the game is never updated

private:
    struct File {
        std::string path, link;
        uint32_t crc;       // the checksum of the newest version
        std::string local;  // full path of the copy on the device; "" if there is none
    };
    static std::vector<File> findChanged(const std::vector<File>& files);

    void readVersions();
    void answered(const HttpAnswer& answer);
    void compared(const std::vector<File>& changed);
    void loadPatch();
    void patchCame(const HttpAnswer& answer);
    void unpacked(const std::string& problem);
    void loadFile();
    void fileCame(const HttpAnswer& answer);
    void fileStored(bool isStored);
    void finish();

    std::vector<File> apploads;  // the single files to download
    size_t apploadp = 0;         // index of the file that is being downloaded
    bool hasFailed_ = false;     // at least one file couldn't be downloaded
    Callback complete_, progress_;
};

#pragma once
#include "base/owner.h"
#include "base/value.h"

struct HttpAnswer;
struct HttpRequest;

// Brings the files on the device up to date: first an archive with all that changed since the player's version, then
// each listed file whose checksum differs. Whatever fails is tried again at the next start.
class MainPatchLoader : public Owner {
public:
    // Reads which versions the device has.
    MainPatchLoader() { readVersions(); }

    // Asks the version service. `complete` is called in any case; without an answer there is nothing to load.
    void loadVersion(HttpRequest query, Callback complete);
    bool isPatchNeedLoad() const { return locv < webv; }
    bool isAppNeedLoad() const { return !apploads.empty(); }
    // Loads what is needed. `progress` takes the bytes that came and how many there will be, for each file anew.
    void load(Callback complete, Callback progress);

    int locv = 0, webv = 0;  // number of the newest patch: here and at the service
    std::string applocVer;   // name of the set of files that was last complete here
    Value appwebv;           // the service's answer
    Value verobj;            // what it says about the newest application
    std::string info;        // what the patch tells the player

    static constexpr int updatesOff = 10000;  // as the local number: the service isn't asked

private:
    struct File {
        std::string path, link;
        uint32_t crc;
        std::string local;  // the copy that counts now; "" when there is none
    };
    static std::vector<File> findChanged(const std::vector<File>& files);

    void readVersions();
    void answered(const HttpAnswer& answer);
    void checked(const std::vector<File>& changed);
    void loadPatch();
    void unpacked(const std::string& problem);
    void loadFile();
    void fileCame(const HttpAnswer& answer);
    void fileKept(bool kept);
    void finish();

    std::vector<File> apploads;
    size_t apploadp = 0;
    bool failed_ = false;
    Callback complete_, progress_;
};

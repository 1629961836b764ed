// Writes the tables, texts and banned words of the demo world in the formats of the client.
#include "base/amf.h"
#include "base/bytes.h"
#include "base/compress.h"
#include "base/files.h"
#include "clone.h"
#include "data/World.h"
#include "gamedata/GZIPBytesEncoder.h"
#include "scenes/Scene.h"
#include "Step.h"

namespace {

// The banned words in a compressed archive with a single file.
std::string archiveOfWords(const std::string& words) {
    std::string name = "data.xml", content = GZIPBytesEncoder::compressToByteArray(words);
    return bigEndian(name.size(), 2) + name + bigEndian(content.size()) + content;
}

// The table "mmp" of the client: for each scene, the cells that characters can walk on.
Value walkableCells() {
    Value grids = Value::object();
    for (const Plan& plan : plans())
        grids.set("s" + std::to_string(plan.id) + ".mmp", Value::bytes(Scene(plan).grid().write()));
    return grids;
}

void make(const std::string& out) {
    World world(inSources());
    std::string texts, folder = out + "/assets/config/";
    for (const auto& [id, text] : world.texts) texts += id + "=" + text + "\n";
    world.tables.set("mmp", walkableCells());
    world.tables.set("timeStamp", world.time);
    world.tables.set("_name", "demo");
    writeFile(folder + "res.dat", deflate(writeAmf(world.tables), Deflate::Raw));
    writeFile(folder + "error.dat", texts);
    writeFile(folder + "chat.conf", archiveOfWords(world.words));
    writeFile(out + "/fields.json", toJson(world.fields));  // only the tests read it
}

const Step step("data", {"demo/data", "demo/pack/data", "demo/pack/scenes", "src"}, make);

}  // namespace

// The tables, texts and banned words of the game.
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

std::string wordFile(const std::string& words) {
    std::string name = "data.xml", record = GZIPBytesEncoder::compressToByteArray(words);
    return bigEndian(name.size(), 2) + name + bigEndian(record.size()) + record;
}

// Where one can walk in each scene, as the client's table of grids.
Value grids() {
    Value all = Value::object();
    for (const Plan& plan : plans())
        all.set("s" + std::to_string(plan.id) + ".mmp", Value::bytes(Scene(plan).grid().write()));
    return all;
}

void make(const std::string& out) {
    World world(inSources());
    std::string texts, folder = out + "/assets/config/";
    for (const auto& [id, text] : world.texts) texts += id + "=" + text + "\n";
    world.tables.set("mmp", grids());
    world.tables.set("timeStamp", world.time);
    world.tables.set("_name", "demo");
    writeFile(folder + "res.dat", deflate(writeAmf(world.tables), Deflate::Raw));
    writeFile(folder + "error.dat", texts);
    writeFile(folder + "chat.conf", wordFile(world.words));
    writeFile(out + "/fields.json", toJson(world.fields));  // for tests
}

const Step step("data", {"demo/data", "demo/pack/data", "demo/pack/scenes", "src"}, make);

}  // namespace

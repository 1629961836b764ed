#include "platform/Folders.h"

#include "platform/Application.h"

#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

std::string programFolder() {
    std::error_code error;
    return fs::read_symlink("/proc/self/exe", error).parent_path();
}

std::string userFolder() {
    auto variable = [](const char* name) { return std::string(std::getenv(name) ? std::getenv(name) : ""); };
    std::string data = variable("XDG_DATA_HOME"), home = variable("HOME");
    if (data.starts_with('/')) return data + "/" + Application::id;  // a relative path has to be ignored
    if (!home.empty()) return home + "/.local/share/" + Application::id;
    throw std::runtime_error("There is no folder to save in: HOME isn't set. Start the game with storage=FOLDER.");
}

}  // namespace

void Folders::find(const std::string& packageArgument, const std::string& storageArgument) {
    package = fs::absolute(packageArgument.empty() ? programFolder() : packageArgument);
    Application::read(package + "/application.json");
    storage = storageArgument.empty() ? userFolder() : std::string(fs::absolute(storageArgument));
    std::error_code error;
    fs::create_directories(storage, error);
    if (error || access(storage.c_str(), W_OK))
        throw std::runtime_error("The game can't save in " + storage + ". Make this folder writable, or start the " +
                                 "game with storage=FOLDER.");
}

/*
 * Fills the static fields of Application from a JSON file.
 */
#include "platform/Application.h"

#include "base/files.h"
#include "base/value.h"

#include <stdexcept>

void Application::read(const std::string& file) {
    std::optional<std::string> text = readFile(file);
    if (!text)
        throw std::runtime_error("The game's files were not found: there is no " + file +
                                 ". Install the game again, or start it with package=FOLDER.");
    std::optional<Value> about = parseJson(*text);
    // All checks come before the first assignment, so an error thrown here leaves the earlier
    // values unchanged.
    if (!about || !isPlainName(about->s("id")))
        throw std::runtime_error(file + " is damaged: it should be JSON with the \"id\" of the game. " +
                                 "Install the game again.");
    id = about->s("id");
    name = about->s("name");
    version = about->s("version");
    // Without this, a second call would add its modules behind those of the first.
    modules.clear();
    for (const Value& module : (*about)["modules"].items()) modules.push_back(module.s());
}

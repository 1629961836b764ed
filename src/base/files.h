#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The path of `relative` below `root`, for every path that comes from outside. Nothing when it is absolute or empty,
// has an empty part, ".", "..", a backslash or a NUL in it, or would follow a link out of `root`.
std::optional<std::string> safeJoin(const std::string& root, std::string_view relative);
// One plain folder or file name: letters, digits, "_", "-" and ".", and no path.
bool isPlainName(std::string_view name);

std::optional<std::string> readFile(const std::string& path);
// Writes beside the target and renames, so that a crash leaves the old file or the new one, never half of one.
// Folders on the way are made.
bool writeFile(const std::string& path, std::string_view bytes);
bool fileExists(const std::string& path);
// A file, or a folder with all that is in it; links are removed and not followed.
bool removeTree(const std::string& path);
std::vector<std::string> listFolder(const std::string& path);

// Nothing of ours calls these: texts in other character sets than UTF-8, and more at the end of a file. False also when
// the set lacks a character.
bool writeString(const std::string& path, std::string_view text, const char* charset = "utf-8");
bool appendString(const std::string& path, std::string_view text, const char* charset = "utf-8");
bool appentByte(const std::string& path, std::string_view bytes);

#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Appends `relative` to `root`. For paths from servers, scripts and other sources that aren't trusted: the result is
// empty when the path could lead out of `root`, that is when it is empty or absolute, contains an empty part, ".",
// "..", a backslash or a NUL, or passes a symbolic link.
std::optional<std::string> safeJoin(const std::string& root, std::string_view relative);
// True for the name of a single file or folder that has only letters, digits, "_", "-" and ".".
bool isPlainName(std::string_view name);

std::optional<std::string> readFile(const std::string& path);
// Writes a file and creates missing folders. It first writes a temporary file and then renames it, so that after a
// crash either the old or the new content is complete.
bool writeFile(const std::string& path, std::string_view bytes);
bool fileExists(const std::string& path);
// Deletes a file, or a folder with its content. Of a symbolic link only the link is deleted.
bool removeTree(const std::string& path);
std::vector<std::string> listFolder(const std::string& path);

// writeString() replaces the content of a file by a text, appendString() appends a text, and appentByte() appends
// bytes. The texts are UTF-8, and are converted to the character set `charset`. The result is false when the file can't
// be written, or when the character set lacks a character of the text. Only scripts call these functions.
bool writeString(const std::string& path, std::string_view text, const char* charset = "utf-8");
bool appendString(const std::string& path, std::string_view text, const char* charset = "utf-8");
bool appentByte(const std::string& path, std::string_view bytes);

/*
 * Prefixes paths with root folders from macros.
 */
#include "clone.h"

// An empty path gives SOURCES without an added slash.
std::string inSources(const std::string& path) { return path.empty() ? SOURCES : SOURCES "/" + path; }
std::string inBuild(const std::string& path) { return BUILD "/" + path; }

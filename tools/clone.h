#pragma once
#include <string>

// The full paths of files in this clone of the repository, such as inSources("tests/samples/tone.mp3") and
// inBuild("package"). Only clone.cpp contains the location of the clone. So all other files are compiled only once on a
// machine, and the compiler's cache serves all clones.
std::string inSources(const std::string& path = {});
std::string inBuild(const std::string& path);

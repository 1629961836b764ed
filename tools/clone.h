#pragma once
#include <string>

// Files of this clone by their paths: inSources("tests/samples/tone.mp3"), inBuild("package"). Only clone.cpp knows
// where they lie. Everything else is the same in all clones, and is compiled once on a machine.
std::string inSources(const std::string& path = {});
std::string inBuild(const std::string& path);

#pragma once

// The functions and basic types that every script knows.
void addLibrary();

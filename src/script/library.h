#pragma once

// Adds the functions and basic types that every script can use, such as parseInt() and Array.
void addLibrary();

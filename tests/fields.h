#pragma once

// From now on whoever reads a field of a table that "fields" in demo/data doesn't name is an error in the log: when it
// is misspelled it would be 0 for ever. To be called anew when the game has loaded its tables.
void watchFields();

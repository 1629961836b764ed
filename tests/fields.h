#pragma once

// Finds misspelt names of table columns. The files in demo/data list all fields of a table under "fields". From now on
// the log gets an error when the code reads a field that isn't listed, because its value would always be 0. Call this
// function again whenever the game has loaded its tables.
void watchFields();

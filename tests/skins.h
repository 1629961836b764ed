#pragma once

// Draws the skins for the tests of the interface, and adds them under names such as "png.comp.button1", as a package
// would.
void addSkins();

#pragma once

// Makes the pictures that the gallery shows, and puts them where the pack's would be: "png.comp.button" and so on.
void addSkins();

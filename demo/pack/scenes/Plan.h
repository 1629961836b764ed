#pragma once
#include "art/draw.h"

// The soil and the light of a place.
struct Land {
    bool isSnowy = false;
    // Colours that are mixed with those of the grass and the usual water. The alpha is their share; 0 leaves grass and
    // water as they are.
    Colour ground{}, water{};
    Colour dust{1.53f, 1.25f, .86f, 1};  // of the ways: multiplied with the grey of the ground
    Colour light{1, 1, 1, 1};            // multiplied with the colours of the whole scene
};

// The plan of a scene: where water, ways, buildings and forest are. Its unit is a cell of the scene, in which the
// tables and the players count as well.
struct Plan {
    struct Way {
        std::vector<Point> points;  // a single point is a round place
        float width;
        bool isPaved = false;
    };
    struct Place {
        const char* thing;  // a name from things.cpp
        float x, y;
    };
    int id, columns, rows;
    std::vector<std::vector<Point>> water;  // the shores of lakes
    std::vector<Way> ways;
    std::vector<Place> things;
    std::vector<Point> piers;  // each begins at the shore next to its point
    float forest = 4;          // the forest begins at this distance from the next way
    std::string trees;         // names from things.cpp, separated by blanks; a repeated tree grows more often
    float flowers = .05f;      // the share of the free ground with plants and stones on it
    Land land = {};
};

// All scenes of the demo world.

const std::vector<Plan>& plans();

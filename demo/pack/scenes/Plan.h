#pragma once
#include "art/draw.h"

// What the earth of a place is like. A colour's alpha says how much of it covers what grass and water are everywhere.
struct Land {
    bool isSnowy = false;
    Colour ground{}, water{};
    Colour dust{1.53f, 1.25f, .86f, 1};  // of ways, where the ground is grey
    Colour light{1, 1, 1, 1};            // in which all of it lies
};

// What a scene looks like, in cells of its grid: that is what tables and players count in.
struct Plan {
    struct Way {
        std::vector<Point> points;
        float width;  // in cells
        bool isPaved = false;
    };
    struct Place {
        const char* thing;  // see things.cpp
        float x, y;
    };
    int id, columns, rows;
    std::vector<std::vector<Point>> water;
    std::vector<Way> ways;
    std::vector<Place> things;
    std::vector<Point> piers;  // near the shore that each one starts from
    float forest = 4;          // so many cells from the next way it begins
    std::string trees;         // the kinds that grow there, as in `things`
    float flowers = .05f;      // share of the free ground with plants and stones on it
    Land land = {};
};

const std::vector<Plan>& plans();

#pragma once

// The mesh of a node.
struct Drawable3D {};

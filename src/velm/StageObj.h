#pragma once

// A point in one of three coordinate systems. Each has a type of its own, so that they can't be mixed up. StageObj
// converts between them.
struct DevicePoint {
    double x = 0, y = 0;  // in pixels of the display, y points down
};
struct UIPoint {
    double x = 0, y = 0;  // in units of the canvas on which the interface is laid out, y points down
};
struct EnginePoint {
    double x = 0, y = 0;  // in the units of the engine's camera, y points up
};

// The size of the display in all three coordinate systems. The canvas has at least its design size of 1280 x 720 units,
// and is wider or higher than that on displays of another shape.
struct StageObj {
    static inline int initWidth = 1280, initHeight = 720;                    // the canvas's design size
    static inline double screenResolutionX = 1280, screenResolutionY = 720;  // the display's size in pixels
    static inline double startWidth = 1280, startHeight = 720;               // the canvas's current size in its units
    static inline double mobileWidth = 1024, mobileHeight = 576;             // the display's size in engine units
    static inline double scaleX = 1, scaleY = 1;                             // pixels per unit of the canvas
    static inline double largestScale = 0;                                   // limits scaleX and scaleY; 0: no limit
    static inline int SCALEV = 0;  // counts the changes of size, so that components notice when they are out of date

    // Computes all sizes anew. It is called at the start and whenever the display's size changes.
    static void changeStage(int pixelsWide, int pixelsHigh);
    static double stageWidth() { return startWidth; }
    static double stageHeight() { return startHeight; }

    static UIPoint toUI(DevicePoint p) { return {p.x / scaleX, p.y / scaleY}; }
    static EnginePoint toEngine(DevicePoint p) {
        return {p.x * mobileWidth / screenResolutionX, -p.y * mobileHeight / screenResolutionY};
    }
    static DevicePoint toDevice(EnginePoint p) {
        return {p.x * screenResolutionX / mobileWidth, -p.y * screenResolutionY / mobileHeight};
    }
};

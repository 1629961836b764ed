#pragma once

// The three spaces in which places are given. Only the input and the drawing cross from one into another.
struct DevicePoint {
    double x = 0, y = 0;  // pixels of the display, y down
};
struct UIPoint {
    double x = 0, y = 0;  // units of the canvas on which screens are laid out, y down
};
struct EnginePoint {
    double x = 0, y = 0;  // what the camera shows, y up
};

// How large the display is in each of the three. One side of the canvas has its design size and the other is at least
// as long: a wider display has a wider canvas.
struct StageObj {
    static inline int initWidth = 1280, initHeight = 720;                    // the design size
    static inline double screenResolutionX = 1280, screenResolutionY = 720;  // in pixels
    static inline double startWidth = 1280, startHeight = 720;               // in units of the canvas
    static inline double mobileWidth = 1024, mobileHeight = 576;             // in engine units
    static inline double scaleX = 1, scaleY = 1;                             // pixels a unit of the canvas
    static inline double largestScale = 0;                                   // 0: as large as the display allows
    static inline int SCALEV = 0;                                            // rises with every change

    // At the start, and whenever the display has another size.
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

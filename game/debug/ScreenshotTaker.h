// Saves a picture of the game, larger than the screen, whenever a key is pressed: numbered, in a folder on the desktop.
#pragma once
#include "engine/scene/component.h"

class ScreenshotTaker final : public Component {
public:
    static inline Ref<ScreenshotTaker> Instance;
    void CaptureScreenshot();

    void Awake() override;
    void Update() override;
    void Describe(Fields& f);
private:
    std::string screenshotKey = "F12";
    int superSize = 2;                                    // a factor for the screen's width and height
    bool showNotification = true;
    std::string folderName = "Screenshots", filePrefix = "Bitsprint";

    int _screenshotCount = 0;                             // it continues after the existing pictures
    std::string _savePath;
};

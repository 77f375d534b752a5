#pragma once

#include "engine/device/DeviceLanguage.h"
#include "engine/scene/Node.h"

struct ScreenShape
{
    int width, height;
    std::string Name() const { return fmt::format("{}x{}", width, height); }
    void Use() const; // on the screen at hand; that of a tall phone has a notch
    int SheetHeight() const { return height > width ? 800 : 360; } // on a contact sheet
};

/// What the environment's SCREENS asks for: "ko es 1280x720", "languages", "shapes" or "all".
struct ScreenWishes
{
    ScreenWishes();

    std::vector<Engine::DeviceLanguage> pictured; // English, unless it names others
    std::vector<ScreenShape> shapes; // an upright phone's
};

void ExpectTextsToFit(const Engine::Node& screen);

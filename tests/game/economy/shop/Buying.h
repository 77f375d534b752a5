#pragma once

#include "game/economy/shop/store/StoreSystem.h"
#include "platform/store/Marrowby.h"
#include "tests/GameTest.h"

/// In a script: until the game can sell.
inline void WaitForTheStore()
{
    GameTest::WaitForPage();
    GameTest::WaitUntil(Q7NPlatform::Store::Marrowby::IsInitialized);
}

/// The buttons of the app store's pay sheet, for Tap.
struct PaySheet
{
    static constexpr const char *Buy = "SheetPositive", *Cancel = "SheetNegative", *Decline = "SheetChoice0", *Defer = "SheetChoice1";
};

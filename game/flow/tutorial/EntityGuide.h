#pragma once

#include "foundation/utility/Version.h"
#include "game/Prelude.h"
#include "game/ui/Popup.h"

NAMED_ENUM(EntityGuideType, None, ChocolateBasket, JamJar)

/// Explains a blocker, once, to players who come from a version in which it worked in another way.
struct EntityGuideController
{
    using Version = Q7NModule::Utility::Version;

    static bool NeedShowGuide(EntityGuideType type);
    static void OnShowGuide(EntityGuideType type);
    static void OnAppUpdated(const Version& previous, const Version& current);
    static void ResetAllRecords();

    /// At the start of a level: each guide that is due and whose blocker is on the board, one after the other.
    static Task<> ShowTutorialIfCan(Gildrake::IPlayGameController& playGameController);
};

class ChocolateBasketGuidePopup : public Popup<>
{
    DESCRIBE(ChocolateBasketGuidePopup, BasePopupHandler)
};

class JamJarGuidePopup : public Popup<>
{
    DESCRIBE(JamJarGuidePopup, BasePopupHandler)
};

#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"

namespace Q7NPlatform::Promotion::Guidelines
{

NAMED_ENUM(ContinueVideoStatus, CanShow, NotInitialized, BeforeUnlockLevel, IsPurchasedUser, ContinuedWithCoin, ContinuedWithVideo,
           PassThisTry, LastContinuedIn5Minute, BlockVideo)

/// Says whether a video may be offered for more moves, from how the level was continued in this play and in earlier ones.
class ContinueVideoGuide
{
public:
    static ContinueVideoStatus CanShowVideo(); // NotInitialized also when the question fails

    static void OnLevelStartWithoutContinue(int levelIndex);
    static void OnLevelRestored(int popupEnterCount, int videoCount, bool isContinuedWithVideo); // an interrupted play goes on
    static void OnEnterContinuePopup();
    static void OnShowVideo() { ++continueCountWithVideo; }
    static void OnContinueWithCoin();
    static void OnContinueWithVideo(); // counts only after a video was shown

    static int ContinuePopupEnterCountOnThisPlay() { return continuePopupEnterCount; }
    static int ContinueCountWithVideoOnThisPlay() { return continueCountWithVideo; }
    static int OffersWithoutVideoOnThisPlay() { return continuePopupEnterCount - continueCountWithVideo; }
    static bool ContinuedWithVideoOnThisPlay() { return continuedWithVideo; }
    static std::string ChanceInfoZone(); // the offer's name among the ads' zones

    // These are stored. A level is -1 for none.
    static int CurrentLevel();
    static int CurrentLevelContinueTryCount(); // its plays that came to the offer
    static int LastLevelContinueWithCoin();
    static int LastLevelShownVideo();
    static Engine::DateTime LastTimeShownVideo();

    static bool IsPassTryCount(int tryCount) { return tryCount == 5 || tryCount == 9 || tryCount == 13 || tryCount == 17; }

private:
    static ContinueVideoStatus Judge();
    static int RewardVideoItemCount();

    static inline int continuePopupEnterCount = 0, continueCountWithVideo = 0;
    static inline bool continuedWithVideo = false;
};

}

/*
 * Offers a call for each known point on a new player's way and passes its name and level to
 * SendLog, which decides whether it goes out. The limit set by Initialize is static, so it holds
 * for all callers alike. Pop-ups bring a name of their own; the other steps have fixed ones.
 */
#pragma once

#include <string>

namespace Q7NModule::CommonLog
{

/// The steps of a new player, up to a level. It sends nothing until it is initialised.
class FunnelLogHelper
{
public:
    // With a limit of 20, level 20 is sent and level 21 is not. A later call replaces the limit.
    static void Initialize(int limitLevelNumber) { LimitLevelNumber = limitLevelNumber; }

    // For these seven the level only decides whether the step is sent. Their names also stand in
    // SendLog's withoutLevel list, and one changed here alone would get the level appended.
    static void SendSessionStart(int playableLevel) { SendLog("session_start", playableLevel); }
    static void SendLoadingStart(int playableLevel) { SendLog("loading_start", playableLevel); }
    static void SendLoadingEnd(int playableLevel) { SendLog("loading_end", playableLevel); }
    static void SendTosAgree(int playableLevel) { SendLog("tos_agreed", playableLevel); }
    static void SendCmp(int playableLevel) { SendLog("cmp", playableLevel); }
    static void SendATT(int playableLevel) { SendLog("att", playableLevel); }
    static void SendPushPermission(int playableLevel) { SendLog("push_permission", playableLevel); }

    static void SendInterstitialStart(int levelNumber) { SendLog("interstitial_start", levelNumber); }
    static void SendInterstitialEnd(int levelNumber) { SendLog("interstitial_end", levelNumber); }
    static void SendLevelStart(int levelNumber) { SendLog("level_start", levelNumber); }
    // The level comes before the step: level 5, step 2 gives "tutorial_start_5_2".
    static void SendLevelTutorialStart(int levelNumber, int tutorialStep) { SendLog("tutorial_start", levelNumber, tutorialStep); }
    static void SendLevelTutorialEnd(int levelNumber, int tutorialStep) { SendLog("tutorial_end", levelNumber, tutorialStep); }
    static void SendLevelClear(int levelNumber) { SendLog("level_clear", levelNumber); }
    static void SendLevelFail(int levelNumber) { SendLog("level_fail", levelNumber); }
    static void SendMainPageStart(int playableLevel) { SendLog("mainpage_start", playableLevel); }
    static void SendMainPageEnd(int playableLevel) { SendLog("mainpage_end", playableLevel); }
    // "Shop" at level 7 arrives as "shop_start_7". A pop-up called "loading" would match a listed
    // step and lose its level.
    static void SendPopupStart(const std::string& popupName, int playableLevel) { SendLog(popupName + "_start", playableLevel); }
    static void SendPopupEnd(const std::string& popupName, int playableLevel) { SendLog(popupName + "_end", playableLevel); }

private:
    static void SendLog(std::string step, int levelNumber, std::optional<int> tutorialStep = std::nullopt);

    // Empty is not the same as 0: with 0 set, steps at level 0 still go out.
    static inline std::optional<int> LimitLevelNumber;
};

}

#pragma once

#include "engine/drawing/Lift.h"
#include "engine/drawing/Opacity.h"
#include "game/levels/PlayPageParam.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/ui/Popup.h"

// Each of these is two popups: the templates "MiniGame…" and "MiniGame2…" have the same classes.

enum class MiniGameChoice { None, Play, Skip, Close };

/// The invitation to a level. The second game shows already what is to be collected there.
class MiniGameReadyPopup : public Popup<Ref<Custom::PlayPageParam>, MiniGameChoice>
{
    DESCRIBE(MiniGameReadyPopup, BasePopupHandler, firstGoal, secondGoal, OnClickPlay, OnClickSkip)

public:
    void OnWillEnter() override;
    void OnClickPlay() { Close(MiniGameChoice::Play); }
    void OnClickSkip() { Close(MiniGameChoice::Skip); }
    void OnClickClose() override { Close(MiniGameChoice::Close); }
    std::vector<Sample> Samples() const override;

private:
    std::vector<Weak<Node>> firstGoal, secondGoal;
};

/// Says once what the game is about, while its clock stands. What is to be seen with it lies above the dark.
class MiniGameTutorialPopup : public Popup<std::vector<Weak<Node>>>
{
    DESCRIBE(MiniGameTutorialPopup, BasePopupHandler, firstGoal, secondGoal)

public:
    void OnWillEnter() override;
    void OnDidLeave() override { lifted.clear(); }

private:
    std::vector<Weak<Node>> firstGoal, secondGoal; // where this level's pieces are pictured
    std::vector<Lift> lifted;
};

/// Whether the player gives the game up, and with it the coins. True when he does.
class MiniGameExitPopup : public Popup<Nothing, bool>
{
    DESCRIBE(MiniGameExitPopup, BasePopupHandler, coinCountText, coins, trial, OnClickPlayOn, OnClickQuit)

public:
    void OnWillEnter() override;
    void OnClickPlayOn() { Close(false); }
    void OnClickQuit() { Close(true); }
    std::vector<Sample> Samples() const override;

private:
    Weak<Text> coinCountText;
    Weak<Node> coins, trial; // what is at stake: a maker's trial brings none
};

/// True when he tries again; the back key goes on to the map, as its other buttons do.
class MiniGameFailPopup : public Popup<Nothing, bool>
{
    DESCRIBE(MiniGameFailPopup, BasePopupHandler, missing, OnClickPlay, OnClickQuit)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    void OnClickPlay() { Close(true); }
    void OnClickQuit() { Close(false); }

private:
    std::vector<Weak<Node>> missing; // where a goal that was not reached is pictured
};

/// The coins are booked already; here they are seen to fly into the player's bar. Then it leads to the map, and goes with the page.
class MiniGameClearPopup : public Popup<>
{
    DESCRIBE(MiniGameClearPopup, BasePopupHandler, coinBar, coinBarAlpha, claimButtonAlpha, coinCount, rewardRoot, OnClickClaim)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    bool UseBlocker() const override { return false; }
    void HandleEscapeKey() override;
    void OnClickClaim();

private:
    Task<> ClaimAndGoOn();
    Task<> ShowCoinsComeHome();

    Weak<CoinStatusBarHandler> coinBar;
    Weak<Opacity> coinBarAlpha, claimButtonAlpha;
    Weak<Text> coinCount;
    Weak<Node> rewardRoot;
    bool clickedClaim = false;
};

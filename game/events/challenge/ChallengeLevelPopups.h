#pragma once

#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

class BoosterHolder;

enum class ReadyResult { Close, Skip, Play };

/// The offer: what there is to win, and the boosters that may come along.
class ChallengeLevelReadyPopup final : public Popup<Nothing, ReadyResult>
{
    DESCRIBE(ChallengeLevelReadyPopup, BasePopupHandler, boosterHolder, rewards, dare, message1Pos, message2Pos, rewardGo, boosterGo,
             OnClickSkip, OnClickPlay)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    std::vector<Sample> Samples() const override;
    void OnClickSkip() { Close(ReadyResult::Skip); }
    void OnClickPlay() { Close(ReadyResult::Play); }

private:
    Task<> OverlookSecondTap();
    Task<> ShowTutorial();

    Weak<BoosterHolder> boosterHolder;
    Weak<RewardDrawerHolder> rewards;
    Weak<Text> dare; // the fox's; a level of an unusual kind has its own
    Weak<Node> message1Pos, message2Pos, rewardGo, boosterGo;
};

/// The rewards were booked with the win, and fly in the lobby.
class ChallengeLevelClearPopup final : public Popup<>
{
    DESCRIBE(ChallengeLevelClearPopup, BasePopupHandler, rewards)

public:
    void OnWillEnter() override;

private:
    Weak<RewardDrawerHolder> rewards;
};

class ChallengeLevelFailPopup final : public Popup<>
{
    DESCRIBE(ChallengeLevelFailPopup, BasePopupHandler)

public:
    void OnWillEnter() override;
};

/// True when the player gives the challenge up.
class ChallengeLevelQuitPopup final : public Popup<Nothing, bool>
{
    DESCRIBE(ChallengeLevelQuitPopup, BasePopupHandler, loss, OnClickQuit)

public:
    void OnWillEnter() override;
    void OnClickQuit() { Close(true); }
    std::vector<Sample> Samples() const override;

private:
    Weak<Text> loss;
};

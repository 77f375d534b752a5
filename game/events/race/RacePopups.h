#pragma once

#include "engine/animation/Tween.h"
#include "game/events/common/ContestPopups.h"
#include "game/events/common/ContestViews.h"
#include "game/events/race/Race.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/ui/EventLocks.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

namespace Custom
{

/// Asks the player whether he wants to race (again), and joins: true once he is in.
class MerrikRaceEnterPopup final : public Popup<bool, bool>
{
    DESCRIBE(MerrikRaceEnterPopup, BasePopupHandler, description, timer, joinButton, lockButton, closedButton, Redraw, OnClickJoin)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void Redraw(); // also when the time is up
    void OnClickJoin();

private:
    Task<> Load();
    Task<> Join();

    Weak<Text> description;
    Weak<Node> timer, closedButton;
    Weak<EventStartRewardButton> joinButton;
    Weak<EventLockButton> lockButton;
};

/// After a race: a winner may begin the next at once, and the popup answers true when he has.
class BalloonRaceEndPopup final : public Popup<ContestResult, bool>
{
    DESCRIBE(BalloonRaceEndPopup, BasePopupHandler, description, medal, place, winner, others, startButton, closeButton, OnClickStart,
             OnClickGetReward)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickStart();
    void OnClickGetReward(); // a tap on the medal: how the race ended

private:
    Task<> Start();

    Weak<Text> description, place;
    Weak<Image> medal;
    Weak<Node> winner, others; // what is seen by whom
    Weak<Node> startButton, closeButton;
};

/// One racer's way from the meadow to the island: his balloon, his name, what his place would win, and his flag once he has arrived.
class RaceLine final : public Component
{
    DESCRIBE(RaceLine, Component, playerName, ownPlate, balloon, flight, count, progressRoot, textRoot, medal, flag, flagBadge, gift, side,
             OnClickPrize)

public:
    /// The balloon rises from where the player last saw it. Who was not there yet has his score at once.
    void SetData(const Contest::Row& racer, int goal, std::optional<int> seenScore, bool isOver);
    void LowerFlag(float delay);
    void OnClickPrize();
    static void HidePrizes();

protected:
    void OnDisabled() override { rise.Stop(); }

private:
    static float HeightAt(int score, int goal);
    void RaiseFlag(int rank);
    void ShowArrived(int rank);

    Weak<Text> playerName, count;
    Weak<Node> ownPlate, balloon, flag;
    Weak<Node> gift; // on his name, for a place that has a prize and no medal
    Weak<Node> progressRoot, textRoot; // which hold the medal: the one turns over, and the other back
    Animator flight{"idle", "up"};
    Weak<Image> medal, flagBadge;
    ScreenSide side = ScreenSide::Middle;
    RewardInfos prizes;
    AnimationSlot rise;
    [[clang::no_destroy]] static inline Weak<Node> toldOf; // whose prizes were shown last
};

/// The five balloons on their way up to an island with a chest. After the race the island comes near, if the player has won something, and
/// a touch opens the chest; else the popup closes by itself.
class MerrikRaceProgressPopup final : public Popup<ContestResult>
{
    DESCRIBE(MerrikRaceProgressPopup, BasePopupHandler, description, timer, lines, topMedalImage, topSafeArea, topBg, playingArea, island,
             box, flagRoot, tapToOpen, playButton, over, OnClickInfo, CheatClearLevel)

public:
    void OnWillEnter() override;
    void OnWillLeave() override { approach.Stop(); }
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickInfo();
    Task<> CheatClearLevel(); // a level more, for testers

private:
    void SetData(const Contest::Group& group);
    Task<> ShowEndingWithReward();
    Task<> ShowJustEnding();

    Weak<Text> description;
    Weak<Image> topMedalImage;
    Weak<Node> timer, topSafeArea, topBg, playingArea, island, flagRoot, tapToOpen, playButton, over;
    std::vector<Weak<RaceLine>> lines; // the player's own is the first
    Animator box{"01", "02", "03"};
    AnimationSlot approach;
};

class BalloonRaceRewardPopup final : public ContestPrizePopup
{
    DESCRIBE(BalloonRaceRewardPopup, ContestPrizePopup)

public:
    std::vector<Sample> Samples() const override;

private:
    Task<> Arrive() override;
};

class BalloonRaceTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(BalloonRaceTutorialPopup, SequentialTutorialPopup)

public:
    void OnWillEnter() override;
};

}

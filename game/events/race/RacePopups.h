#pragma once

#include "engine/animation/Tween.h"
#include "game/events/race/Race.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/ui/EventLocks.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

class CountdownText;

namespace Custom
{

/// Asks the player whether he wants to race, and joins: true once he is in. Who has just won a prize gets no lives on top.
class MerrikRaceEnterPopup final : public Popup<bool, bool>
{
    DESCRIBE(MerrikRaceEnterPopup, BasePopupHandler, description, timer, joinButton, againButton, lockButton, closedButton, OnClickJoin)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickJoin();

private:
    void Redraw();
    Engine::Task<> Join();

    Engine::Weak<Engine::Text> description;
    Engine::Weak<CountdownText> timer;
    Engine::Weak<EventStartRewardButton> joinButton;
    Engine::Weak<EventLockButton> lockButton;
    Engine::Weak<Engine::Node> againButton, closedButton;
};

/// One racer's balloon, with his name below and his prize above.
class RaceLine final : public Engine::Component
{
    DESCRIBE(RaceLine, Engine::Component, playerName, ownPlate, balloon, count, medal, OnClickMedal)

public:
    /// The balloon rises from where the player last saw it.
    void SetData(const Contest::Row& racer, int goal, int seenScore);
    void OnClickMedal();

protected:
    void OnDisabled() override { rise.Stop(); }

private:
    static float HeightAt(int score, int goal);

    Engine::Weak<Engine::Text> playerName, count;
    Engine::Weak<Engine::Node> ownPlate, balloon;
    Engine::Weak<Engine::Image> medal;
    RewardInfos prizes;
    Engine::AnimationSlot rise;
};

struct RaceStandings
{
    Engine::Ref<Contest::Group> group;
    bool hasPrize = false; // for the player, when it is over
};

/// The five balloons. After a race without a prize it closes by itself.
class MerrikRaceProgressPopup final : public Popup<RaceStandings>
{
    DESCRIBE(MerrikRaceProgressPopup, BasePopupHandler, description, timer, lines, claimButton, playButton, OnClickInfo)

public:
    void OnWillEnter() override;
    void OnDidEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickInfo();

private:
    Engine::Task<> CloseSoon();

    Engine::Weak<Engine::Text> description;
    Engine::Weak<CountdownText> timer;
    std::vector<Engine::Weak<RaceLine>> lines;
    Engine::Weak<Engine::Node> claimButton, playButton;
};

class BalloonRaceTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(BalloonRaceTutorialPopup, SequentialTutorialPopup)
};

}

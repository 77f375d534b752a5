#pragma once

#include "game/Prelude.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/ui/EventLocks.h"
#include "game/ui/Popup.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

namespace Custom
{

/// The feast after a win; it takes the number of the level in its episode, from 0. The badge turns to gold, and then the player may go on.
class Match3DClearPopup : public Popup<int>
{
    DESCRIBE(Match3DClearPopup, BasePopupHandler, title, nextButtonText, nextButton, quitButton, shineRect, stageImage, OnClickNext)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override { return {0, 19}; }
    void OnClickNext() { Close(); }

private:
    Task<> AnimBadge();

    Weak<Text> title, nextButtonText;
    Weak<Node> nextButton, quitButton, shineRect;
    Weak<Image> stageImage;
};

/// After a defeat; it takes the number of the level in its episode, from 0. True when the player tries again.
class Match3DFailPopup : public Popup<int, bool>
{
    DESCRIBE(Match3DFailPopup, BasePopupHandler, title, OnClickRetry, OnClickQuit)

public:
    void OnWillEnter() override;
    bool CanEscape() const override { return false; }
    std::vector<Sample> Samples() const override;
    void OnClickRetry();
    void OnClickQuit();

private:
    Weak<Text> title;
};

/// Asks whether the player really leaves the level. True when he does.
class Match3DQuitPopup : public Popup<Nothing, bool>
{
    DESCRIBE(Match3DQuitPopup, BasePopupHandler, OnClickPlayOn, OnClickQuit)

public:
    std::vector<Sample> Samples() const override;
    void OnClickPlayOn();
    void OnClickQuit();
};

// ---- the weekend

enum class Match3DNews { Open, Complete };

/// Invites the player to the weekend's episode, or tells that he has won all of it. True when he goes on.
class Match3DInfoPopup : public Popup<Match3DNews, bool>
{
    DESCRIBE(Match3DInfoPopup, BasePopupHandler, description, startButton, playButton, lockButton, infoImages, OnClickPlay)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;
    void OnClickPlay() { Close(true); }

private:
    Weak<Text> description;
    Weak<EventStartRewardButton> startButton;
    Weak<Node> playButton;
    Weak<EventLockButton> lockButton;
    std::vector<Weak<Node>> infoImages; // one for each
};

/// The weekend is over. True when the player leaves its road.
class Match3DFinishPopup : public Popup<Nothing, bool>
{
    DESCRIBE(Match3DFinishPopup, BasePopupHandler, OnClickQuit)

public:
    void OnClickQuit() { Close(true); }
};

/// How the game with the sweets goes.
class Match3DEventTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(Match3DEventTutorialPopup, SequentialTutorialPopup)
};

}

#pragma once

#include "game/events/common/RewardLadder.h"
#include "game/events/common/SeasonEvent.h"

namespace Custom
{

/// Each weekend opens an episode of twenty boxes of sweets, with a chest after the 3rd, the 10th and the 20th. A chest is paid in the frame
/// that wins its level. Whoever joins a weekend gets the next episode, until he has played all five.
class Match3DEventController final : public SeasonEvent
{
public:
    static constexpr int MaxLevelCount = 20, MaxEpisodeCount = 5;
    static constexpr int MinutesOfLives = 20; // for joining

    Match3DEventController();
    static Match3DEventController& Instance();

    SeasonPhase Phase() const override;
    bool IsShown() const override { return Phase() != SeasonPhase::MayBegin && SeasonEvent::IsShown(); } // the next entry begins it
    bool IsComplete() const override { return Cleared() == MaxLevelCount; }
    bool IsUnlocked() const;
    bool HasJoined() const; // and his weekend has not been settled
    bool HadLastEpisode() const { return playingEpisodeIndex() + 1 >= MaxEpisodeCount; } // no weekend comes after it

    int Cleared() const { return clearedLevelIndex() + 1; } // levels of this episode
    int NextLevel() const; // by its number in all episodes, from 0
    int FirstLevel() const { return std::max(playingEpisodeIndex(), 0) * MaxLevelCount; }
    const RewardLadder& Chests() const;
    bool CanShowFailInfo() const; // the next level wins a chest, so there is more to lose in it
    void OnStartLevel() { isPlaying = true; }
    void OnFailLevel() { isPlaying = false; }
    void OnClearLevel();
    void CheatReset(); // as if he had never played
    void CheatForceWinStreak(int count); // so many levels are cleared; the next start pays their chests

    bool CanShowClearAnim() const { return shownLevelIndex == clearedLevelIndex() - 1; } // the road has not shown the last win yet
    void OnShownAnim() { shownLevelIndex = clearedLevelIndex(); }

    // ---- the way from the lobby
    void OnProgramStart();
    void OnEnterLevelPage(); // begins the weekend, and ends the last one
    Task<> ShowDuePopups() override { return Task<>::Done(); } // it has a step of its own
    Task<> OfferOnce();
    void OpenMainPopup() const override;
    void OpenStartPopup() const override;

    SavedValue<bool> CheckedTutorial{"Match3DEvent_CheckedTutorial", InCloud}; // has seen the road's lesson

private:
    Task<> Invite();
    void PayChests(); // that were reached
    void GoBackTo(int season);

    /// An episode that he has got, and how far he was in it when the next weekend began.
    struct Joined
    {
        DESCRIBE_RECORD(Joined, season, cleared, chest)
        int season = -1, cleared = -1, chest = -1;
    };

    SavedValue<int> clearedLevelIndex{"Match3DEvent_ClearedLevelIndex", InCloud, -1, Within<-1, MaxLevelCount - 1>}; // of his episode
    SavedValue<int> rewardedStepIndex{"Match3DEvent_RewardedStepIndex", InCloud, -1, Within<-1, 2>}; // the last chest that was paid
    SavedValue<int> playingEpisodeIndex{"Match3DEvent_PlayingEpisodeIndex", InCloud, -1, Within<-1, MaxEpisodeCount - 1>};
    SavedValue<int> playingSeasonIndex{"Match3DEvent_PlayingSeasonIndex", InCloud, -1}; // the weekend that he joined last
    SavedValue<std::vector<Joined>> joined{"Match3DEvent_Joined", InCloud}; // one for each episode
    SavedValue<bool> hasExposedPopup{"Match3DEvent_HasExposedPopup", InCloud}; // the invitation to this weekend
    SavedValue<bool> isPlaying{"Match3DEvent_IsPlaying", InCloud}; // a level that has not been lost
    int shownLevelIndex = INT_MIN; // the last cleared level that the road has shown; at first none
};

}

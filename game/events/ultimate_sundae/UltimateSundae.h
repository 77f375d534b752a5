#pragma once

#include "game/events/common/ChestEvent.h"

/// From Thursday to Sunday each won level brings a scoop, a hard one two. They fill a sundae in three steps, and each step has its chest. A
/// season begins by itself, so that the very first win counts.
class UltimateSundae final : public ChestEvent
{
public:
    UltimateSundae();
    static UltimateSundae& Instance() { return Of<UltimateSundae>("UltimateSundae"); }

    SeasonPhase Phase() const override;
    const RewardLadder& LadderOf(int season) const override;

    int GetDeltaCount() const; // of the level at hand
    int NewCount() const override;
    int LevelsFor(int scoops) const; // from the player's next one on
    bool CanCollect() const; // with this level; a full sundae takes no more, so nothing is lost with it
    void BeginIfDue();
    TimeSpan TimeLeft() const; // to its end, or to the next season

    void OpenMainPopup() const override { OpenStartPopup(); }
    void OpenStartPopup() const override;
    Task<> ShowDuePopups() override;
    Task<> OfferCountedChest(); // that the player has seen fill, and did not open
    Task<> IntroduceSeason();

private:
    void MarkAsIntroduced() const;
    void OnLevelWon() override;
    LadderProgress ProgressOf(int season) const override;
    Task<> ShowScreen() const override;
};

inline UltimateSundae& Sundae() { return UltimateSundae::Instance(); }

#pragma once

#include "engine/animation/Animation.h"
#include "game/lobby/side_bar/SideBarIcon.h"
#include "game/ui/GaugeWithText.h"
#include "game/ui/Popup.h"

class EpisodeChest;

/// How far it is to the episode's chest; true when the player wants to play. Given true, it shows an episode that has just ended as full.
class LuckyStarPopup final : public Popup<bool, bool>
{
    DESCRIBE(LuckyStarPopup, BasePopupHandler, animator, gaugeWithText, description, OnClickPlay)

public:
    void OnWillEnter() override;
    void OnClickPlay() { Close(true); }
    bool HandleClickOutside() const override { return true; }

private:
    Animator animator{"moveidle"};
    Weak<GaugeWithText> gaugeWithText;
    Weak<Text> description;
};

/// The same in small, for the lobby's side bar. The episode view tells it the numbers and borrows its chest.
class LuckyStarIcon final : public AlwaysOpenedSideBarIcon
{
    DESCRIBE(LuckyStarIcon, AlwaysOpenedSideBarIcon, gaugeWithText, episodeChest, OnClick)

public:
    bool CanShow() const override;
    int FixedOrder() const override { return 1; }
    void Initialize() override { RedrawAsync().Start(); }

    void UpdateProgress(int current, int max) { gaugeWithText->UpdateGauge(current, max, true).Start(); }
    Task<> UpdateProgressAsync(int current, int max) { return gaugeWithText->UpdateGauge(current, max); }
    Ptr<EpisodeChest> GetChest() const;
    void SetActiveChest(bool activate);
    void OnGainStar();
    void OnClick();

protected:
    void OnDisabled() override { pulse.Stop(); }

private:
    Weak<GaugeWithText> gaugeWithText;
    Weak<EpisodeChest> episodeChest;
    AnimationSlot pulse;
};

#pragma once

#include "engine/animation/Animation.h"
#include "game/ui/GaugeWithText.h"
#include "game/ui/Popup.h"

class EpisodeChest;

struct EpisodeProgress
{
    int clearedLevelCount = 0, levelCount = 1;
};

/// How far it is to the episode's chest; true when the player wants to play.
class LuckyStarPopup final : public Popup<EpisodeProgress, bool>
{
    DESCRIBE(LuckyStarPopup, BasePopupHandler, animator, gaugeWithText, OnClickPlay)

public:
    void OnWillEnter() override;
    void OnClickPlay() { Close(true); }
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override { return {EpisodeProgress{12, 20}}; }

private:
    Engine::Animator animator{"moveidle"};
    Engine::Weak<GaugeWithText> gaugeWithText;
};

/// The same in small, for the lobby's side bar. The episode view tells it the numbers and borrows its chest.
class LuckyStarIcon final : public Engine::Component
{
    DESCRIBE(LuckyStarIcon, Engine::Component, gaugeWithText, episodeChest, OnClick)

public:
    void UpdateProgress(int current, int max) { gaugeWithText->UpdateGauge(current, max, true).Start(); }
    Engine::Task<> UpdateProgressAsync(int current, int max) { return gaugeWithText->UpdateGauge(current, max); }
    Engine::Ptr<EpisodeChest> GetChest() const;
    void SetActiveChest(bool activate);
    void OnGainStar();
    void OnClick();

protected:
    void OnDisabled() override { pulse.Stop(); }

private:
    Engine::Weak<GaugeWithText> gaugeWithText;
    Engine::Weak<EpisodeChest> episodeChest;
    Engine::AnimationSlot pulse;
};

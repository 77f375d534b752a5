#pragma once

#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/levels/LevelEpisodeData.h"

class EpisodeBgView;
class LuckyStarIcon;

/// The middle of the home tab: the episode's place, its gauge of stars with the chest, and the button that plays what comes next.
class LevelEpisodeView : public Component
{
    DESCRIBE(LevelEpisodeView, Component, playButton, playButtonText, episodeNameText, luckyStarIcon, iconRoot, episodeBgView, OnClickPlay,
             AnimateEpisodeCheat, AnimateButtonCheat, AnimateStarCheat, GainEpisodeChestCheat, IterateBgCheat)

public:
    static inline bool HasOpenedChest = false; // of an episode, in this run

    /// With highestClear the player comes from the level that has taken him furthest, and its star is still to fly.
    void Initialize(bool highestClear);
    void Redraw(); // the button and the theme
    void SetPrevTheme();

    void OnClickPlay();

    // ---- the steps of an entry

    /// Coins, star, chest and milestone. True when the player has asked for the next level meanwhile.
    Task<bool> AnimateGainEpisodeReward();
    /// The chest and the milestone of the highest cleared level, as far as they have not been paid.
    Task<> PayUnpaidRewards();
    /// The way into the next episode's place.
    Task<> AnimateEpisodeUI();
    Task<> HandOverMap(); // to who has just begun to have it

    // ---- for testers; they do nothing for others
    void AnimateEpisodeCheat();
    void AnimateButtonCheat();
    void AnimateStarCheat();
    void GainEpisodeChestCheat();
    void IterateBgCheat();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void SetPlayButtonByCurrentStatus();
    static void SetThemeByCurrentStatus();
    void ShowProgress(int starsToCome = 0);
    Task<> FillGauge();
    Task<> AnimateGainStar();
    Task<> OpenEpisodeChest();

    Weak<Button> playButton;
    Weak<Text> playButtonText, episodeNameText;
    Weak<LuckyStarIcon> luckyStarIcon;
    Weak<Node> iconRoot;
    Weak<EpisodeBgView> episodeBgView;

    LevelEpisodeData::CurrentEpisodeInfo currentEpisodeInfo;
    bool gainsStar = false, changesBg = false;
};

#pragma once

#include "engine/animation/Animation.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"
#include "game/events/daily_event/DailyEvent.h"
#include "game/ui/bubbles/MessageBubble.h"
#include "game/ui/buttons/ButtonColorChanger.h"
#include "game/ui/Popup.h"
#include "ui_framework/widgets/ProgressiveUI.h"

/// One level of the day: a card that gets its mark when the level is won.
class LevelOfDay final : public Component
{
    DESCRIBE(LevelOfDay, Component, unclearGroup, clearGroup, checkTfm, flareEffect, rotateEffect)

public:
    void SetImmediately(bool completed);
    Task<> SetCompletedAsync();
    void ShowRotate(bool isNext) { rotateEffect->SetActive(isNext); }

private:
    Weak<Opacity> unclearGroup, clearGroup;
    Weak<Node> checkTfm, flareEffect, rotateEffect;
};

/// Shows what belongs to today: the magician's hat, or the day's place in the week. Its children are named after the days.
class DailyEventHatChanger final : public Component
{
    DESCRIBE(DailyEventHatChanger, Component, dims)

public:
    void Refresh();

protected:
    void OnEnabled() override { Refresh(); }

private:
    bool dims = false; // the other days, instead of hiding them
};

/// The wand that flies to the others.
class DailyEventMissionView final : public Component
{
    DESCRIBE(DailyEventMissionView, Component, shineTfm, flare)

public:
    void Shine(bool isOn);

private:
    Weak<Node> shineTfm, flare;
};

struct JustWon
{};

/// The magician's stage: today's three levels, the wands of the week, and the box that they open. After a won level it shows what that has
/// brought.
class DailyEventMainPopup final : public Popup<std::optional<JustWon>>
{
    DESCRIBE(DailyEventMainPopup, BasePopupHandler, characterAnimator, levelsOfDay, todayBar, todayReward, wandBar, wandCount, rewardChest,
             onGoing, clearToday, clearAllText, okButton, toastBubbleRoot, rewardTargetTfm, effectTitle, missionTarget, missionFlareEffect,
             fullScreenLightEffect, OnClickInfo, OnClickPlayButton, OnClickTreasureBox, OnClickProgressHat, OnClickProgressMagicWand)

public:
    /// Of today's bar: its end is the wand.
    static float GetProgressValue(int clearCount) { return clearCount >= 3 ? 1 : clearCount == 2 ? 0.3f : 0; }

    void OnWillEnter() override;
    void OnDidEnter() override { OnEnterAsync().Start(); }
    bool AutoSetSortingOrder() const override { return true; }
    std::vector<Sample> Samples() const override;

    void OnClickInfo();
    void OnClickPlayButton() { Play().Start(); }
    void OnClickTreasureBox();
    void OnClickProgressHat();
    void OnClickProgressMagicWand();

    // ---- for testers
    bool IsAtRest() const { return isAtRest; } // nothing is left to be shown
    void ShowAgain(bool afterWin);

private:
    void Draw(bool afterWin);
    void DrawClocks();
    void ShowLevels(int clearCount, bool isOver);
    void OfferNext();
    Task<> OnEnterAsync();
    Task<> ShowWin();
    Task<> ShowWonDay();
    Task<> ShowEarnMissionAsync();
    Task<> ClearAllProcess();
    Task<> ChangeTodayBar(float value);
    Task<> ChangeWands(int count, float duration);
    Task<> Play();
    void Say(std::string_view key, MessageBubble::Location location, float tailX);

    Weak<Animation> characterAnimator;
    std::vector<Weak<LevelOfDay>> levelsOfDay;
    Weak<Q7NModule::ProgressiveUI::ProgressBar> todayBar, wandBar;
    Weak<Node> todayReward; // the light around the wand that is near
    Weak<Node> rewardChest, toastBubbleRoot, rewardTargetTfm, missionTarget, missionFlareEffect, fullScreenLightEffect;
    Weak<Opacity> onGoing, clearToday; // one of them: the levels, or that all are won
    Weak<Opacity> effectTitle; // of a new wand
    Weak<Text> wandCount, clearAllText;
    Weak<ButtonColorChanger> okButton;

    int shownWands = 0;
    DateTime shownDay;
    bool hasWon = false, isAtRest = false;
};

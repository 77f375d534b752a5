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
class LevelOfDay final : public Engine::Component
{
    DESCRIBE(LevelOfDay, Component, unclearGroup, clearGroup, checkTfm, flareEffect, rotateEffect)

public:
    void SetImmediately(bool completed);
    Engine::Task<> SetCompletedAsync();
    void ShowRotate(bool isNext) { rotateEffect->SetActive(isNext); }

private:
    Engine::Weak<Engine::Opacity> unclearGroup, clearGroup;
    Engine::Weak<Engine::Node> checkTfm, flareEffect, rotateEffect;
};

/// Shows what belongs to today: the magician's hat, or the day's place in the week. Its children are named after the days.
class DailyEventHatChanger final : public Engine::Component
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
class DailyEventMissionView final : public Engine::Component
{
    DESCRIBE(DailyEventMissionView, Component, shineTfm, flare)

public:
    void Shine(bool isOn);

private:
    Engine::Weak<Engine::Node> shineTfm, flare;
};

struct JustWon
{};

/// The magician's stage: today's three levels, the wands of the week, and the box that they open. After a won level it shows what that has
/// brought. True when the player goes on with the next one; in the lobby that begins by itself.
class DailyEventMainPopup final : public Popup<std::optional<JustWon>, bool>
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
    Engine::Task<> OnEnterAsync();
    Engine::Task<> ShowWin();
    Engine::Task<> ShowWonDay();
    Engine::Task<> ShowEarnMissionAsync();
    Engine::Task<> ClearAllProcess();
    Engine::Task<> ChangeTodayBar(float value, float duration);
    Engine::Task<> ChangeWands(int count, float duration);
    Engine::Task<> Play();
    void Say(std::string_view key, MessageBubble::Location location, float tailX);

    Engine::Weak<Engine::Animation> characterAnimator;
    std::vector<Engine::Weak<LevelOfDay>> levelsOfDay;
    Engine::Weak<Q7NModule::ProgressiveUI::ProgressBar> todayBar, wandBar;
    Engine::Weak<Engine::Node> todayReward; // the light around the wand that is near
    Engine::Weak<Engine::Node> rewardChest, toastBubbleRoot, rewardTargetTfm, missionTarget, missionFlareEffect, fullScreenLightEffect;
    Engine::Weak<Engine::Opacity> onGoing, clearToday; // one of them: the levels, or that all are won
    Engine::Weak<Engine::Opacity> effectTitle; // of a new wand
    Engine::Weak<Engine::Text> wandCount, clearAllText;
    Engine::Weak<ButtonColorChanger> okButton;

    int shownWands = 0;
    Engine::DateTime shownDay;
    bool hasWon = false, isAtRest = false;
};

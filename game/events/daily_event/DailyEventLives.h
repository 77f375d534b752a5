#pragma once

#include "engine/drawing/Image.h"
#include "game/ui/buttons/ButtonColorChanger.h"
#include "game/ui/Popup.h"
#include "platform/lives/HeartController.h"

class CountdownText;

/// The magic cards, which are the show's own lives: two at most, and a new one each hour. A level costs one, and gives it back when it is
/// won.
class DailyEventLifeController final : public Q7NModule::HeartSystem::HeartController
{
public:
    using GainFrom = Q7NModule::HeartSystem::GainFrom;
    static constexpr std::string_view StakeId = "DailyEventLife"; // in stakes and in the logs
    static constexpr std::string_view CountKey = "DailyEvent_LifeCount", NextGainDateKey = "DailyEvent_ClosestGainDate",
                                      InfinityEndDateKey = "DailyEvent_InfinityEndDate";

    static DailyEventLifeController& Instance();
    DailyEventLifeController();

    void GainHeart(int count, GainFrom gainFrom) override;
    void UseHeart(int count) override;
    /// No further ahead than the time that one takes, as after the clock was set back.
    DateTime GetNextGainHeartTime() override;
    DateTime GetGainFullHeartTime() override { return IsFullHeart() ? Now() : HeartController::GetGainFullHeartTime(); }

    bool HasAnyOrOffers();

protected:
    DateTime Now() override;
};

/// Sells both cards for coins, or gives one for a video.
class DailyEventLifePurchasePopup final : public Popup<>
{
    DESCRIBE(DailyEventLifePurchasePopup, BasePopupHandler, countText, countdown, buyButton, price, videoButton, guideText, OnClickBuy,
             OnClickRewardVideo, OnClickLifeStatusBar)

public:
    static constexpr int LifePrice = 500;
    static constexpr int ShowVideoButtonUnderCoin = 1000; // who has more can buy
    static constexpr int MaxTodayShowCount = 999;

    void OnWillEnter() override;
    void OnWillLeave() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

    void OnClickBuy();
    void OnClickRewardVideo();
    void OnClickLifeStatusBar(); // the card: tells what it is for. Who has none is already where he can get one

private:
    bool IsAvailableReward() const;
    void RefreshUI();

    Weak<Text> countText, price;
    Weak<CountdownText> countdown;
    Weak<ButtonColorChanger> buyButton;
    Weak<Node> videoButton, guideText; // one of them
};

/// How many magic cards the player has, or how long until the next. A tap offers some when he has none.
class DailyEventLifeStatusBar final : public Component
{
    DESCRIBE(DailyEventLifeStatusBar, Component, countText, countdown, plusIcon, isInCorner, OnClick)

public:
    void OnClick();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Refresh();

    Weak<Text> countText;
    Weak<CountdownText> countdown;
    Weak<Node> plusIcon;
    bool isInCorner = false; // the lower left one: what it says needs room above it
};

#pragma once

#include "engine/animation/Tween.h"
#include "engine/core/OrderedList.h"
#include "engine/drawing/Opacity.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"
#include "ui_framework/widgets/CenterGridLayoutGroup.h"

class CoinStatusBarHandler;
class HeartStatusBarHandler;

struct GainItemParam
{
    RewardInfos rewardInfos;
    GainDestinations destinations; // without one they fly to the popup's own, items else to the one that was enabled last
    GainPopupFlag popupFlag = GainPopupFlag::None;
    RewardDrawer::DrawFlag rewardDrawFlag = RewardDrawer::DrawFlag::None;
    GainWhere gainWhere = GainWhere::BonusCoin;
};

/// What the popups share that lay out booked rewards and fly them home, releasing the pending gains as they land. Their templates
/// build on GainItemFrame:
///     class PrizePopup : public Popup<Prize, Nothing, GainItemPopupBase>
class GainItemPopupBase : public BasePopupHandler
{
    DESCRIBE(GainItemPopupBase, BasePopupHandler, rewardDrawerHolder, coinDummyTransform, coinDrawerRibbon, curtain, layoutGroup,
             itemDestRoot, coinStatusBarHandler, heartStatusBarHandler, itemDestination)

public:
    bool UseBlocker() const override { return false; }
    bool CanEscape() const override { return false; }
    void OnWillLeave() override { curtainFlash.Stop(); }

protected:
    /// For OnWillEnter. The drawers are drawn, at the scale 0.
    void Prepare(GainItemParam given);
    /// The flights, with the screen locked; then it closes, whatever became of them.
    virtual Task<> ShowAnimateGainAndClose();

    virtual bool HasCoinsAmongTheRest() const { return false; } // else they stand above it
    virtual double DelayBeforeAnim() const { return 0.1; }
    virtual Task<> GainRewardsWithAnimation();
    virtual Task<> SetDrawerToNormalSize(std::vector<Weak<RewardDrawer>> drawers);
    Task<> FlyTogether(); // all at once, the coins too

    Weak<RewardDrawerHolder> rewardDrawerHolder;
    Weak<Opacity> itemDestRoot;
    Weak<CoinStatusBarHandler> coinStatusBarHandler;
    Weak<HeartStatusBarHandler> heartStatusBarHandler;
    /// Of a popup that hides the lobby: its claim button, which stays until they have landed, or a bag.
    Weak<ItemDestination> itemDestination;

    GainItemParam param; // with all three destinations
    RewardInfos rewards; // without the coins
    std::optional<RewardInfo> coinRewardInfo;
    Weak<RewardDrawer> coinDrawer; // from which they fly

private:
    void InitializeDrawers();
    void SetCoinDrawer();
    Task<> FlyCoins();
    Task<> FlashCurtain();
    Task<> ShowToastMessageOnCoin(double delay);

    Weak<RewardDrawer> coinDummyTransform, coinDrawerRibbon;
    Weak<Image> curtain;
    Weak<Q7NModule::Utility::CenterGridLayoutGroup> layoutGroup;
    AnimationSlot curtainFlash;
};

/// Shows what was just gained and closes by itself. Features reach it through GainAnimateHelper.
class GainItemAnimatePopup final : public Popup<GainItemParam, Nothing, GainItemPopupBase>
{
    DESCRIBE(GainItemAnimatePopup, GainItemPopupBase)

public:
    static inline OrderedList<void()> FlyToPlayButton; // it must be in sight

    void OnWillEnter() override;
    void OnDidEnter() override { ShowAnimateGainAndClose().Start(); }
    std::vector<Sample> Samples() const override { return {}; }

private:
    Task<> GainRewardsWithAnimation() override;
    bool HasItems() const { return !std::ranges::all_of(rewards, &RewardInfo::IsHeart); }
};

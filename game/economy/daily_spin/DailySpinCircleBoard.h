#pragma once

#include "engine/animation/Tween.h"
#include "foundation/logging/Q7NResult.h"
#include "game/economy/daily_spin/DailySpinData.h"
#include "game/rewards/RewardDrawer.h"

/// One slot of a wheel. That of the jackpot keeps the picture of its template.
class DailySpinRewardDrawer final : public RewardDrawer
{
public:
    /// One way in which a slot can look.
    struct DailySpinDrawInfo
    {
        NAMED_MEMBER_ENUM(DrawType, None, ManyBooster, Coin, Heart)
        DESCRIBE_RECORD(DailySpinDrawInfo, drawType, countText, useScaleUpEffect, dynamicActiveObjects)

        DrawType drawType = DrawType::None;
        Weak<Text> countText;
        bool useScaleUpEffect = false;
        std::vector<Weak<Node>> dynamicActiveObjects;
    };

    DESCRIBE(DailySpinRewardDrawer, RewardDrawer, drawInfos)

public:
    /// With a delay above zero, the badge pops in after it.
    void DrawReward(const DailySpinRewardInfo& info, float effectDelay);
    void DrawReward(const RewardInfo& info, DrawFlag drawFlag) override;

protected:
    void DrawSprite(const RewardInfo& info) override;
    void DrawCountText(const RewardInfo& info) override;
    void OnDisabled() override { scaleUpTween.Stop(); }

private:
    void CustomInitialize(const RewardInfo& info, float effectDelay);

    std::vector<DailySpinDrawInfo> drawInfos;
    AnimationSlot scaleUpTween;
};

/// A wheel of eight slots, with its title and buttons. At 45 i + 22.5 degrees the middle of slot i is under the pointer.
class DailySpinCircleBoard final : public Component
{
    DESCRIBE(DailySpinCircleBoard, Component, titleHolder, spinRoot, boardBg, drawers, changeTargetImages, changeTargetTexts,
             buttonTransforms)

public:
    Q7NPlatform::Diagnostics::Q7NResult<> DrawRewards(const DailySpinTable& dailySpinRewardInfos, bool showBadgeEffect);

    void SetIdleRotate();
    void StopRotate();
    Task<> Spin(int targetIndex);

    // Both are running already; the caller may add to them.
    Sequence& AppearAsync(float duration);
    Sequence& DisappearAsync(float duration) { return Change(1, 0, duration, EaseKind::InBack); }
    Task<> AppearButtonsAsync() { return ScaleButtons(1, EaseKind::OutBack); }
    Task<> DisappearButtonsAsync() { return ScaleButtons(0, EaseKind::OutQuad); }
    void SetOriginValue();

protected:
    void OnEnabled() override { boardBg->SetAngle(lastBoardRotation); }
    void OnDisabled() override;

private:
    Sequence& Change(float from, float to, float duration, EaseKind ease);
    Task<> ScaleButtons(float scale, EaseKind ease);
    std::vector<Renderer*> ColorTargets() const;

    static inline float lastBoardRotation = 0; // a wheel appears as the last one stopped

    Weak<Node> titleHolder, spinRoot, boardBg;
    std::vector<Weak<DailySpinRewardDrawer>> drawers;
    std::vector<Weak<Image>> changeTargetImages;
    std::vector<Weak<Text>> changeTargetTexts;
    std::vector<Weak<Node>> buttonTransforms;
};

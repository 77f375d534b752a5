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
        enum class DrawType { None, ManyBooster, Coin, Heart };
        DESCRIBE_RECORD(DailySpinDrawInfo, drawType, countText, useScaleUpEffect, dynamicActiveObjects)

        DrawType drawType = DrawType::None;
        Engine::Weak<Engine::Text> countText;
        bool useScaleUpEffect = false;
        std::vector<Engine::Weak<Engine::Node>> dynamicActiveObjects;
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
    Engine::AnimationSlot scaleUpTween;
};
DESCRIBE_ENUM(DailySpinRewardDrawer::DailySpinDrawInfo::DrawType, None, ManyBooster, Coin, Heart)

/// A wheel of eight slots, with its title and buttons. At 45 i + 22.5 degrees the middle of slot i is under the pointer.
class DailySpinCircleBoard final : public Engine::Component
{
    DESCRIBE(DailySpinCircleBoard, Engine::Component, titleHolder, spinRoot, boardBg, drawers, changeTargetImages, changeTargetTexts,
             buttonTransforms)

public:
    Q7NPlatform::Diagnostics::Q7NResult<> DrawRewards(const DailySpinTable& dailySpinRewardInfos, bool showBadgeEffect);

    void SetIdleRotate();
    void StopRotate();
    Engine::Task<> Spin(int targetIndex);

    // Both are running already; the caller may add to them.
    Engine::Sequence& AppearAsync(float duration);
    Engine::Sequence& DisappearAsync(float duration) { return Change(1, 0, duration, Engine::EaseKind::InBack); }
    Engine::Task<> AppearButtonsAsync() { return ScaleButtons(1, Engine::EaseKind::OutBack); }
    Engine::Task<> DisappearButtonsAsync() { return ScaleButtons(0, Engine::EaseKind::OutQuad); }
    void SetOriginValue();

protected:
    void OnEnabled() override { boardBg->SetAngle(lastBoardRotation); }
    void OnDisabled() override;

private:
    Engine::Sequence& Change(float from, float to, float duration, Engine::EaseKind ease);
    Engine::Task<> ScaleButtons(float scale, Engine::EaseKind ease);
    std::vector<Engine::Renderer*> ColorTargets() const;

    static inline float lastBoardRotation = 0; // a wheel appears as the last one stopped

    Engine::Weak<Engine::Node> titleHolder, spinRoot, boardBg;
    std::vector<Engine::Weak<DailySpinRewardDrawer>> drawers;
    std::vector<Engine::Weak<Engine::Image>> changeTargetImages;
    std::vector<Engine::Weak<Engine::Text>> changeTargetTexts;
    std::vector<Engine::Weak<Engine::Node>> buttonTransforms;
};

/*
 * Draws the wheel's rewards and moves the board: an endless idle turn, the spin to a chosen
 * sector, and the tweens by which the parts appear. Idle turn and spin both act on boardBg and
 * first call StopRotate(), which also notes the angle the spin starts from. The scale and fade
 * tweens share Id(), by which OnDisabled() kills them before it restores the resting look; in the
 * other order a running tween could overwrite it.
 */
#include "game/economy/daily_spin/DailySpinCircleBoard.h"

#include "engine/core/Random.h"
#include "engine/drawing/Fades.h"
#include "game/data/SimpleSound.h"
#include "game/Prelude.h"
#include "game/ui/buttons/ButtonTweener.h"
#include "game/ui/EffectHandler.h"

using Q7NPlatform::Diagnostics::Q7NResult, Q7NPlatform::Diagnostics::Q7NResultType;

REGISTER(DailySpinRewardDrawer)
REGISTER(DailySpinCircleBoard)

void DailySpinRewardDrawer::DrawReward(const DailySpinRewardInfo& info, float effectDelay)
{
    const RewardInfo& first = info.rewardInfos.at(0);
    SetRewardInfo(first);
    if (info.isSpecial) return;
    // Must come before the drawing, since it chooses the rewardCount text that DrawCountText()
    // fills.
    CustomInitialize(first, effectDelay);
    DrawReward(first, DrawFlag::None);
}

void DailySpinRewardDrawer::CustomInitialize(const RewardInfo& info, float effectDelay)
{
    using Type = DailySpinDrawInfo::DrawType;
    // Coins and hearts are told apart first, whatever their count. Of the rest, 3 hammers give
    // ManyBooster and 1 hammer gives None.
    const Type type = info.IsCoin() ? Type::Coin : info.IsHeart() ? Type::Heart : info.count >= 2 ? Type::ManyBooster : Type::None;
    for (const DailySpinDrawInfo& look : drawInfos)
    {
        const bool matches = look.drawType == type;
        if (matches) rewardCount = look.countText;
        for (const Weak<Node>& part : look.dynamicActiveObjects)
        {
            part->SetActive(matches);
            if (!matches || !look.useScaleUpEffect || effectDelay <= 0) continue;
            const auto sparkle = [part] { EffectHandler::CreateEffect("AppearIconSmall", part->Parent(), part->Position()); };
            part->SetScale(0);
            scaleUpTween = ScaleTo(*part, 1, 0.25f)
                               .SetDelay(effectDelay)
                               .OnStart(sparkle)
                               .OnEnd([part]
            {
                if (part) part->SetScale(1);
            });
        }
    }
}

void DailySpinRewardDrawer::DrawReward(const RewardInfo& info, DrawFlag)
{
    SetRewardInfo(info);
    DrawSprite(info);
    DrawCountText(info);
}

void DailySpinRewardDrawer::DrawSprite(const RewardInfo& info)
{
    if (rewardImage) rewardImage->SetSprite(GetSprite(info));
}

void DailySpinRewardDrawer::DrawCountText(const RewardInfo& info)
{
    if (rewardCount) rewardCount->SetText(info.count < 2 ? "" : info.Caption());
}

// ---- the wheel

Q7NResult<> DailySpinCircleBoard::DrawRewards(const DailySpinTable& dailySpinRewardInfos, bool showBadgeEffect)
{
    // Checked ahead of the loop, so a mismatch leaves the wheel as it was instead of half drawn.
    if (dailySpinRewardInfos.size() != drawers.size())
    {
        Q7NLogger::LogError("RewardInfos.Count is not equal drawers.Length ({0}, {1})", dailySpinRewardInfos.size(), drawers.size());
        return {Q7NResultType::Fail, ""};
    }
    // With the effect, the slots pop one after another at 0.25, 0.40, 0.55 s and so on; -1 turns
    // it off.
    for (size_t i = 0; i < drawers.size(); ++i)
        drawers[i]->DrawReward(dailySpinRewardInfos[i], showBadgeEffect ? 0.25f + 0.15f * float(i) : -1);
    return {};
}

void DailySpinCircleBoard::SetIdleRotate()
{
    StopRotate();
    RotateTo(*boardBg, 25, 1).SetRelative().SetEase(EaseKind::Linear).SetLoops(-1, LoopKind::Incremental);
}

void DailySpinCircleBoard::StopRotate()
{
    Tweens::KillTarget(*boardBg);
    // Brings an angle above -360 into the range from 0 to 360: -30 becomes 330, and 400 becomes
    // 40.
    lastBoardRotation = std::fmod(boardBg->Angle() + 360, 360.f);
}

Task<> DailySpinCircleBoard::Spin(int targetIndex)
{
    StopRotate();
    DisappearButtonsAsync().Start();
    SimpleSound::Play("spin");
    const int turns = Random::Range(3, 6);
    // A sector spans 45 degrees and the goal is its middle, give or take 20, so the stop keeps at
    // least 2.5 from the edges. Index 2, 4 turns and a scatter of 5 give 90 + 22.5 + 1440 + 5 =
    // 1557.5. The tween is relative, so a board at 330 turns by 1227.5 and rests at 117.5, between
    // 90 and 135.
    const float goal = 45 * float(targetIndex) + 22.5f + 360 * float(turns) + Random::Range(-20.f, 20.f);
    co_await RotateTo(*boardBg, goal - lastBoardRotation, 3).SetRelative().SetEase(EaseKind::OutQuad).Ended();
}

Sequence& DailySpinCircleBoard::AppearAsync(float duration)
{
    for (Renderer* target : ColorTargets()) target->SetColor({1, 1, 1, 0});
    AppearButtonsAsync().Start();
    return Change(0, 1, duration, EaseKind::OutBack);
}

Sequence& DailySpinCircleBoard::Change(float from, float to, float duration, EaseKind ease)
{
    // The from value applies to the scale only. Fades begin at the current alpha, which is why
    // AppearAsync() clears it first.
    Sequence& change = Sequence::Make();
    change.SetId(Id());
    for (const Weak<Node>& part : {titleHolder, spinRoot})
    {
        part->SetScale(from);
        change.Insert(0, ScaleTo(*part, to, duration).SetEase(ease));
    }
    for (Renderer* target : ColorTargets()) change.Insert(0, FadeTo(*target, to, duration));
    return change;
}

Task<> DailySpinCircleBoard::ScaleButtons(float scale, EaseKind ease)
{
    Sequence& pop = Sequence::Make();
    for (const Weak<Node>& button : buttonTransforms)
    {
        // The button's own tweener would compete for the same scale. Inactive buttons take the
        // final scale at once, ready for when they are shown.
        if (auto* tweener = button->Get<ButtonTweener>()) tweener->Kill();
        if (button->IsActive()) pop.Insert(0, ScaleTo(*button, scale, 0.25f).SetEase(ease));
        else button->SetScale(scale);
    }
    co_await pop.SetId(Id()).Ended();
}

std::vector<Renderer*> DailySpinCircleBoard::ColorTargets() const
{
    std::vector<Renderer*> targets;
    for (const Weak<Image>& image : changeTargetImages) targets.push_back(&*image);
    for (const Weak<Text>& text : changeTargetTexts) targets.push_back(&*text);
    return targets;
}

void DailySpinCircleBoard::OnDisabled()
{
    StopRotate();
    Tweens::Kill(Id());
    SetOriginValue();
}

void DailySpinCircleBoard::SetOriginValue()
{
    titleHolder->SetScale(1);
    spinRoot->SetScale(1);
    for (Renderer* target : ColorTargets()) target->SetColor({1, 1, 1, 1});
    for (const Weak<Node>& button : buttonTransforms) button->SetScale(1);
}

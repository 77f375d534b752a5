#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/data/RewardInfo.h"
#include "game/Prelude.h"

/// Shows one reward: its icon and caption, on a ribbon when it is unlimited. Any part may be missing from the template.
class RewardDrawer : public Component
{
    DESCRIBE(RewardDrawer, Component, rewardImage, rewardCount, unlimitedIcon, flare, glow, ignorePreset, normalRoot, infiniteBoosterPreset,
             ribbonBackImage, ribbonFrontImage, isUseRibbonWhenInfinity)

public:
    enum class DrawFlag {
        None = 0,
        WithoutText = 1,
        WithGlow = 2,
        WithFlare = 4,
        GlowAndFlare = 6,
        UseCustomScale = 8, // the icon keeps its scale
        TextBlue = 16,
        TextPurple = 32,
        UseCustomOutline = 64, // the caption keeps its outline, and the ribbon its colour
        TextBrown = 128,
        TextPink = 256,
        UsePreset = 1024,
        UsePresetInfiniteBooster = 3072
    };
    friend constexpr DrawFlag operator|(DrawFlag a, DrawFlag b) { return DrawFlag(int(a) | int(b)); }

    virtual void DrawReward(const RewardInfo& info, DrawFlag drawFlag = DrawFlag::None);
    void UpdateEffects(DrawFlag drawFlag);
    void SetSpriteForce(Ref<Sprite> sprite);
    void SetTextForce(std::string text);
    void SetFontSize(float size);
    bool IsUseRibbon(const RewardInfo& info) const { return info.IsInfiniteReadyBooster() && isUseRibbonWhenInfinity; }

    const RewardInfo& GetRewardInfo() const { return rewardInfo; } // the last that was drawn
    void SetRewardInfo(RewardInfo value) { rewardInfo = std::move(value); }

protected:
    virtual void DrawEffects();
    virtual void DrawSprite(const RewardInfo& info);
    virtual void DrawCountText(const RewardInfo& info);
    virtual Ref<Sprite> GetSprite(const RewardInfo& info);
    bool Has(DrawFlag flag) const { return (int(flags) & int(flag)) == int(flag); }

    Weak<Image> rewardImage, unlimitedIcon;
    Weak<Text> rewardCount;

private:
    bool TryDrawPreset();
    void SetRibbon(const RewardInfo& info);

    Weak<Node> flare, glow, normalRoot;
    Weak<RewardDrawer> infiniteBoosterPreset; // a child with the look for unlimited items
    Weak<Image> ribbonBackImage, ribbonFrontImage;
    bool ignorePreset = false, isUseRibbonWhenInfinity = true;

    RewardInfo rewardInfo;
    DrawFlag flags = DrawFlag::None;
};

/// A row of drawers, for a layout on the same node to place. It begins with its children and takes more from the pool.
class RewardDrawerHolder : public Component
{
    DESCRIBE(RewardDrawerHolder, Component, rewardDrawers)

public:
    /// The hidden ones too, after the others.
    const std::vector<Weak<RewardDrawer>>& GetDrawers();
    void SetDrawers(const RewardInfos& infos, float scaleRatio = 1, RewardDrawer::DrawFlag drawFlag = RewardDrawer::DrawFlag::None);

private:
    std::vector<Weak<RewardDrawer>> rewardDrawers;
};

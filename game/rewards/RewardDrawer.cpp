/*
 * Draws a reward as icon, caption and effects, or hands the whole job to a nested preset drawer
 * made for unlimited items. DrawReward stores the reward and flags first, because the steps after
 * it read the flags from the member. As the preset may be what is seen, later changes of text and
 * effects are passed on to it as well. RewardDrawerHolder keeps a row of drawers, grows it from a
 * pool when the rewards outnumber it and hides the surplus.
 */
#include "game/rewards/RewardDrawer.h"

#include "game/data/GlobalDrawSpriteData.h"
#include "game/Prelude.h"
#include "game/ui/themes/GlobalFontMaterialData.h"
#include "ui_framework/pools/Pool.h"

using Data::GlobalFontMaterialData;

REGISTER(RewardDrawer)
REGISTER(RewardDrawerHolder)

void RewardDrawer::DrawReward(const RewardInfo& info, DrawFlag drawFlag)
{
    rewardInfo = info;
    flags = IsUseRibbon(info) ? drawFlag | DrawFlag::UsePresetInfiniteBooster : drawFlag;
    if (TryDrawPreset()) return;
    // Each step is guarded on its own, so a failure in the icon still leaves the caption and the
    // effects drawn.
    Guard([&] { DrawSprite(info); });
    Guard([&] { DrawCountText(info); });
    Guard([&] { DrawEffects(); });
}

// True means that the preset has drawn everything and DrawReward must stop. False can still have
// changed the children: unless it left at the first test, they are all hidden and normalRoot alone
// is shown.
bool RewardDrawer::TryDrawPreset()
{
    if (ignorePreset || !normalRoot) return false;
    // Hiding all of them first lets a drawer change sides when it is reused, from an unlimited
    // item to a counted one or back.
    for (const Ref<Node>& child : GetNode().Children()) child->SetActive(false);
    // Has wants all bits of a flag. UsePresetInfiniteBooster is 3072, that is 2048 + 1024, so
    // UsePreset with its 1024 alone does not choose the preset.
    const bool isUsed = Has(DrawFlag::UsePresetInfiniteBooster) && !Has(DrawFlag::WithoutText) && infiniteBoosterPreset;
    if (isUsed)
    {
        infiniteBoosterPreset->GetNode().SetActive(true);
        // Removing 1024 turns 3072 into 2048, which no longer passes Has. The nested DrawReward
        // adds both bits again if its own IsUseRibbon holds; then its ignorePreset, or its lack of
        // a normalRoot or of a further preset, ends the nesting.
        infiniteBoosterPreset->DrawReward(rewardInfo, DrawFlag(int(flags) & ~int(DrawFlag::UsePreset)));
    }
    normalRoot->SetActive(!isUsed);
    return isUsed;
}

Ref<Sprite> RewardDrawer::GetSprite(const RewardInfo& info) { return GlobalDrawSpriteData::Get(info.itemId); }

void RewardDrawer::DrawSprite(const RewardInfo& info)
{
    if (!rewardImage) return;
    rewardImage->SetSprite(GetSprite(info));
    if (!Has(DrawFlag::UseCustomScale)) rewardImage->GetNode().SetScale(1);
}

void RewardDrawer::DrawCountText(const RewardInfo& info)
{
    if (!rewardCount) return;
    // Leaves before the icon and the ribbon below, which keep the state they had.
    if (Has(DrawFlag::WithoutText)) return rewardCount->SetText("");
    rewardCount->SetText(info.Caption());
    if (unlimitedIcon) unlimitedIcon->GetNode().SetActive(IsUseRibbon(info) && !info.IsHeart());
    if (Has(DrawFlag::UseCustomOutline)) return;
    if (IsUseRibbon(info) || ribbonBackImage) return SetRibbon(info); // who has one shows everything on it

    using Outline = GlobalFontMaterialData::Type;
    // The first match wins: TextBlue with TextPink, 16 + 256 = 272, gives blue. Without any colour
    // flag it is brown.
    rewardCount->SetStyle(GlobalFontMaterialData::Get(Has(DrawFlag::TextBlue)     ? Outline::BlueDeep
                                                      : Has(DrawFlag::TextBrown)  ? Outline::BrownDeep
                                                      : Has(DrawFlag::TextPurple) ? Outline::PurpleDeepOutLine
                                                      : Has(DrawFlag::TextPink)   ? Outline::PinkOutline
                                                                                  : Outline::BrownDeep));
}

// Needs rewardCount, which DrawCountText has tested before it calls this. Blue is for unlimited
// hearts; any other item, counted ones included, gets the red ribbon.
void RewardDrawer::SetRibbon(const RewardInfo& info)
{
    using Sprites = GlobalDrawSpriteData;
    using Outline = GlobalFontMaterialData::Type;
    const bool isBlue = info.itemId == ItemId::HeartInfinite;
    if (ribbonBackImage) ribbonBackImage->SetSprite(Sprites::Get(isBlue ? Sprites::RibbonBackBlue : Sprites::RibbonBackRed));
    if (ribbonFrontImage) ribbonFrontImage->SetSprite(Sprites::Get(isBlue ? Sprites::RibbonFrontBlue : Sprites::RibbonFrontRed));
    rewardCount->SetStyle(GlobalFontMaterialData::Get(isBlue ? Outline::BlueDeep : Outline::BlackOpacity));
}

void RewardDrawer::DrawEffects()
{
    if (flare) flare->SetActive(Has(DrawFlag::WithFlare));
    if (glow) glow->SetActive(Has(DrawFlag::WithGlow));
}

// Replaces all the flags but redraws just the effects; icon and caption stay as they were last
// drawn.
void RewardDrawer::UpdateEffects(DrawFlag drawFlag)
{
    flags = drawFlag;
    DrawEffects();
    if (infiniteBoosterPreset) infiniteBoosterPreset->UpdateEffects(drawFlag); // or the light behind it could not be put out
}

void RewardDrawer::SetSpriteForce(Ref<Sprite> sprite)
{
    if (rewardImage) rewardImage->SetSprite(std::move(sprite));
}

void RewardDrawer::SetTextForce(std::string text)
{
    // Must come before the line below, which moves the text away.
    if (infiniteBoosterPreset) infiniteBoosterPreset->SetTextForce(text); // which may be what is seen
    if (rewardCount) rewardCount->SetText(std::move(text));
}

void RewardDrawer::SetFontSize(float size)
{
    if (!rewardCount) return;
    // A size of exactly 10 is refused too, and the old one stays.
    if (size <= 10) return Q7NLogger::LogError("{0} is too small!", size);
    rewardCount->SetFontSize(size);
}

// ---- a row

const std::vector<Weak<RewardDrawer>>& RewardDrawerHolder::GetDrawers()
{
    // The children are collected while the list is empty; once it has entries, drawers added to
    // the node by others are not noticed.
    if (rewardDrawers.empty())
        for (const Ref<Node>& child : GetNode().Children())
            if (RewardDrawer* drawer = child->Get<RewardDrawer>()) rewardDrawers.emplace_back(drawer);
    return rewardDrawers;
}

void RewardDrawerHolder::SetDrawers(const RewardInfos& infos, float scaleRatio, RewardDrawer::DrawFlag drawFlag)
{
    // Asking through GetDrawers counts the children before the pool is used: with three children
    // and five rewards, two are taken. Without rewards it still collects them, so that they can be
    // hidden below.
    while (GetDrawers().size() < infos.size())
    {
        const Ptr<RewardDrawer> drawer = Q7NModule::VQPool::Pool::GetItem<RewardDrawer>("RewardDrawer", GetNode());
        if (!Assertion::Check(bool(drawer), "(SetDrawers) drawer is null!")) break;
        rewardDrawers.emplace_back(drawer);
    }
    // Surplus drawers stay in the list for a longer row later: three rewards after five leave
    // drawers 3 and 4 hidden.
    for (const Weak<RewardDrawer>& drawer : rewardDrawers) drawer->GetNode().SetActive(false);
    for (size_t i = 0; i < std::min(infos.size(), rewardDrawers.size()); ++i)
    {
        RewardDrawer& drawer = *rewardDrawers[i];
        drawer.GetNode().SetActive(true);
        drawer.GetNode().SetScale(scaleRatio);
        // The flag depends on the item alone, so a drawer with isUseRibbonWhenInfinity off can
        // still show its preset here.
        drawer.DrawReward(infos[i],
                          infos[i].IsInfiniteReadyBooster() ? drawFlag | RewardDrawer::DrawFlag::UsePresetInfiniteBooster : drawFlag);
    }
}

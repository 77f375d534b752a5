/*
 * Shows the gift's rewards in the places the template has laid out. Each drawer is bound to one
 * item id; OnWillEnter finds the drawer for each reward, and the drawer writes the amount.
 */
#include "game/lobby/welcome_back/WelcomeBackPopup.h"

#include "game/lobby/welcome_back/WelcomeBackHelper.h"
#include "game/Prelude.h"

REGISTER(WelcomeBackDrawer)
REGISTER(WelcomeBackPopup)

bool FromText(ItemSelector& item, std::string_view text)
{
    // The id is kept even when it is unknown; only the result tells the caller.
    item.id = text;
    return std::ranges::find(ItemKind::All(), text, &ItemKind::id) != ItemKind::All().end();
}

void WelcomeBackDrawer::DrawReward(const RewardInfo& info, DrawFlag)
{
    if (Assertion::Check(CanDraw(info),
                         fmt::format("(WelcomeBackDrawer.DrawReward) This drawer({}) cannot draw {}!", targetItemId.id, info.itemId)))
        DrawCountText(info);
}

void WelcomeBackDrawer::DrawCountText(const RewardInfo& info)
{
    // Moves read "+5" and other counts "1000"; the rest are durations, written with hours and
    // minutes.
    if (info.itemId == ItemId::WelcomeBackMove) rewardCount->SetText(fmt::format("+{0}", info.count));
    else if (info.type == RewardInfoType::COUNT) rewardCount->SetText(std::to_string(info.count));
    else rewardCount->SetText(DurationCaption(info.count, "h", "m"));
}

std::vector<WelcomeBackPopup::Sample> WelcomeBackPopup::Samples() const
{
    // 15 days give the large gift, whose six rewards need six drawers, as the small one does.
    return {Sample(WelcomeBackHelper::GetRewardInfos(TimeSpan::FromDays(15)))};
}

void WelcomeBackPopup::OnWillEnter()
{
    // The numbers must agree, or the popup closes before anything is drawn.
    if (Param().size() != rewardDrawers.size())
    {
        Q7NLogger::LogError("(WelcomeBackPopup.OnWillEnter) RewardCount is not match with RewardDrawers: {0} != {1}", Param().size(),
                            rewardDrawers.size());
        return PopupUtility::Close<WelcomeBackPopup>();
    }
    for (const RewardInfo& reward : Param())
    {
        // The first drawer with the reward's id takes it, so the order of the drawers in the
        // template does not matter.
        const auto drawer = std::ranges::find_if(rewardDrawers, [&](const auto& each) { return each->CanDraw(reward); });
        if (Assertion::Check(drawer != rewardDrawers.end(), "(WelcomeBackPopup.OnWillEnter) Cannot find " + reward.itemId + "'s drawer!"))
            (*drawer)->DrawReward(reward);
    }
}

/*
 * Runs a weekly event that counts red pieces. The hook decides which hits count, the ladder base
 * class takes it from MakeHook, and LadderOf gives the same two steps whatever the season.
 */
#pragma once

#include "game/events/common/LadderEvent.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/rules/definition/CustomColorIndex.h"

namespace
{

/// Red candies count.
class RedCandies final : public Custom::CollectingHook
{
public:
    RedCandies() : CollectingHook("Apples") {}
    bool Collects(Custom::GameStateIndex state, const Custom::Entity& hit) const override
    {
        // Hits in the bonus state are left out, so they fill no basket.
        return state != Custom::GameStateIndex::BONUS && Custom::IsPlainPiece(hit, Custom::CustomColorIndex::RED);
    }
    std::string EffectName() const override { return "ApplesCount"; }
};

/// From Monday to Friday two baskets want to be filled.
class Apples final : public LadderEvent
{
public:
    // 1 January 2024 was a Monday, so five open days in every seven run from Monday to Friday.
    // Another start date would move the weekdays.
    Apples() : LadderEvent("Apples", "event_apples", 12, Seasons::Every(DateTime(2024, 1, 1), TimeSpan::FromDays(7), TimeSpan::FromDays(5)))
    {}
    const RewardLadder& LadderOf(int season) const override { return baskets; }

private:
    Ref<Custom::CollectingHook> MakeHook() const override { return New<RedCandies>(); }

    const RewardLadder baskets{{{20, {RewardInfo::Coin(100)}}, {40, {RewardInfo::Hammer(1), RewardInfo::Rainbow(1)}}}};
    const ListEntry<decltype(SideBarController::Icons)> hasIcon{SideBarController::Icons, 0, [] { return "ApplesIcon"; }};
    const ListEntry<decltype(TabEvent::Widgets)> hasTile{TabEvent::Widgets, 0, [] { return "ApplesTile"; }};
};

}

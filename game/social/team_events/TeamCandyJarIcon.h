#pragma once

#include "engine/animation/Tween.h"
#include "engine/text/Text.h"
#include "game/lobby/side_bar/SideBarIcon.h"
#include "game/social/team_events/TeamCandyJarHelper.h"
#include "game/ui/CountBadge.h"

namespace Custom
{

/// The jar at the edge of the lobby. What the last levels have brought falls into it, and its badge counts the rewards that wait.
class TeamCandyJarIcon final : public TimedSideBarIcon
{
    DESCRIBE(TeamCandyJarIcon, TimedSideBarIcon, jar, candy, addedCandyCountText, badge, OnClick)

public:
    bool CanShow() const override { return TeamCandyJarHelper::CanShowIcon(); }
    bool CanShowLockIcon() const override { return TeamCandyJarHelper::CanShowLock(); }
    int UnlockLevel() const override { return TeamCandyJarHelper::UnlockLevel; }
    TimeSpan RemainTimeUntilEnd() const override { return TeamCandyJarHelper::ShownTime(); }
    Task<> RedrawAsync() override;
    Task<> ShowAddCandyAnim();
    void OnClick();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void DoEverySecond();

    Weak<Node> jar, candy;
    Weak<Text> addedCandyCountText;
    Weak<CountBadge> badge;
    AnimationSlot falling;
    Task<> leaving = Task<>::Done();
};

}

#pragma once

#include "engine/animation/Animation.h"
#include "game/events/common/EventViews.h"
#include "game/events/common/IconArrival.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/ui/CountBadge.h"
#include "game/ui/gauges/ProgressView.h"

/// The pass at the edge of the lobby: how near the next door is, and how many gifts wait. Coming back from a level, the player sees his new
/// keys jump in. One that fills the gauge has opened a door, and the icon says so until he looks or leaves the lobby.
class PassIcon final : public EventIcon
{
    DESCRIBE(PassIcon, EventIcon, gauge, bar, badge, badgeMotion, arrival, openSign)

public:
    bool CanShow() const override { return PassEvent::Instance().IsInLobby(); }
    bool CanShowLockIcon() const override { return false; }
    Task<> RedrawAsync() override;

    bool HasNews() const;
    Task<> ShowNews();

private:
    Task<> MoveNews();
    Task<> Fill(const IconProgress& progress, float duration);
    void ShowBadge(bool hasOpened);

    Weak<ProgressView> gauge;
    Weak<Q7NModule::ProgressiveUI::ProgressBar> bar; // in the gauge
    Weak<CountBadge> badge;
    Animator badgeMotion{"appear"};
    Weak<IconArrival> arrival; // of the keys
    Weak<Node> openSign;
    bool isMoving = false;
};

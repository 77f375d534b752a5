#pragma once

#include "engine/animation/Tween.h"
#include "game/events/hero_rush/HeroRush.h"
#include "game/lobby/side_bar/SideBarIcon.h"
#include "game/ui/time/TextTimer.h"

namespace Custom
{

/// At the edge of the lobby, with the player's place. After a win that place turns to the new one.
class HeroRushIcon final : public TimedSideBarIcon
{
    DESCRIBE(HeroRushIcon, TimedSideBarIcon, place, timer, prize, figure, OnClick)

public:
    /// After a first joining the finger points at the icon, which leads on. False when there is none to point at.
    static Engine::Task<bool> ShowTheWay();

    bool CanShow() const override { return rush.IsUnlocked() && rush.HasJoined(); }
    Engine::TimeSpan RemainTimeUntilEnd() const override { return rush.RemainTime(); }
    Engine::Task<> RedrawAsync() override;
    Engine::Task<> AnimateGain();
    void OnClick();

protected:
    void OnCreated() override;
    void OnDisabled() override { leap.Stop(true); }

private:
    void ShowPlace(int rank);

    HeroRush& rush = *HeroRush::Instance();
    Engine::Weak<Engine::Text> place;
    Engine::Weak<CountdownText> timer;
    Engine::Weak<Engine::Node> prize, figure;
    Engine::AnimationSlot leap;
    Engine::Task<> visit = Engine::Task<>::Done(); // what the last tap opened
    static inline int shownRank = 0;
};

}

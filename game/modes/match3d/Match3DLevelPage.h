/*
 * Declares the page that shows the road of levels; its short handlers leave the longer work to
 * tasks. Entering starts the greeting, and the escape key takes the same way back as OnClickBack.
 * None of these handlers waits for the task that it starts.
 */
#pragma once

#include "game/app/Page.h"
#include "game/events/common/LadderGauge.h"
#include "game/modes/match3d/LevelMapScrollView.h"
#include "game/ui/gauges/ProgressView.h"

namespace Custom
{

/// The road of the weekend's levels, and the chests on the way.
class Match3DLevelPage final : public Page<>
{
    DESCRIBE(Match3DLevelPage, CustomPageHandler, levelMap, progress, chests, level, playButton, levelButtonClearParticle, OnClickPlay,
             OnClickBack, OnClickLesson)

public:
    static constexpr std::string_view Music = "zozir_irid_main_bgm";

    void OnWillEnter() override;
    void OnDidEnter() override { Greet().Start(); }
    void OnWillLeave() override;
    // Whatever waits on a token of visit is told to stop once the switch begins, not only when the
    // page has gone.
    void OnSwitchBegins() override { visit.Cancel(); }
    void OnEscape() override { OnClickBack(); }
    std::vector<Sample> Samples() const override;

    void Refresh(int cleared); // as it was after so many levels

    void OnClickPlay();
    void OnClickBack() { GoBack().Start(); }
    void OnClickLesson();

private:
    void DrawChests(int cleared);
    void NameLevel(int cleared);
    Task<> Greet();
    Task<> Teach(Cancellation::Token here);
    Task<> ShowLevelClearAnimation();
    Task<> OpenChest(int step);
    Task<> GoBack();

    Cancellation visit;
    // Weak, so the page does not keep these parts alive.
    Weak<Match3D::LevelMapScrollView> levelMap;
    Weak<ProgressView> progress;
    std::vector<Weak<StepPrize>> chests;
    Weak<Text> level;
    Weak<Node> playButton;
    Weak<Particles> levelButtonClearParticle;
};

}

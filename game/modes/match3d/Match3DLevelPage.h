#pragma once

#include "engine/interface/Button.h"
#include "game/app/Page.h"
#include "game/events/common/LadderGauge.h"
#include "game/ui/gauges/ProgressView.h"

namespace Custom
{

/// A place in the box of the weekend: empty with its number, or with the sweet that was won there.
class SweetPlace final : public Component
{
    DESCRIBE(SweetPlace, Component, number, sweet, glow)

public:
    void Draw(int level, std::string_view icon, int cleared); // both counted from 0 in the episode
    void Fill(); // it has just been won

private:
    Weak<Text> number;
    Weak<Image> sweet;
    Weak<Node> glow; // where he is
};

/// The levels of the weekend as a box that fills with sweets, and the chests on the way.
class Match3DLevelPage final : public Page<>
{
    DESCRIBE(Match3DLevelPage, CustomPageHandler, box, progress, chests, ticks, level, playButton, OnClickPlay, OnClickBack, OnClickLesson)

public:
    void OnWillEnter() override;
    void OnDidEnter() override { Greet().Start(); }
    void OnWillLeave() override;
    void OnEscape() override { OnClickBack(); }
    std::vector<Sample> Samples() const override;

    void OnClickPlay();
    void OnClickBack() { GoBack().Start(); }
    void OnClickLesson();

private:
    void Draw(int cleared);
    Task<> Greet();
    Task<> ShowWin();
    Task<> GoBack();

    Weak<Node> box;
    Weak<ProgressView> progress;
    std::vector<Weak<StepPrize>> chests;
    std::vector<Weak<Node>> ticks; // over the chests that he has had
    Weak<Text> level;
    Weak<Node> playButton;
    std::vector<Weak<SweetPlace>> places;
    static inline int seen = -2; // cleared levels, when the page showed them last; at first none that a win could follow
};

}

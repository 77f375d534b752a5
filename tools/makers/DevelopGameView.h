#pragma once

#include "engine/drawing/Opacity.h"
#include "engine/text/Text.h"
#include "game/data/BoosterType.h"
#include "game/play/CustomPlayGameController.h"
#include "game/rules/cascading/NarrownessCalculator.h"
#include "tools/makers/BoardTricks.h"

namespace Custom
{

/// What goes on inside the level that a tester plays, when he asks for it, and what he can do to the board. It goes with
/// its level. Now and then a marshmallow sits beside it that had better not be touched.
class DevelopGameView : public Component
{
    DESCRIBE(DevelopGameView, Component, opacity, play, board, boosterText, skill, OnClickShow, OnClickBooster, CreateBooster, ShowTargets,
             TimeFlyers, ShowEasterEgg)

public:
    static void ShowFor(CustomPlayGameController& controller);
    static void ShowOrHide(); // of the level at hand
    void OnClickShow();
    void OnClickBooster(); // the next kind
    void CreateBooster(); // of the chosen kind
    void ShowTargets(BoardTricks::Load load);
    void TimeFlyers();
    void ShowEasterEgg();

protected:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void Initialize(CustomPlayGameController& played);
    void ShowBoosterName();
    std::string PlayFigures() const;
    std::string BoardFigures() const;
    std::string Uses() const;

    static inline Weak<DevelopGameView> shown;
    static inline bool isOn = false; // from level to level
    static inline float urfAppearProbability = 0.1f; // of the marshmallow in the next level

    Weak<Opacity> opacity;
    Weak<Text> play, board, boosterText;
    Weak<Node> skill;
    Weak<CustomPlayGameController> controller;
    Ref<NarrownessCalculator> narrownessCalculator;
    std::string narrowness; // takes a walk over the board, so it is measured once a second
    double startTime = 0, nextMeasure = 0;
    int shufflesBefore = 0; // in a level that goes on after an interruption
    size_t boosterIndex = 0;
};

}

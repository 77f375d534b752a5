#pragma once

#include "engine/drawing/Opacity.h"
#include "engine/text/Text.h"
#include "game/data/BoosterType.h"
#include "game/play/CustomPlayGameController.h"
#include "game/rules/cascading/NarrownessCalculator.h"

namespace Custom
{

/// What goes on inside the level that a tester plays, over the board, when he asks for it. It goes with its level.
class DevelopGameView : public Component
{
    DESCRIBE(DevelopGameView, Component, opacity, figures, OnClickShow)

public:
    static void ShowFor(CustomPlayGameController& controller);
    void OnClickShow();

protected:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void Initialize(CustomPlayGameController& played);
    std::string Figures() const;
    std::string Uses() const;

    static inline Weak<DevelopGameView> shown;
    static inline bool isOn = false; // from level to level

    Weak<Opacity> opacity;
    Weak<Text> figures;
    Weak<CustomPlayGameController> controller;
    Ref<NarrownessCalculator> narrownessCalculator;
    std::map<std::string_view, int> itemUseCount; // of boosters on the board
    std::string narrowness; // takes a walk over the board, so it is measured once a second
    double startTime = 0, nextMeasure = 0;
};

}

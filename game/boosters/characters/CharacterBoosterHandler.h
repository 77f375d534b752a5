#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Opacity.h"
#include "engine/drawing/SortingGroup.h"
#include "game/boosters/characters/CharacterAnimationHandler.h"
#include "game/boosters/characters/CharacterBoosterData.h"
#include "game/Prelude.h"
#include "game/ui/GaugeWithText.h"
#include "match3/model/BoosterGlobalSetting.h"

namespace Custom
{

/// The character beside the board, with the gauge of the pieces that he collects. It only shows: what he does and when is decided by the
/// boosters' rules. Its node is hidden until one of the loads.
class CharacterBoosterHandler : public Component
{
    DESCRIBE(CharacterBoosterHandler, Component, gaugeRoot, gauge, characterRoot, missionGoalPos, touchAreaCanvas, targetBlockIcon,
             gaugeRootCanvas, characterSortingGroup, blackScreen, subRootLeft, subRootRight, OnClickCharacter)

public:
    using AnimationType = CharacterAnimationHandler::AnimationType;

    void LoadDefault(); // a character without a gauge
    void LoadBySetting(const BoosterGlobalSetting& setting, int remainCount, int maxGoal);

    void UpdateGauge(int remainCount, bool instant);
    Task<> AnimateUseBooster();
    void SetAnimation(AnimationType type);

    // ---- a cleared level: he cheers where he stands, or comes to the middle, dances with two friends, and goes back
    Task<> AnimateCheer();
    void SetCharacterFront();
    Task<> AnimateClear();
    void SetCharacterOrigin();

    // ---- a lesson about him lifts him over everything
    void OnStartTutorial();
    void OnEndTutorial();

    Ptr<Node> GetMissionGoalTransform() const { return missionGoalPos; } // where collected pieces fly to
    Ptr<Node> GetThrowStartTransform() const; // null without a character

protected:
    void OnDisabled() override;

private:
    void InitializeCanvas();
    void LoadCharacter(CharacterIndex index);
    void LoadSubCharacters();
    void ReturnCharacter();
    void ReturnSubCharacters();
    void OnGainGauge();
    void OnClickCharacter() {}

    Weak<Node> gaugeRoot, characterRoot, missionGoalPos, subRootLeft, subRootRight;
    Weak<GaugeWithText> gauge;
    Weak<Canvas> touchAreaCanvas, gaugeRootCanvas;
    Weak<Image> targetBlockIcon;
    Weak<SortingGroup> characterSortingGroup;
    Weak<Opacity> blackScreen;

    Weak<CharacterAnimationHandler> characterHandler;
    std::vector<Weak<CharacterAnimationHandler>> subCharacterHandlers;
    CharacterIndex character{0};
    AnimationSlot iconPop, fade, walk;
    int maxGauge = 0, characterOrder = 10, gaugeOrder = 20; // the orders that a lesson gives back
    bool isActivated = false;
};

}

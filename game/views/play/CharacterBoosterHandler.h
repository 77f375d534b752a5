#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Opacity.h"
#include "engine/drawing/SortingGroup.h"
#include "game/Prelude.h"
#include "game/ui/GaugeWithText.h"
#include "match3/model/BoosterGlobalSetting.h"

namespace Custom
{

enum class CharacterAnimation { None, Idle, Ready, Booster, Last5Move, Count, Fail, Clear, Special, Appear, ClearSub };

/// On a character's figure, which comes from the pool.
class ICharacterFigure
{
public:
    virtual void SetAnimation(CharacterAnimation type) = 0;
    virtual Task<> AnimateThrowBooster() = 0; // ends when the booster leaves his hand
    virtual Ptr<Node> GetThrowStartTransform() const = 0;

protected:
    ~ICharacterFigure() = default;
};

/// The character beside the board, with the gauge of the pieces that he collects. It only shows: what he does and when is decided by the
/// boosters' rules. Its node is hidden until one of
/// the loads.
class CharacterBoosterHandler : public Component
{
    DESCRIBE(CharacterBoosterHandler, Component, gaugeRoot, gauge, characterRoot, missionGoalPos, touchAreaCanvas, targetBlockIcon,
             gaugeRootCanvas, characterSortingGroup, blackScreen, OnClickCharacter)

public:
    void LoadDefault(); // a character without a gauge
    void LoadBySetting(const BoosterGlobalSetting& setting, int remainCount, int maxGoal);

    void UpdateGauge(int remainCount, bool instant);
    Task<> AnimateUseBooster();
    void SetAnimation(CharacterAnimation type);

    // ---- a cleared level: he comes forward, dances, and goes back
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
    void LoadCharacter(std::string_view figureName);
    void ReturnCharacter();
    void OnGainGauge();
    void OnClickCharacter() {}
    ICharacterFigure* Figure() const { return figure ? dynamic_cast<ICharacterFigure*>(figure.Get()) : nullptr; }

    Weak<Node> gaugeRoot, characterRoot, missionGoalPos;
    Weak<GaugeWithText> gauge;
    Weak<Canvas> touchAreaCanvas, gaugeRootCanvas;
    Weak<Image> targetBlockIcon;
    Weak<SortingGroup> characterSortingGroup;
    Weak<Opacity> blackScreen;

    Weak<Component> figure;
    AnimationSlot iconPop, fade;
    int maxGauge = 0, characterOrder = 10, gaugeOrder = 20; // the orders that a lesson gives back
    bool isActivated = false;
};

}

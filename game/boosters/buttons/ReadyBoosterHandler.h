#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Particles.h"
#include "engine/drawing/SortingGroup.h"
#include "game/boosters/buttons/BoosterHandler.h"
#include "game/ui/time/TextTimer.h"

/// Lets the player choose a booster that the coming level begins with.
class ReadyBoosterHandler : public BoosterHandler
{
    DESCRIBE(ReadyBoosterHandler, BoosterHandler, infiniteTimer, readyNormalBackground, readySelectedBackground, readyLockedBackground,
             gainParticle, lightAround, freeRoot, particleGroups, frontParticleCanvases)

public:
    enum class DRAW_TYPE { NONE = -1, AVAILABLE_COUNT, AVAILABLE_PLUS, SELECTED, LOCKED, INFINITE };
    DRAW_TYPE Status() const { return status; }

    void OnClickBooster() override;
    void ActivateAroundParticle(bool setActive) override { lightAround->SetActive(setActive); }
    void SetOverrideElements(Engine::SortingLayer layer, int order);
    void OnEndTutorial();

    static std::string InfiniteTimeText(Engine::TimeSpan remaining);

protected:
    void OnCreated() override;
    void UpdateBoosterStatus() override;
    void UpdateBoosterSelection() override;
    void Select() override;

private:
    bool IsBoosterSelected() const;
    DRAW_TYPE CurrentStatus() const;

    Engine::Weak<CountdownText> infiniteTimer;
    Engine::Ref<Engine::Sprite> readyNormalBackground, readySelectedBackground, readyLockedBackground;
    Engine::Weak<Engine::Particles> gainParticle;
    Engine::Weak<Engine::Node> lightAround, freeRoot;
    std::vector<Engine::Weak<Engine::SortingGroup>> particleGroups;
    std::vector<Engine::Weak<Engine::Canvas>> frontParticleCanvases;

    DRAW_TYPE status = DRAW_TYPE::NONE;
};

/*
 * Extends the common booster button with a stored status, a countdown for unlimited time and
 * effects that can be lifted to another layer. The selection is not kept here but asked from
 * BoosterHelper, so the stored status is a snapshot from the last UpdateBoosterStatus.
 */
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
    // Each value but NONE stands for one look of the button; AVAILABLE_COUNT also covers a free
    // booster with a count of 0, which is shown through freeRoot.
    enum class DRAW_TYPE { NONE = -1, AVAILABLE_COUNT, AVAILABLE_PLUS, SELECTED, LOCKED, INFINITE };
    DRAW_TYPE Status() const { return status; }

    void OnClickBooster() override;
    void ActivateAroundParticle(bool setActive) override { lightAround->SetActive(setActive); }
    void SetOverrideElements(SortingLayer layer, int order);
    void OnEndTutorial();

    static std::string InfiniteTimeText(TimeSpan remaining);

protected:
    void OnCreated() override;
    void UpdateBoosterStatus() override;
    void UpdateBoosterSelection() override;
    void Select() override;

private:
    bool IsBoosterSelected() const;
    DRAW_TYPE CurrentStatus() const;

    Weak<CountdownText> infiniteTimer;
    Ref<Sprite> readyNormalBackground, readySelectedBackground, readyLockedBackground;
    Weak<Particles> gainParticle;
    Weak<Node> lightAround, freeRoot;
    std::vector<Weak<SortingGroup>> particleGroups;
    std::vector<Weak<Engine::Canvas>> frontParticleCanvases;

    // Stays NONE until UpdateBoosterStatus first finds the wallet item, since it returns early
    // without one.
    DRAW_TYPE status = DRAW_TYPE::NONE;
};

#pragma once

#include "game/boosters/buttons/BoosterHandler.h"

/// The booster buttons of one screen: those that its template names, or else all below it.
class BoosterHolder : public Component
{
    DESCRIBE(BoosterHolder, Component, boosterArray)

public:
    void InitializeBoosters(int forLevel);
    void ActivateAroundParticle(bool setActive);
    void SetOverrideElementsLayer(SortingLayer layer, int order); // of the ready buttons' effects

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool IsBeforeLevel() const; // they are chosen, and not used at once

    int levelIndex = 0;
    std::vector<Weak<BoosterHandler>> boosterArray;
};

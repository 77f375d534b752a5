/*
 * Sets up the booster buttons of a screen for one level and passes effects on to them.
 * InitializeBoosters remembers the level, so that newly added unlimited time can run the same
 * setup again. Screens with a ready button count as being before a level, and only there are
 * unlimited boosters chosen automatically.
 */
#include "game/boosters/buttons/BoosterHolder.h"

#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/ReadyBoosterHandler.h"
#include "game/Prelude.h"

REGISTER(BoosterHolder)

static ReadyBoosterHandler* AsReadyButton(const Weak<BoosterHandler>& button)
{
    return dynamic_cast<ReadyBoosterHandler*>(button.IfAlive());
}

/// What is bought or given above the start window begins there, and the level with it.
void BoosterHolder::OnEnabled()
{
    BoosterHelper::OnAddedInfiniteTime.Add(*this, [this]
    {
        if (IsBeforeLevel()) InitializeBoosters(levelIndex);
    });
}

void BoosterHolder::OnDisabled() { BoosterHelper::OnAddedInfiniteTime.Remove(*this); }

// An empty list gives false, so added time does nothing before the buttons have been collected.
bool BoosterHolder::IsBeforeLevel() const { return std::ranges::any_of(boosterArray, AsReadyButton); }

void BoosterHolder::InitializeBoosters(int forLevel)
{
    levelIndex = forLevel;
    if (boosterArray.empty())
        for (BoosterHandler* button : GetNode().GetAllBelow<BoosterHandler>(true)) boosterArray.emplace_back(button);
    if (!Assertion::Check(!boosterArray.empty(), "(InitializeBoosters) boosterArray is null!")) return;

    // Unlimited boosters are chosen before the buttons are set up, so that InitBooster draws them
    // as selected.
    if (IsBeforeLevel()) BoosterHelper::TrySelectInfiniteBooster();
    for (const Weak<BoosterHandler>& button : boosterArray) Guard([&] { button->InitBooster(levelIndex); });
}

void BoosterHolder::ActivateAroundParticle(bool setActive)
{
    for (const Weak<BoosterHandler>& button : boosterArray) button->ActivateAroundParticle(setActive);
}

void BoosterHolder::SetOverrideElementsLayer(SortingLayer layer, int order)
{
    for (const Weak<BoosterHandler>& button : boosterArray)
        if (ReadyBoosterHandler* ready = AsReadyButton(button)) ready->SetOverrideElements(layer, order);
}

#include "game/boosters/buttons/BoosterHolder.h"

#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/ReadyBoosterHandler.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"

REGISTER(BoosterHolder)

static ReadyBoosterHandler* AsReadyButton(const Weak<BoosterHandler>& button)
{
    return dynamic_cast<ReadyBoosterHandler*>(button.IfAlive());
}

/// What is bought above the start window may have brought some for a time.
void BoosterHolder::OnEnabled()
{
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string&)
    {
        if (IsBeforeLevel()) InitializeBoosters(levelIndex);
    });
}

void BoosterHolder::OnDisabled() { StoreSystem::onShopItemStatusChanged.Remove(*this); }

bool BoosterHolder::IsBeforeLevel() const { return std::ranges::any_of(boosterArray, AsReadyButton); }

void BoosterHolder::InitializeBoosters(int forLevel)
{
    levelIndex = forLevel;
    if (boosterArray.empty())
        for (BoosterHandler* button : GetNode().GetAllBelow<BoosterHandler>(true)) boosterArray.emplace_back(button);
    if (!Assertion::Check(!boosterArray.empty(), "(InitializeBoosters) boosterArray is null!")) return;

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

/*
 * Takes a figure from the pool when enabled and gives it back when disabled, so figure is set at
 * most between those two calls.
 */
#include "game/boosters/characters/LevelFriend.h"

#include "engine/animation/Animation.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

REGISTER(LevelFriend)

void LevelFriend::OnEnabled()
{
    figure = Q7NModule::VQPool::Pool::GetItem(
        CharacterBoosterTypeConvertExtension::GetTemplateName("Marshmallow", CharacterBoosterHelper::Companion()), GetNode());
    if (!figure) return;
    // A pooled figure may come back with the placement of its last use.
    figure->SetLocalPosition({});
    figure->SetScale(1);
    figure->Get<Animation>()->Play(mood);
}

void LevelFriend::OnDisabled()
{
    // Clearing figure first keeps a second call from returning the same node twice.
    if (const Weak<Node> leaving = std::exchange(figure, nullptr)) Q7NModule::VQPool::Pool::AbandonImmediate(leaving);
}

/*
 * Shows the companion as a figure borrowed from the pool and drives his gauge, his animations and
 * the dance after a win. Both loads give back the old figure before taking a new one;
 * LoadBySetting also turns on isActivated, without which the gauge and throw methods return at
 * once. The dance needs its calls in order: SetCharacterFront brings the helpers, AnimateClear
 * animates them, SetCharacterOrigin gives them back. The slots iconPop, fade and walk hold running
 * animations so that the clean-up can stop them.
 */
#include "game/boosters/characters/CharacterBoosterHandler.h"

#include "engine/drawing/Fades.h"
#include "game/data/SimpleSound.h"
#include "game/levels/Trophies.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(CharacterBoosterHandler)

static constexpr int LessonOrder = 30000;

// ---- who stands there

void CharacterBoosterHandler::OnDisabled()
{
    // The figures belong to the pool, so they go back once this is disabled. ReturnCharacter stops
    // fade and walk on its way, but not iconPop.
    iconPop.Stop();
    ReturnCharacter();
}

void CharacterBoosterHandler::InitializeCanvas()
{
    GetNode().SetActive(true);
    if (blackScreen) blackScreen->GetNode().SetActive(false);
    if (gaugeRootCanvas) gaugeRootCanvas->SetSortingLayer(SortingLayer::Canvas);
    if (touchAreaCanvas) touchAreaCanvas->SetSortingLayer(SortingLayer::Front);
    if (characterSortingGroup) characterSortingGroup->SetSortingLayer(SortingLayer::Canvas);
}

void CharacterBoosterHandler::LoadDefault()
{
    InitializeCanvas();
    gaugeRoot->SetActive(false);
    isActivated = false;
    LoadCharacter(CharacterIndex(0));
}

void CharacterBoosterHandler::LoadBySetting(const BoosterGlobalSetting& setting, int remainCount, int maxGoal)
{
    const std::string_view icon = CharacterBoosterTypeConvertExtension::GetCollectedSprite(setting.parameter.index);
    // An index without a sprite, such as -1, has no pieces to collect, so the first character
    // comes without a gauge.
    if (icon.empty()) return LoadDefault();
    InitializeCanvas();
    gaugeRoot->SetActive(true);
    targetBlockIcon->SetSprite(icon == "block_y" && YellowIsTrophies() ? "block_trophy" : icon);
    LoadCharacter(setting.parameter.index);
    maxGauge = maxGoal;
    // UpdateGauge returns early unless isActivated is set, and it computes with maxGauge, so both
    // must be in place before the call below.
    isActivated = true;
    UpdateGauge(remainCount, false);
}

static Ptr<CharacterAnimationHandler> TakeFigure(CharacterIndex index, Node& root)
{
    const auto figure =
        Pool::GetItem<CharacterAnimationHandler>(CharacterBoosterTypeConvertExtension::GetTemplateName("Marshmallow", index), root);
    if (!figure) return nullptr;
    // Position and scale are set anew, so the figure stands at its root in natural size whatever
    // its last use left behind.
    figure->GetNode().SetLocalPosition({});
    figure->GetNode().SetScale(1);
    return figure;
}

void CharacterBoosterHandler::LoadCharacter(CharacterIndex index)
{
    ReturnCharacter();
    character = index;
    characterHandler = TakeFigure(index, *characterRoot);
}

/// The first two who are not he.
void CharacterBoosterHandler::LoadSubCharacters()
{
    ReturnSubCharacters();
    int helper = 0;
    for (const Weak<Node>& root : {subRootLeft, subRootRight})
    {
        // One skip is enough, because the helper number only rises: beside character 1 come 0 and
        // 2, beside 0 come 1 and 2, beside 2 come 0 and 1. A figure that the pool cannot give
        // leaves an empty entry, which later loops pass over.
        if (helper == character.Value) ++helper;
        subCharacterHandlers.emplace_back(TakeFigure(CharacterIndex(helper++), *root));
    }
}

void CharacterBoosterHandler::ReturnCharacter()
{
    fade.Stop();
    ReturnSubCharacters();
    // The field is emptied before the node goes to the pool, so a second call finds nothing to
    // give back.
    if (const Ptr<CharacterAnimationHandler> leaving = std::exchange(characterHandler, nullptr)) Pool::AbandonImmediate(leaving->GetNode());
}

/// The dance is over.
void CharacterBoosterHandler::ReturnSubCharacters()
{
    // Stopped before the reset below, or the running jump would move and scale the stage again
    // afterwards.
    walk.Stop();
    if (characterSortingGroup && characterSortingGroup->HasNode())
    {
        characterSortingGroup->GetNode().SetLocalPosition({});
        characterSortingGroup->GetNode().SetScale(1);
    }
    for (const Weak<CharacterAnimationHandler>& leaving : std::exchange(subCharacterHandlers, {}))
        if (leaving) Pool::AbandonImmediate(leaving->GetNode());
}

Ptr<Node> CharacterBoosterHandler::GetThrowStartTransform() const
{
    return characterHandler ? characterHandler->GetThrowStartTransform() : nullptr;
}

void CharacterBoosterHandler::SetAnimation(AnimationType type)
{
    if (characterHandler) characterHandler->SetAnimation(type);
}

// ---- the gauge

void CharacterBoosterHandler::UpdateGauge(int remainCount, bool instant)
{
    if (!isActivated) return;
    // The rules count down while the gauge counts up: with a goal of 20 and 15 pieces left, it
    // shows 5.
    const int value = maxGauge - remainCount;
    // Compared before the gauge takes the new value. When a throw resets the mission the value
    // falls, and the icon stays still.
    if (gauge->PrevValue() < value) OnGainGauge();
    gauge->UpdateGauge(value, maxGauge, false, instant ? 0 : 0.25f).Start();
}

void CharacterBoosterHandler::OnGainGauge()
{
    constexpr float Small = 0.65f, Resting = 0.7f;
    // An earlier pop must end first, or it would go on scaling the icon from its old course.
    iconPop.Stop();
    Node& icon = targetBlockIcon->GetNode();
    icon.SetScale(Small);
    iconPop = ScaleTo(icon, Resting, 0.35f)
                  .SetEase({EaseKind::OutBack, 15})
                  .OnEnd([icon = Weak<Node>(&icon)]
    {
        if (icon) icon->SetScale(Resting);
    });
}

Task<> CharacterBoosterHandler::AnimateUseBooster()
{
    if (!isActivated) co_return;
    // The sound waits for the throw to finish; without a figure it plays at once.
    if (characterHandler) co_await characterHandler->AnimateThrowBooster();
    SimpleSound::Play("add_CHbooster");
}

// ---- in front of everything

void CharacterBoosterHandler::SetCharacterFront()
{
    // Must come before the walk starts: it first calls ReturnSubCharacters, which stops walk and
    // puts the stage back to its origin.
    LoadSubCharacters();
    if (characterSortingGroup)
    {
        characterSortingGroup->SetSortingLayer(SortingLayer::Front);
        Node& stage = characterSortingGroup->GetNode();
        walk = Sequence::Make().Append(JumpTo(stage, {0, -220, 0}, 160, 0.45f)).Join(ScaleTo(stage, 2.1f, 0.45f)).SetTarget(stage);
    }
    if (!blackScreen) return;
    blackScreen->GetNode().SetActive(true);
    blackScreen->SetAlpha(0);
    fade = FadeTo(*blackScreen, 0.8f, 0.25f);
}

Task<> CharacterBoosterHandler::AnimateCheer()
{
    SetAnimation(AnimationType::ClearSub);
    // A fixed wait, not tied to the real length of the animation.
    co_await Frame.Delay(0.7, WhileEnabled());
}

Task<> CharacterBoosterHandler::AnimateClear()
{
    SetAnimation(AnimationType::Clear);
    for (const Weak<CharacterAnimationHandler>& helper : subCharacterHandlers)
        if (helper) helper->SetAnimation(AnimationType::ClearSub);
    co_await Frame.Delay(2.7, WhileEnabled());
}

void CharacterBoosterHandler::SetCharacterOrigin()
{
    // This sets the stage back in one step; there is no walk home. Only the black screen takes its
    // time, and it is switched off once it is fully faded.
    ReturnSubCharacters();
    if (characterSortingGroup) characterSortingGroup->SetSortingLayer(SortingLayer::Canvas);
    if (blackScreen)
        fade = FadeTo(*blackScreen, 0, 0.25f)
                   .OnComplete([screen = blackScreen]
        {
            if (screen) screen->GetNode().SetActive(false);
        });
}

void CharacterBoosterHandler::OnStartTutorial()
{
    if (characterSortingGroup)
    {
        // Remembered for OnEndTutorial, which restores the orders but always returns to the Canvas
        // layer.
        characterOrder = characterSortingGroup->SortingOrder();
        characterSortingGroup->SetSorting(SortingLayer::Front, LessonOrder);
    }
    if (!gaugeRootCanvas) return;
    gaugeOrder = gaugeRootCanvas->SortingOrder();
    gaugeRootCanvas->SetSorting(SortingLayer::Front, LessonOrder);
}

void CharacterBoosterHandler::OnEndTutorial()
{
    if (characterSortingGroup) characterSortingGroup->SetSorting(SortingLayer::Canvas, characterOrder);
    if (gaugeRootCanvas) gaugeRootCanvas->SetSorting(SortingLayer::Canvas, gaugeOrder);
}

}

/*
 * Stands a pooled character figure beside the board, keeps its gauge and target icon in step with
 * what is left to collect, and moves it between sorting layers when it has to stand out. A load
 * comes first: both loads set the canvases and take a figure, but only LoadBySetting sets maxGauge
 * and isActivated, without which gauge updates and throws do nothing. SetCharacterFront and
 * SetCharacterOrigin share the fade slot; the two tutorial calls share the remembered orders.
 */
#include "game/views/play/CharacterBoosterHandler.h"

#include "engine/drawing/Opacity.h"
#include "game/data/SimpleSound.h"
#include "game/views/pieces/ViewServices.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(CharacterBoosterHandler)

struct Look
{
    std::string_view icon, figure;
};
// The setting's index picks the row, so the order is part of the data: 1 gives block_y and
// MarshmallowYellow. Row 0 also serves as the default figure.
static constexpr Look Looks[] = {{"block_r", "MarshmallowRed"},
                                 {"block_y", "MarshmallowYellow"},
                                 {"block_b", "MarshmallowBlue"},
                                 {"block_g", "MarshmallowGreen"},
                                 {"img_item_rainbowlinebreaker", "MarshmallowRainbow"}};
static constexpr int LessonOrder = 30000;

// ---- who stands there

void CharacterBoosterHandler::OnDisabled()
{
    iconPop.Stop();
    fade.Stop();
    // After this there is no figure until the next load, and calls that go through Figure() do
    // nothing.
    ReturnCharacter();
}

void CharacterBoosterHandler::InitializeCanvas()
{
    GetNode().SetActive(true);
    if (blackScreen) blackScreen->GetNode().SetActive(false);
    for (const Weak<Canvas>& canvas : {gaugeRootCanvas, touchAreaCanvas})
        if (canvas) canvas->SetSortingLayer(SortingLayer::Canvas);
    // Has to follow the loop, which has just put this canvas on the lower layer with the other
    // one.
    if (touchAreaCanvas) touchAreaCanvas->SetSortingLayer(SortingLayer::Front);
    if (characterSortingGroup) characterSortingGroup->SetSortingLayer(SortingLayer::Canvas);
}

void CharacterBoosterHandler::LoadDefault()
{
    InitializeCanvas();
    gaugeRoot->SetActive(false);
    LoadCharacter(Looks[0].figure);
}

void CharacterBoosterHandler::LoadBySetting(const BoosterGlobalSetting& setting, int remainCount, int maxGoal)
{
    // The cast makes a negative index huge, so the one comparison sends -1 as well as 5 to the
    // default.
    const auto index = size_t(setting.parameter.index.Value);
    if (index >= std::size(Looks)) return LoadDefault();
    InitializeCanvas();
    gaugeRoot->SetActive(true);
    const std::string_view icon = Looks[index].icon;
    targetBlockIcon->SetSprite(icon == "block_y" && ViewServices::HasTrophies() ? "block_trophy" : icon);
    LoadCharacter(Looks[index].figure);
    // Both fields are needed before UpdateGauge, which returns at once while isActivated is false
    // and counts from maxGauge.
    maxGauge = maxGoal;
    isActivated = true;
    UpdateGauge(remainCount, false);
}

void CharacterBoosterHandler::LoadCharacter(std::string_view figureName)
{
    // The old figure goes back first, so there is at most one. If the pool then has none to give,
    // the place stays empty.
    ReturnCharacter();
    const Ptr<Node> made = Pool::GetItem(figureName, *characterRoot);
    if (!made) return;
    made->SetLocalPosition({});
    made->SetScale(1);
    figure = dynamic_cast<Component*>(made->Get<ICharacterFigure>());
}

void CharacterBoosterHandler::ReturnCharacter()
{
    // The field is emptied before the node is given back, so a second call finds nothing to
    // return.
    if (const Ptr<Component> leaving = std::exchange(figure, nullptr)) Pool::AbandonImmediate(leaving->GetNode());
}

Ptr<Node> CharacterBoosterHandler::GetThrowStartTransform() const { return Figure() ? Figure()->GetThrowStartTransform() : nullptr; }
void CharacterBoosterHandler::SetAnimation(CharacterAnimation type)
{
    if (Figure()) Figure()->SetAnimation(type);
}

// ---- the gauge

void CharacterBoosterHandler::UpdateGauge(int remainCount, bool instant)
{
    if (!isActivated) return;
    // The gauge fills with what is collected: of 20 with 15 remaining it shows 5. The icon pops
    // only when that number grows.
    const int value = maxGauge - remainCount;
    if (gauge->PrevValue() < value) OnGainGauge();
    gauge->UpdateGauge(value, maxGauge, false, instant ? 0 : 0.25f).Start();
}

void CharacterBoosterHandler::OnGainGauge()
{
    constexpr float Small = 0.65f, Resting = 0.7f;
    // Stop the old pop before shrinking the icon: its end handler sets the resting scale and must
    // not undo the smaller one.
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
    if (Figure()) co_await Figure()->AnimateThrowBooster();
    // Follows the throw, or comes at once when there is no figure.
    SimpleSound::Play("add_CHbooster");
}

// ---- in front of everything

static Tween& FadeTo(Opacity& screen, float alpha)
{
    const auto set = [&screen](const float& value) { screen.SetAlpha(value); };
    return TweenTo<float>(screen, [&screen] { return screen.Alpha(); }, set, alpha, 0.25f);
}

void CharacterBoosterHandler::SetCharacterFront()
{
    if (characterSortingGroup) characterSortingGroup->SetSortingLayer(SortingLayer::Front);
    if (!blackScreen) return;
    blackScreen->GetNode().SetActive(true);
    blackScreen->SetAlpha(0);
    fade = FadeTo(*blackScreen, 0.8f);
}

Task<> CharacterBoosterHandler::AnimateClear()
{
    SetAnimation(CharacterAnimation::Clear);
    // A fixed time, not the end of the animation, so a longer dance needs a longer wait here.
    co_await Frame.Delay(2.7, WhileEnabled());
}

void CharacterBoosterHandler::SetCharacterOrigin()
{
    if (characterSortingGroup) characterSortingGroup->SetSortingLayer(SortingLayer::Canvas);
    if (blackScreen)
        fade = FadeTo(*blackScreen, 0)
                   .OnComplete([screen = blackScreen]
        {
            if (screen) screen->GetNode().SetActive(false);
        });
}

void CharacterBoosterHandler::OnStartTutorial()
{
    if (characterSortingGroup)
    {
        // Read before it is overwritten. A second start without an end between them would remember
        // LessonOrder instead.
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

/*
 * Shows one tutorial step: the text box with its character, the pointing hand or arrow, and the
 * dark with what shows through it. UpdateDescription sets the box up and ends in PlayIntro;
 * FadeOutDescription takes it away and ends in ReleaseCharacter. UpdateMasks clears what the last
 * step left, then places shapes for the board or moves the sorting orders for a booster, and
 * starts the darkening. The texts and board masks are looked up by currentTutoInfoIndex, so that
 * must be set first.
 */
#include "engine/drawing/Fades.h"
#include "engine/drawing/Masks.h"
#include "foundation/utility/TimeTracker.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/boosters/use/MaskHandlers.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/view/TileView.h"
#include "platform/datasets/DataSetManager.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;

// ---- the words

static Vector3 GetTextPosition(TutorialInfo::TextPos textPos)
{
    // The position serves as an index: 1 puts the box at y 400, 4 at -400. A value outside the
    // table gives 0, the middle.
    constexpr float heights[] = {0, 400, 300, 100, -400, -230, -100};
    return {0, size_t(textPos) < std::size(heights) ? heights[size_t(textPos)] : 0, 0};
}

void TutorialPopup::UpdateDescription(const TutorialInfo& info)
{
    const std::string& description = info.description;
    descriptionRoot->GetNode().SetActive(!description.empty());
    if (description.empty()) return;
    // Stopped before the box is placed and made opaque, or a fade still running would go on
    // changing both.
    descriptionMotion.Stop();
    descriptionRoot->GetNode().SetLocalPosition(GetTextPosition(info.textPos));
    descriptionRoot->SetAlpha(1);

    // A description counts as a key only if it starts with "Tutorial" and the localization has it.
    // Otherwise the key is made from the master set, the level, the step and the tutorial type.
    const bool isKey = description.starts_with("Tutorial") && LocalizationHelper::TryGetString(description);
    const std::string key =
        isKey ? description
              : TutorialManager::GetDescriptionKey(DataSetManager::MasterSetName, Param().levelIndex, currentTutoInfoIndex, tutorial->type);
    descriptionText->SetText(LocalizationHelper::GetString(key, description));
    tapToContinueButton->GetNode().SetActive(info.continueTrigger == TutorialInfo::TutorialTrigger::CLICK_CONTINUE);
    // Icon and mask take turns: with hideCharacter set, the icon is off and the mask on.
    characterIcon->GetNode().SetActive(!hideCharacter);
    characterMask->SetActive(hideCharacter);
    PlayIntro();
}

void TutorialPopup::PlayIntro()
{
    Node& character = characterIcon->GetNode();
    textBox->SetScale(Vector3(0.2f, 1, 1));
    characterIcon->SetAlpha(0);
    character.SetScale(0.95f);
    // Measured from characterPlace, not from where the character is now, so that an intro cut
    // short does not shift the next one.
    character.SetLocalPosition(characterPlace - Vector3(0, 20, 0));
    descriptionText->SetAlpha(0);
    tapToContinueButton->SetAlpha(0);

    const float length = descAnimDuration;
    // The first five motions run side by side over the whole length. The tap hint comes in late
    // but ends with them: with a length of 0.5 it starts at 0.35 and takes 0.15 seconds. The
    // callback holds the screen lock from the moment the sequence is built until it ends.
    descriptionMotion =
        Sequence::Make()
            .Append(ScaleTo(*textBox, Axis::X, 1, length).SetEase(Ease(EaseKind::OutBack, 1)))
            .Join(FadeTo(*characterIcon, 1, length))
            .Join(ScaleTo(character, 1, length).SetEase(Ease(EaseKind::OutBack, 0.7f)))
            .Join(MoveLocalTo(character, characterPlace, length).SetEase(EaseKind::OutQuart))
            .Join(FadeTo(*descriptionText, 1, length).SetEase(EaseKind::Linear))
            .Insert(0.7f * length, FadeTo(*tapToContinueButton, 1, 0.3f * length))
            .OnEnd([lock = std::make_shared<std::optional<Q7NModule::Core::ScreenMultiLock>>(std::in_place)] { lock->reset(); });
}

// The box rises by 50 while it fades, and is left there, transparent and inactive;
// UpdateDescription sets place and alpha anew for the next text. The returned task lets the caller
// wait for the end.
Task<> TutorialPopup::FadeOutDescription()
{
    descriptionMotion.Stop();
    Node& box = descriptionRoot->GetNode();
    Tween& fade = Sequence::Make()
                      .Append(MoveLocalTo(box, Axis::Y, box.LocalPosition().y + 50, 0.3f))
                      .Join(FadeTo(*descriptionRoot, 0, 0.3f))
                      .SetTarget(*this)
                      .OnComplete([this]
    {
        descriptionRoot->GetNode().SetActive(false);
        ReleaseCharacter();
    });
    descriptionMotion = fade;
    return fade.Ended();
}

/// The player's own character has spoken so far, from his place below the board.
void TutorialPopup::ReleaseCharacter()
{
    characterMask->SetActive(false);
    // The flag is cleared as it is read, so a second call does not report the end again.
    if (std::exchange(hideCharacter, false)) CharacterBoosterHelper::OnEndTutorial();
}

// ---- the pointer

Task<> TutorialPopup::PlayAnimation(TutorialAnimInfo info, Cancellation::Token token)
{
    // The order must follow that of animType, which is used as the index.
    static constexpr const char* triggers[] = {"HandMoveUp", "HandMoveDown", "HandMoveLeft", "HandMoveRight",
                                               "HandClick",  "ArrowMoveUp",  "ArrowMoveDown"};
    co_await Frame.Next(token);
    if (size_t(info.animType) >= std::size(triggers)) co_return;
    Vector3 place = info.animRootPos;
    // A booster goes before a cell, and a cell before the fixed animRootPos. The cell's tile is
    // found through lockedController, which must be set by then.
    if (info.boosterType != BoosterType::NONE) place = BoosterHelper::GetBoosterButton(info.boosterType)->GetNode().Position();
    else if (info.cell)
    {
        const Ptr<Tile> tile = lockedController->GetTile(info.cell->x, info.cell->y);
        place = CurrentGameData::View<PlayGameView>()->GetTileView(*tile)->GetNode().Position();
    }
    animator->GetNode().SetPosition(place);
    animator->SetTrigger(triggers[size_t(info.animType)]);
}

void TutorialPopup::StopAnimation()
{
    // In Idle there is nothing to stop, so no trigger is sent.
    if (animator->IsActive() && animator->State() != "Idle") animator->SetTrigger("StopAnimation");
}

// ---- the dark, and what shows through it

void TutorialPopup::ResetAllMasks()
{
    missionMask->SetActive(false);
    // Takes back what UpdateBoosterMask may have changed, so a step without a booster gets the
    // template's sorting.
    maskCanvas->SetSorting(orgCanvasSortingLayerName, orgCanvasSortingOrder);
    Canvas()->SetSortingOrder(orgPopupSortingOrder);
    for (const Weak<Node>& shape : std::exchange(boardMasks, {}))
    {
        if (!shape) continue;
        // The sprite is taken off before the shape goes back to the pool, and the mask cache is
        // released only after the loop, when no shape from the list shows one of its sprites.
        shape->Get<SpriteMask>()->SetSprite(nullptr);
        Q7NModule::VQPool::Pool::AbandonImmediate(shape);
    }
    TutorialManager::ReleaseBoardMaskCache();
}

void TutorialPopup::UpdateMasks(const std::vector<MaskInfo>& maskInfos)
{
    // Without this, shapes and sorting of the step before would add to the new ones. The darkening
    // below starts even when the list is empty.
    ResetAllMasks();
    for (const MaskInfo& mask : maskInfos)
        if (mask.IsBoard()) UpdateBoardMask(mask);
        else if (mask.IsBooster()) UpdateBoosterMask(mask);
        else missionMask->SetActive(true);
    ToggleMaskBackground(true, true).Start();
}

static Vector3 GetTileSideOffset(const MaskInfo& mask)
{
    constexpr Vector3 offsets[] = {{0, 45, 0}, {45, 0, 0}, {0, -45, 0}, {-45, 0, 0}};
    return mask.kind == MaskInfo::Kind::TileSide && size_t(mask.side) < std::size(offsets) ? offsets[size_t(mask.side)] : Vector3();
}

void TutorialPopup::UpdateBoardMask(const MaskInfo& mask)
{
    const Ptr<SpriteMask> shape = Q7NModule::VQPool::Pool::GetItem<SpriteMask>("TutorialBoardMask", &maskBackground->GetNode());
    if (!shape) return;
    Node& node = shape->GetNode();
    // Noted here so that ResetAllMasks can give it back to the pool.
    boardMasks.emplace_back(&node);
    const Ptr<PlayGameView> board = CurrentGameData::View<PlayGameView>();
    const float boardScale = board ? board->GetNode().Scale().x : 1;
    node.SetScale(View::PointsPerUnit * boardScale);
    // Only the side offset grows with the board: side 1 at a scale of 0.8 moves the shape by 45 *
    // 0.8 = 36 in x, and GameViewOffset is added as it is.
    node.SetLocalPosition(GetTileSideOffset(mask) * boardScale + CustomPlayGameView::GameViewOffset);
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("TutorialManager.GetTutorialBoardMask");
    shape->SetSprite(TutorialManager::GetTutorialBoardMask(Param().levelIndex, currentTutoInfoIndex, mask));
}

/// The button and the words lie above the dark.
void TutorialPopup::UpdateBoosterMask(const MaskInfo& mask)
{
    const int order = MaskHandler::GetCurrentBoosterSortingOrder();
    // With an order of 10, the dark goes to 9 and the popup to 11, which leaves 10 free between
    // them.
    maskCanvas->SetSorting(MaskHandler::GetCurrentBoosterSortingLayerName(), order - 1);
    Canvas()->SetSortingOrder(order + 1);
    MaskHandler::UpdateBoosterOrderInLayer(mask.boosterType);
}

Task<> TutorialPopup::ToggleMaskBackground(bool active, bool playAnim)
{
    const Color clear{0, 0, 0, 0}, target = active ? maskBgInitColor : clear;
    maskFade.Stop();
    // A background that already has the target color is not faded again, so the dark stays steady
    // from one step to the next.
    if (!playAnim || maskBackground->GetColor() == target)
    {
        maskBackground->GetNode().SetActive(active);
        return Task<>::Done();
    }
    if (active)
    {
        maskBackground->GetNode().SetActive(true);
        maskBackground->SetColor(clear);
    }
    // The node goes inactive only when the fade is complete; any earlier, the fading out would not
    // be seen.
    Tween& fade = ColorTo(*maskBackground, target, active ? maskBgFadeInDuration : maskBgFadeOutDuration)
                      .OnComplete([this, active] { maskBackground->GetNode().SetActive(active); });
    maskFade = fade;
    return fade.Ended();
}

/*
 * Darkens the screen while a booster is chosen and draws that booster's button above the darkness.
 * Static calls are passed to the handler enabled last, which switches its children and then goes
 * through the buttons of its own list. The handlers before and in a level differ in that list, in
 * the drawing order and in what happens to the other buttons. In a level, creators are greyed as
 * well, and a tap beside the usable tiles drops the selection. A separate panel shows the
 * booster's picture, name and description.
 */
#include "game/boosters/use/MaskHandlers.h"

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHandler.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/ui/tutorial/ILesson.h"
#include "match3/play/PlayGameController.h"
#include "match3/view/PlayGameView.h"

using namespace Custom;

REGISTER(MaskHandler)
REGISTER(LevelMaskHandler)
REGISTER(PlayMaskHandler)
REGISTER(BoosterMaskHandler)

void MaskHandler::OnEnabled()
{
    // Has to be set first, since the static call below acts on whatever handler is current. The
    // new one thus starts with its mask hidden.
    currentMaskHandler = this;
    ToggleBoosterMask(BoosterType::NONE, false);
}

void MaskHandler::ToggleMask(bool active)
{
    if (currentMaskHandler) currentMaskHandler->ToggleMaskSelf(active);
}

void MaskHandler::ToggleBoosterMask(BoosterType selectedBoosterType, bool hideEverythingExceptBooster)
{
    if (!currentMaskHandler) return;
    currentMaskHandler->hideEverythingExceptBooster = hideEverythingExceptBooster;
    ToggleMask(selectedBoosterType != BoosterType::NONE);
    UpdateBoosterOrderInLayer(selectedBoosterType);
}

// Changes only the buttons and leaves the mask as it is.
void MaskHandler::UpdateBoosterOrderInLayer(BoosterType selectedBoosterType)
{
    if (!currentMaskHandler) return;
    for (const BoosterType type : currentMaskHandler->BoosterTypes())
        currentMaskHandler->ToggleBoosterOrderInLayer(type, selectedBoosterType);
}

void MaskHandler::UpdateBoosterOrderInLayerToDefault()
{
    if (!currentMaskHandler) return;
    // A booster of the list may have no button at the moment and is then passed over.
    for (const BoosterType type : currentMaskHandler->BoosterTypes())
        if (const Ptr<BoosterHandler> button = BoosterHelper::GetBoosterButton(type)) button->SetSortingOrderToDefault();
}

int MaskHandler::GetCurrentBoosterSortingOrder() { return currentMaskHandler ? currentMaskHandler->GetBoosterOrderInLayer() : 0; }

void MaskHandler::ToggleMaskSelf(bool active)
{
    // Only the children are switched. The handler's own node stays active, so OnEnabled does not
    // run again each time the mask is shown.
    for (const Ref<Node>& child : GetNode().Children()) child->SetActive(active);
}

void MaskHandler::ToggleBoosterOrderInLayer(BoosterType boosterType, BoosterType selectedBoosterType)
{
    const Ptr<BoosterHandler> button = BoosterHelper::GetBoosterButton(boosterType);
    if (!button) return;
    if (boosterType == selectedBoosterType) button->SetSortingOrder(GetCurrentBoosterSortingLayerName(), GetBoosterOrderInLayer());
    else button->SetSortingOrderToDefault();
}

// ---- before a level

std::span<const BoosterType> LevelMaskHandler::BoosterTypes() const { return BoosterData::ReadyBoosterTypes; }

void LevelMaskHandler::ToggleBoosterOrderInLayer(BoosterType boosterType, BoosterType selectedBoosterType)
{
    // The base would put every other button back to its default order. Leaving out that call lets
    // several ready boosters stay lifted together, until UpdateBoosterOrderInLayerToDefault lowers
    // them.
    if (boosterType == selectedBoosterType) MaskHandler::ToggleBoosterOrderInLayer(boosterType, selectedBoosterType);
}

// ---- in a level

std::span<const BoosterType> PlayMaskHandler::BoosterTypes() const { return BoosterData::PlayBoosterTypes; }

void PlayMaskHandler::ToggleMaskSelf(bool active)
{
    MaskHandler::ToggleMaskSelf(active);
    // Colours are given back before any are taken again. If the mask were switched on twice
    // without this, the second pass would store the grey as the original colour, and the images
    // would stay grey for good.
    UnHideEntities();
    if (active) HideEntities();
}

void PlayMaskHandler::HideEntities()
{
    const Ptr<PlayGameController> controller = CurrentGameData::PlayController();
    const Ptr<View::PlayGameView> board = CurrentGameData::View<View::PlayGameView>();
    if (!controller || !board) return;
    for (const Tile* tile : controller->Tiles())
    {
        if (!tile->Piece() || !tile->Piece()->IsCreator() || !board->GetTileView(*tile)) continue;
        // All entity views on a creator's tile are dimmed, not just the creator's own.
        for (const auto& entityView : board->GetTileView(*tile)->EntityViews())
            for (Image* image : entityView->GetNode().GetAllBelow<Image>())
            {
                hiddenRenderers.emplace_back(image, image->GetColor());
                image->SetColor({0.5f, 0.5f, 0.5f, 1});
            }
    }
}

void PlayMaskHandler::UnHideEntities()
{
    // The list is emptied as it is read, so a second call changes nothing. Images destroyed in the
    // meantime are skipped.
    for (const auto& [image, color] : std::exchange(hiddenRenderers, {}))
        if (image) image->SetColor(color);
}

// True only over a visible tile in the current camera whose piece is no creator. A tap on a
// creator or an empty tile therefore counts as beside the board, and so does one made when there
// is no controller.
bool PlayMaskHandler::IsClickingBoard()
{
    const Ptr<PlayGameController> controller = CurrentGameData::PlayController();
    const Collider* const hit = Physics2D::At(Camera::Main()->ScreenToPlane(Input::Pointer()));
    const Tile* const tile = controller && hit ? controller->GetTile(CustomTileExtension::GetTileIndexByObject(&hit->GetNode())) : nullptr;
    return tile && tile->Visible() && tile->Piece() && !tile->Piece()->IsCreator() && controller->IsInsideCurrentCamera(*tile);
}

void PlayMaskHandler::OnClickMiddleBackground()
{
    // The selection is kept while everything but the booster is hidden and while a lesson runs.
    if (!hideEverythingExceptBooster && !IsClickingBoard() && !ILesson::Running()) ClearSelectionNextFrame().Start();
}

/// The board hears of the same tap first: a hammer may strike where no piece is.
Task<> PlayMaskHandler::ClearSelectionNextFrame()
{
    co_await Frame.Frames(2, WhileEnabled()); // the first is this one, whose waits come after the input and before the board
    BoosterHelper::ClearSelectedPlayBooster();
}

void BoosterMaskHandler::Setup(BoosterType boosterType)
{
    if (boosterType == BoosterType::NONE) return Hide();
    boosterImage->SetSprite(GlobalDrawSpriteData::Get(boosterType));
    description->SetText(BoosterHelper::GetLocalizedDescription(boosterType));
    boosterName->SetText(BoosterHelper::GetLocalizedName(boosterType));
    // The panel appears only if the name has text, so a booster without one shows no blank panel.
    GetNode().SetActive(!boosterName->GetText().empty());
}

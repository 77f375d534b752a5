/*
 * Takes the board's view through the loading of a level and, each frame, turns changes of the move
 * count into text, a warning and a call to the listener. Initialize lowers isLoadCompleted and
 * OnLoadCompleted raises it; InitializeAfterLoad then fills the texts and has the resting places
 * of the UI remembered. OnUpdate compares the controller's moves with showingMove, which
 * UpdateMoveLeftText alone writes. The rest are shortcuts for testers and a dump of the board to
 * the log.
 */
#include "game/views/play/CustomPlayGameView.h"

#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/CheatData.h"
#include "game/data/SimpleSound.h"
#include "game/rewards/AddMoveEffect.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/ui/PageSpeedHandler.h"
#include "game/ui/PopupUtility.h"
#include "game/views/effects/AbilityHandler.h"
#include "game/views/effects/FlyAwayAnimator.h"
#include "game/views/effects/RainbowAnimator.h"
#include "game/views/pieces/CustomTileView.h"
#include "match3/model/EntityRoles.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

REGISTER(CustomPlayGameView)

CustomPlayGameView::CustomPlayGameView() = default;
CustomPlayGameView::~CustomPlayGameView() = default;

// ---- a level comes and goes

void CustomPlayGameView::Initialize(IPlayGameController& played, IGameListener& listener)
{
    Q7NLogger::Log("Called Custom.CustomPlayGameView:Initialize");
    GameBoardView::Initialize(played, listener);
    isLoadCompleted = false;
    ShowMissionRow();
    // The board waits at (960, -25, 0), the sum of the two offsets, until the opening slides it
    // in.
    if (CurrentGameData::CanShowStartAnim()) GetNode().SetLocalPosition(GameViewOffset + EntryOffset);
}

void CustomPlayGameView::OnLoadCompleted()
{
    Q7NLogger::Log("Called Custom.CustomPlayGameView:OnLoadCompleted()");
    GameBoardView::OnLoadCompleted();
    UpdateMissionsScale();
    CharacterBoosterHelper::SetView(*characterBoosterHandler);
    // Raised last, so whoever asks IsLoadCompleted finds the missions scaled and the helper
    // holding its view.
    isLoadCompleted = true;
}

void CustomPlayGameView::InitializeAfterLoad()
{
    Q7NLogger::Log("Called Custom.CustomPlayGameView:InitializeAfterLoad()");
    if (!Controller())
        Q7NLogger::LogError("(CustomPlayGameView) InitializeAfterLoad() Controller == null, Initialize()가 불렸는지 확인해주세요.");
    if (!HasListener())
        Q7NLogger::LogError("(CustomPlayGameView) InitializeAfterLoad() gameListener == null, Initialize()가 불렸는지 확인해주세요.");
    motion.Stop();
    ShowMissionRow();
    RememberPlaces().Start();
    // What can be done without a controller is done above. From here a missing controller, and
    // then a missing listener, ends the method, so the lines below may use them.
    if (!Controller()) return;
    // This also sets showingMove, so OnUpdate goes on from the new level's count and not from the
    // last one's.
    UpdateMoveLeftText(Controller()->AllowedMove());
    if (!HasListener()) return;
    levelText->SetText(std::to_string(CurrentGameData::Kind().ShownNumber(CurrentGameData::LevelIndex())));
    Listener().OnInitialize(*Controller());
}

void CustomPlayGameView::ShowMissionRow()
{
    MissionParent().SetActive(true);
    bonusCoinHolder->GetNode().SetActive(false);
}

/// Layouts have done their work by then. Measured from the anchors, the places hold when the window changes.
Task<> CustomPlayGameView::RememberPlaces()
{
    co_await Frame.Next(WhileInUse());
    topUIOrgPos = topUIRoot->AnchoredPosition();
    bottomUIOrgPos = bottomUIRoot->AnchoredPosition();
    // Until this is set, ResetUIPosition leaves the top and bottom UI alone, since their places
    // aren't known yet.
    isInitialized = true;
}

void CustomPlayGameView::OnRecoverPlay(IPlayGameController& recovered)
{
    PlayGameView::OnRecoverPlay(recovered);
    CharacterBoosterHelper::OnRecoverView();
}

void CustomPlayGameView::OnInitialPushedState(IPlayGameController& played, const PlayPageParam& playPageParam)
{
    ForEachEntityView([&](CustomEntityView& view) { view.OnInitialPushedState(played, playPageParam); });
}

// ---- each frame

void CustomPlayGameView::OnUpdate()
{
    GameBoardView::OnUpdate();
    if (!Controller()) return;
    // Moves on their way are held back: with 20 allowed and 5 cached the text says 15. When the
    // cached ones are released the number rises, which is not a player's move.
    const int shown = Controller()->AllowedMove() - CachedMoveForAnimate;
    if (shown == showingMove) return;
    const GameStateIndex state = Controller()->GetCurrentStateIndex(); // none before the level begins, where nobody has moved
    // Moves also go down when a won level uses them up, so SUCCESS and BONUS don't count as play.
    const bool isPlayed = state != GameStateIndex::NONE && state != GameStateIndex::SUCCESS && state != GameStateIndex::BONUS;
    // Runs before the text is updated, so showingMove still holds the old number while the
    // listener is told. A drop by several within one frame is told once.
    if (isPlayed && shown < showingMove) Guard([&] { OnPlayerMove(); });
    UpdateMoveLeftText(shown);
}

void CustomPlayGameView::BeforeGameUpdate()
{
    if (CheatData::SetDropSpeedEqual)
        for (const Tile* tile : Controller()->Tiles())
            if (tile->GravityDirectionTiles().empty())
                if (auto* lowest = dynamic_cast<CustomTileView*>(GetTileView(*tile).Get())) lowest->UpdateSpeed();
    PlayGameView::BeforeGameUpdate();
}

/// What earns coins in the bonus time appears when its light has arrived.
void CustomPlayGameView::OnCreateEntity(Tile& tile, Entity& entity)
{
    PlayGameView::OnCreateEntity(tile, entity);
    if (Controller()->GetCurrentStateIndex() != GameStateIndex::BONUS || !CustomTileExtension::IsSpecialPiece(entity)) return;
    // Looked up after the base call. A missing tile view and a missing entity view end in the same
    // logged error.
    const Ptr<View::TileView> tileView = GetTileView(tile);
    if (const Ptr<View::EntityView> view = tileView ? tileView->GetEntityView(entity) : nullptr) view->Transform().SetScale(0);
    else Q7NLogger::LogError("(OnCreateEntity) entityView is null!");
}

Ptr<View::TileView> CustomPlayGameView::GetTileView(int x, int y) const
{
    // Null as well while there is no controller.
    const Tile* const tile = Controller() ? Controller()->GetTile(x, y) : nullptr;
    return tile ? GetTileView(*tile) : nullptr;
}

Ptr<AbilityHandler> CustomPlayGameView::HandlerOf(const Ability& ability) const { return AbilityHandler::ForLevel(ability); }

// ---- moves

void CustomPlayGameView::UpdateMoveLeftText(int leftMove)
{
    showingMove = leftMove;
    moveLeftText->SetText(std::to_string(leftMove));
    // From 1 to 5 the warning runs, and 0 or more than 5 stops it. A negative number changes only
    // the text.
    if (leftMove >= 1 && leftMove <= 5) moveLeftText->Start5MoveWarning();
    else if (leftMove >= 0) moveLeftText->StopMoveWarning();
}

void CustomPlayGameView::OnPlayerMove()
{
    Listener().OnMove();
    // Asks for the controller's count, not the shown one: with 8 allowed and 3 cached the text
    // says 5, but the banner waits. It needs exactly 5, so a step from 6 to 4 passes it by.
    if (Controller()->AllowedMove() == 5) ShowWarning();
}

/// One that still runs stops where it is, and the next goes on from there.
void CustomPlayGameView::ShowWarning()
{
    SimpleSound::Play("last5move");
    Node& text = *lastMoveText;
    text.SetActive(true);
    // Both moves are relative, 100 down and 100 up, so a full run ends where it began and the text
    // needs no stored place. The node is hidden only on completion.
    warning = Sequence::Make()
                  .Append(MoveLocalTo(text, {0, -100, 0}, 0.25f).SetRelative().SetEase(EaseKind::OutBack))
                  .Wait(1)
                  .Append(MoveLocalTo(text, {0, 100, 0}, 0.25f).SetRelative().SetEase(EaseKind::InBack))
                  .SetTarget(text)
                  .OnComplete([&text] { text.SetActive(false); });
}

Vector3 CustomPlayGameView::MoveLeftPosition() const { return moveLeftText->GetNode().Position(); }

Task<> CustomPlayGameView::AddMoveAsync(PlayGameController& played, int additionalMove)
{
    if (additionalMove <= 0) co_return;
    // Held until the coroutine ends, by whichever return.
    const PageSpeedHandler::Hurry hurry;
    const Ptr<AddMoveEffect> badge = AddMoveEffect::Create(true);
    if (!badge)
    {
        Q7NLogger::LogError("(AddMoveAsync) moveEffect is null!");
        co_return;
    }
    // The moves are added when the badge arrives, not when this is called. The level may be gone
    // by then, hence the weak reference.
    const auto arrived = [level = Weak<PlayGameController>(&played), additionalMove]
    {
        if (level) level->AddAllowedMove(additionalMove);
    };
    co_await badge->AnimateBadge({}, MoveLeftPosition(), additionalMove, arrived);
}

// ---- for developers

void CustomPlayGameView::OnPointerDownStar()
{
    if (!Define::IsTesting() || Controller()->GetCurrentStateIndex() != GameStateIndex::READY) return;
    // Zeroed first, so SUCCESS begins with no moves left. Once that state is current, OnUpdate
    // doesn't take the drop for a player's move.
    Controller()->SetAllowedMove(0);
    Controller()->PushState(GameStateIndex::SUCCESS);
}

void CustomPlayGameView::OnPointerDownFail()
{
    if (!Define::IsTesting() || Controller()->GetCurrentStateIndex() != GameStateIndex::READY) return;
    PopupUtility::CloseAll();
    Controller()->SetAllowedMove(0);
    Controller()->PushState(GameStateIndex::FAIL);
}

void CustomPlayGameView::DebugLog() const
{
    std::string text = "Debug Controller Tiles\n";
    for (const Tile* tile : Controller()->PlayingTiles())
    {
        // A tile with a normal piece is left out whole, even if it holds other entities too.
        if (!tile->Visible() || (tile->Piece() && tile->Piece()->Index() == EntityIndex::NORMAL_PIECE)) continue;
        for (const Entity* entity : tile->Entities())
        {
            text += fmt::format("[({0}, {1})] {2}\n", tile->X(), tile->Y(), NameOf(entity->Index()));
            if (const IRect* rect = entity->As<IRect>())
                text += fmt::format("-------------(Rect) X:{0} / Y:{1} / {2}x{3}\n", rect->X(), rect->Y(), rect->Width(), rect->Height());
        }
        if (tile->Entities().size() > 0) text += '\n';
    }
    Q7NLogger::Log(text);

    text = "Debug Tiles Lock State\n";
    for (const Tile* tile : Controller()->PlayingTiles())
    {
        const auto say = [&](bool isSo, std::string_view what)
        {
            if (isSo) text += fmt::format("[({0}, {1})] {2}\n", tile->X(), tile->Y(), what);
        };
        say(tile->IsLocked(), "Lock");
        say(tile->IsLockedDrop(), "Lock Drop");
        say(tile->IsLockedFlyAway(), "Lock Flyaway");
        // The lock lines above are written for each playing tile that has them; what follows is
        // only for tiles that something flies to.
        if (tile->FlyAwayCount() == 0) continue;
        text += fmt::format("[({0}, {1})] Has Coming Flyaway: ", tile->X(), tile->Y());
        for (const Entity* entity : tile->Entities())
            if (!entity->ComingFlyAways().empty())
                text += fmt::format("{0}({1})({2}) ", NameOf(entity->Index()), CustomColorIndex::ColorIndexToString(entity->GetColor()),
                                    entity->ComingFlyAways().size());
        text += '\n';
    }
    Q7NLogger::Log(text);

    text = "Debug Tile Views\n";
    for (const Weak<View::TileView>& tileView : TileViews())
    {
        text += "[(" + tileView->GetNode().Name() + ")] ";
        // Views that are already gone are skipped, so the list names the living ones.
        for (const Weak<View::EntityView>& view : tileView->EntityViews())
            if (const View::EntityView* shown = view.IfAlive()) text += ShortName(typeid(*shown)) + " ";
        text += '\n';
    }
    Q7NLogger::Log(text);
}

}

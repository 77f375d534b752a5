/*
 * Runs a level on the framework's board with little more than a move counter, a frame and a coin
 * text. Initialize stores the listener, OnLoadCompleted fits mask and frame to the board, and
 * InitializeAfterLoad shows the moves and reports to the listener. From then on moves, continues
 * and the end are passed to that listener, so Initialize must come first.
 */
#include "game/play/PlainPlayView.h"

#include "engine/animation/Tween.h"
#include "match3/view/MissionView.h"

namespace Custom
{

REGISTER(PlainPlayView)

void PlainPlayView::Initialize(IPlayGameController& controller, IGameListener& gameListener)
{
    PlayGameView::Initialize(controller);
    listener = &gameListener;
    isLoadCompleted = false;
    coinText->GetNode().SetActive(false);
}

void PlainPlayView::OnLoadCompleted()
{
    PlayGameView::OnLoadCompleted();
    const Ref<Sprite> own = listener->GetMaskSprite();
    SetMaskSprite(own.Get() ? own : CreateMaskSprite(1));
    // Counts rows up to the topmost visible tile: one at Y 8 gives 9. Hidden rows above do not
    // stretch the frame, while its width spans the whole board.
    int highest = 0;
    for (const Tile* tile : Controller()->Tiles()) if (tile->CanShow(DrawMode::GAME)) highest = std::max(highest, tile->Y() + 1);
    frame->SetLocalPosition(GetCenterVector());
    frame->SetSize(TileSize() * Vector2(float(Controller()->Width()), float(highest)) + Vector2(20, 20));
    isLoadCompleted = true;
}

void PlainPlayView::InitializeAfterLoad()
{
    OnChangeAllowedMove(Controller()->AllowedMove());
    listener->OnInitialize(*Controller());
}

Task<> PlainPlayView::ShowBeforeStart()
{
    isAnimBeforeStart = true;
    Node& board = GetCameraOffset();
    // The resting place is read before the board is shifted by 960, so that it slides back to
    // exactly there.
    const Vector3 rest = board.LocalPosition();
    board.SetLocalPosition(rest + Vector3(960, 0, 0));
    co_await MoveLocalTo(board, rest, 0.5f).SetEase(EaseKind::OutBack).Ended();
    isAnimBeforeStart = false;
}

Task<> PlainPlayView::AddMoveAsync(PlayGameController& controller, int additionalMove)
{
    controller.AddAllowedMove(additionalMove);
    return Task<>::Done();
}

Task<> PlainPlayView::OnContinueGame(int addMoveCount)
{
    listener->OnContinueGame(addMoveCount);
    return Task<>::Done();
}

Task<> PlainPlayView::WaitForMissionsToFinishMoving()
{
    const auto isFlying = [this]
    {
        // Without a controller nothing counts as flying, so the wait can end.
        return Controller() && std::ranges::any_of(Controller()->Missions(), [this](const Ref<Mission>& mission)
        {
            const auto view = mission.Get() ? GetMissionView(*mission) : nullptr;
            return view && view->GetMissionCounterCount() > 0;
        });
    };
    co_await Frame.Until([isFlying] { return !isFlying(); }, LevelToken());
}

void PlainPlayView::OnChangeAllowedMove(int newAllowedMove)
{
    // A falling number is taken as a move: 20 to 19 calls OnMove, 19 to 24 does not. Loading and
    // bonus time are left out. showingMove must be updated after this comparison.
    if (isLoadCompleted && newAllowedMove < showingMove && Controller()->GetCurrentStateIndex() != GameStateIndex::BONUS) listener->OnMove();
    showingMove = newAllowedMove;
    moveLeftText->SetText(std::to_string(newAllowedMove));
}

void PlainPlayView::OnEndBonusTime(int coinCount)
{
    coinText->GetNode().SetActive(true);
    coinText->SetText(std::to_string(coinCount));
}

void PlainPlayView::OnGameEnd(bool isWin, int score, bool isForced)
{
    const GameEndReason lost = Controller()->DidTimeBombExploded() ? GameEndReason::TIME_BOMB : GameEndReason::MOVE;
    listener->OnGameEnd({nullptr, isWin ? GameEndReason::WIN : lost, isForced, showingMove});
}

}

/*
 * Turns calls from animations into what happens on the board. The tornado uncovers the columns up
 * to the centre when it appears and the others when it passes the centre; Initialize must come
 * first, as it supplies the view and the centre. The shake handler passes its calls to the current
 * board and vibrates.
 */
#include "game/views/pieces/BoardCallbacks.h"

#include "game/data/VibrationHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/rules/board/BoardViewRoles.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

REGISTER(CustomTornadoCallback)
REGISTER(BoardShakeHandler)

void CustomTornadoCallback::Initialize(View::PlayGameView& shown)
{
    view = &shown;
    isAnimateEnd = false;
    // The division rounds down: with 9 columns the centre is 4, so the halves are 0 to 4 and 5 to
    // 8.
    centerX = shown.Controller()->Width() / 2;
}

void CustomTornadoCallback::OnAppear() { Uncover("OnAppear", 0, centerX); }
void CustomTornadoCallback::OnPassThroughCenter() { Uncover("OnPassThroughCenter", centerX + 1, std::numeric_limits<int>::max()); }

/// A piece follows its lock. Where the lock is not seen, the piece is left alone too.
void CustomTornadoCallback::Uncover(std::string_view place, int firstColumn, int lastColumn)
{
    if (!view)
    {
        Q7NLogger::LogError("({}) view is null!", place);
        return;
    }
    for (Tile* tile : view->Controller()->PlayingTiles())
    {
        if (!tile || tile->X() < firstColumn || tile->X() > lastColumn) continue;
        // The delay counts from the first column of this half: with centre 4, column 7 waits (7 -
        // 5) * 100 = 200 milliseconds.
        const int delay = (tile->X() - firstColumn) * TornadoSpeed;
        const auto pass = [&](EntityIndex index, int milliseconds)
        {
            const Entity* entity = tile->GetEntity(index);
            const Ptr<View::EntityView> shown = entity ? view->GetTileView(*tile)->GetEntityView(*entity) : nullptr;
            auto* target = dynamic_cast<ITornadoTarget*>(shown.Get());
            if (target) target->OnPassTornado(milliseconds).Start();
            return target != nullptr;
        };
        // The piece comes one column's time after its lock, for example at 300 milliseconds when
        // the lock has 200.
        if (pass(EntityIndex::CAPTURE_LOCK, delay)) pass(EntityIndex::CAPTURE_PIECE, delay + TornadoSpeed);
    }
}

void BoardShakeHandler::ShakeBoard()
{
    // Without such a board only the vibration is left.
    if (const auto board = CurrentGameData::View<IBoardShaker>()) board->ShakeBoard(1);
    VibrationHelper::VibrateLevel3();
}

void BoardShakeHandler::ShakeBoardAndUI()
{
    if (const auto board = CurrentGameData::View<IBoardShaker>()) board->ShakeBoardAndUI();
    VibrationHelper::VibrateLevel3();
}

}

/*
 * Holds the current board, its view and its initializer weakly, but owns the LevelPlay. InitOnPlay
 * and InitOnEdit both clear the former board first and set isInitialized last; Reset leaves the
 * level's data alone.
 */
#include "game/levels/CurrentGameData.h"

#include "game/levels/InterruptedLevel.h"
#include "game/levels/PlayerInfo.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

Ptr<PlayGameController> CurrentGameData::PlayController() { return CachedCast<PlayGameController>(controller.IfAlive()); }
Ptr<IGameInitializer> CurrentGameData::Initializer() { return initializer.IfAlive(); }

int& CurrentGameData::LevelIndex()
{
    // Read from PlayerInfo at the first call only; later changes come through the returned
    // reference.
    static int index = PlayerInfo::HighestAttemptedLevelIndex();
    return index;
}

void CurrentGameData::Begin(Ref<PlayPageParam> param)
{
    // Without a param, as from End, the index keeps its last value.
    if (param) LevelIndex() = param->oneBasedLevelIndex;
    const Ref<LevelPlay> former = std::exchange(level, New<LevelPlay>(std::move(param))); // what goes with it may still ask
}

LevelPlay& CurrentGameData::Level()
{
    // Made on demand, so callers get a level even before Begin.
    if (!level) level = New<LevelPlay>();
    return *level;
}

bool CurrentGameData::CanShowStartAnim()
{
    const Ptr<PlayPageParam> param = PlayParam();
    return param && !param->isSolver && !param->isScreenShot && !GameSave::InterruptedLevel::IsWaiting();
}

Task<> CurrentGameData::InitOnPlay(Ref<PlayGameController> playController)
{
    Reset();
    controller = Weak<IGameController>(playController.Get());
    initializer = Weak<IGameInitializer>(&playController->Initializer());
    view = playController->View();

    co_await Frame.Until([]
    {
        const Ptr<IInitializedView> shown = View<IInitializedView>();
        // No view, or one that is not an IInitializedView, counts as ready. It is looked up anew
        // each frame, as the board may change meanwhile.
        return !shown || shown->IsInitialized();
    });
    if (controller.IfAlive() == playController.Get()) isInitialized = true; // and not another level, or none, by now
}

void CurrentGameData::InitOnEdit(IGameController& editController)
{
    Reset();
    controller = Weak<IGameController>(&editController);
    initializer = Weak<IGameInitializer>(&editController.Initializer());
    isInitialized = true;
}

void CurrentGameData::Reset()
{
    controller = nullptr;
    initializer = nullptr;
    view = nullptr;
    isInitialized = false;
}

}

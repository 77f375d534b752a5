#include "game/levels/CurrentGameData.h"

#include "game/levels/InterruptedLevel.h"
#include "game/levels/PlayerInfo.h"
#include "match3/play/IPlayGameView.h"
#include "match3/play/PlayGameController.h"

namespace Custom
{

Ptr<PlayGameController> CurrentGameData::PlayController() { return CachedCast<PlayGameController>(controller.Get()); }
Ptr<IGameInitializer> CurrentGameData::Initializer() { return initializer.Get(); }

int& CurrentGameData::LevelIndex()
{
    static int index = PlayerInfo::HighestAttemptedLevelIndex();
    return index;
}

bool CurrentGameData::CanShowStartAnim()
{
    return PlayParam.Get() && !PlayParam->isSolver && !PlayParam->isScreenShot && !GameSave::InterruptedLevel::IsWaiting();
}

Task<> CurrentGameData::InitOnPlay(Ref<PlayGameController> playController, int levelIndex, LevelPlayMode playMode, Ref<Object> saver)
{
    Reset();
    controller = Weak<IGameController>(playController.Get());
    initializer = Weak<IGameInitializer>(&playController->Initializer());
    LevelIndex() = levelIndex;
    PlayMode = playMode;
    view = playController->View();
    gameSaveManager = std::move(saver);

    co_await Frame.Until([]
    {
        const Ptr<IInitializedView> shown = View<IInitializedView>();
        return !shown || shown->IsInitialized();
    });
    if (controller.Get() == playController.Get()) isInitialized = true; // and not another level, or none, by now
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
    gameSaveManager = nullptr;
    controller = nullptr;
    initializer = nullptr;
    view = nullptr;
    isInitialized = false;
}

}

/*
 * Puts the game's own start in the program's hands: a static hook, run before the first scene,
 * readies the texts, begins the resource cache and listens for loaded scenes. When the scene named
 * Start has loaded, the controllers, level data and hearts are set up in turn. The play page is
 * then opened on the level that comes next, so the setup has to stand ahead of that last call.
 */
#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "foundation/caches/CacheHelpers.h"
#include "game/app/CustomPageController.h"
#include "game/app/LocalizationMediator.h"
#include "game/data/LevelDifficultyHelper.h"
#include "game/data/LevelDownloadHelper.h"
#include "game/data/PlayerInfo.h"
#include "game/data/SettingsHandler.h"
#include "game/economy/lives/CustomHeartController.h"
#include "game/play/LevelRoad.h"
#include "game/play/PlayPage.h"
#include "game/ui/time/RegularEventInvoker.h"
#include "platform/datasets/DataSetManager.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/popups/PopupManager.h"

using namespace Engine;
using namespace Q7NModule::Thimbrel;

/// The player goes on where he was.
static void EnterGame()
{
    PageManager::SetController(New<CustomPageController>());
    PopupManager::SetPopupController(New<PopupInstantiateController>());
    DataSetManager::InitDataSet();
    Custom::LevelDifficultyHelper::Instance().LoadAllLevelsDifficulty();
    Custom::LevelDownloadHelper::LoadThemeInfo();
    HeartSystemHelper::Initialize(CustomHeartController::Create());
    Custom::PlayerInfo::CheckQuitApplicationOnPlaying();
    Guard(SettingsHandler::InitializeInGameSettings);
    RegularEventInvoker::Worker::Begin();
    const Ref<Custom::PlayPageParam> level = Custom::LevelRoad::NextLevel();
    // Without a level the start ends here, before the play page could be handed an empty
    // parameter.
    if (!level.Get()) throw std::runtime_error("there are no levels");
    PageManager::Change<Custom::PlayPage>(level);
}

static const AtStart install(StartStage::BeforeFirstScene, []
{
    Guard(LocalizationMediator::Initialize);
    // Started but not awaited, so scenes may load while the cache is still being made.
    Q7NModule::ResourceCacheSystem::ResourcesCacheHelper::InitializeAsync().Start();
    Scenes::Loaded.Add([](Scene& scene)
    {
        if (scene.Name() == "Start") EnterGame();
    });
});

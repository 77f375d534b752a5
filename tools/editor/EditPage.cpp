/*
 * Runs the level editor as a page of the game, reached by its route, a cheat button or a start
 * argument. On entry it hands itself to the edit view as the initializer and opens the level at
 * hand; Play packs that level into a PlayPageParam and starts it. Instance doubles as the mark of
 * a completed entry: updating and cleaning up depend on it. CachedSavePath carries the folder over
 * a play test, while the level number stays in EditInspector's saved value.
 */
#include "tools/editor/EditPage.h"

#include "engine/core/Words.h"
#include "foundation/utility/ColoredDebug.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/Define.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/lobby/CheatElements.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/definition/CustomLevelInitializer.h"
#include "game/ui/MessageBoxAnim.h"
#include "match3/model/EditorLogger.h"
#include "platform/datasets/DataSetManager.h"
#include "tools/editor/EditLevelSelector.h"
#include "tools/editor/LevelFile.h"
#include "ui_framework/makers/FennixManager.h"

#include <regex>

namespace Custom
{

using Q7NModule::DataSetManager::DataSetManager, Q7NModule::Fennix::FennixManager;

REGISTER(EditPage, {"HotKey", "ActivateBooster1", "Digit1: 레디 라인부스터 활성화 / begin with a Line Breaker, or not"},
         {"HotKey", "ActivateBooster2", "Digit2: 레디 폭탄부스터 활성화 / begin with a Bomb, or not"},
         {"HotKey", "ActivateBooster3", "Digit3: 레디 레인보우부스터 활성화 / begin with a Rainbow, or not"})

static const ListEntry editRoute(SwitchSceneManager::Pages, PageType::Edit, []
{
    return PageRoute{.pageName = "EditPage", .WaitUntilReady = []() -> Task<bool> { co_return ::Define::IsTesting(); }};
});

/// With the level whose number is typed beside it, or the last one.
static const ListEntry editorButton(CheatElements::Strip, 40, []
{
    return CheatElements::StripButton{"Editor", [](const std::string& typed)
    {
        // Typing 12 opens level 12, while 0 leaves the last number in place. It must be set before
        // the switch, as the page opens whatever number is stored.
        if (int number = 0; FromText(number, Trim(typed)) && number > 0) EditInspector::SetLevelIndex(number);
        SwitchSceneManager::SwitchPage(PageType::Edit);
    }};
});

/// `play LevelEditor`. Whoever is no tester plays as ever.
static const ListEntry startsInTheEditor(EnvironmentArgumentHelper::Handlers, 20, []
{
    return EnvironmentArgumentHelper::Handler{.IsValidArgument = [](const auto& arguments) { return arguments.contains("leveleditor"); },
                                              .Activate = [](const auto&) { SwitchSceneManager::SwitchPage(PageType::Edit); },
                                              .isWatched = true,
                                              .isOpen = ::Define::IsTesting()};
});

// ---- the page

void EditPage::OnWillEnter()
{
    // Returning before Instance is set makes OnUpdate and OnDidLeave do nothing for this visit.
    if (!::Define::IsTesting()) return; // and he is taken back
    Instance = this;
    desk.emplace();
    FennixManager::ActivateGestureDetector(false); // it holds the right mouse button, too
    // Set before the view is built, so that notes made while building, such as a prefab the
    // palette lacks, are logged as well. The note goes in as an argument, since braces in it would
    // be read as placeholders if it were the format.
    EditorLogger::Sink = [](EditorLogger::Level, std::string_view note) { Q7NLogger::LogWarning("{}", note); };
    // Each visit begins without boosters, so the first press of a hot key adds one.
    BoosterHelper::ClearReadyBoosters();
    editView->Initialize(*this);
    // Comes last because it needs the folder and the OnDefaultLevel listener that OnInitialize
    // provides.
    Inspector().OpenLevel();
}

Ref<IGameInitializer> EditPage::GameInitializer() { return New<CustomGameInitializer>(); }
Ref<ILevelInitializer> EditPage::LevelInitializer() { return New<CustomLevelInitializer>(); }

void EditPage::OnInitialize(EditView& view)
{
    const std::string usual = LevelFile::FolderOf(DataSetManager::GetPostfix(), LevelDownloadHelper::NormalEventName);
    // The cached folder is emptied as it is read, so it serves a single entry; the next one falls
    // back to the usual folder unless Play has stored another.
    EditInspector::EnterFolder(std::exchange(CachedSavePath, {}).value_or(usual));
    CurrentGameData::InitOnEdit(view.Controller());
    for (const Key letter : {Key::W, Key::X}) view.Board().AddWheelKeyCodeCombinations(letter, Layer::PASS_THROUGH_FRONT);
    // Both checks can run for any folder, as each looks at the path itself and does nothing where
    // it does not apply.
    view.Inspector().OnDefaultLevel.Add(*this, [this]
    {
        EditLevelSelector::CheckMiniGameLevel(Inspector());
        EditLevelSelector::CheckHardLevel(Inspector());
    });
}

void EditPage::OnDidLeave()
{
    // Nothing is undone after a refused entry, since neither the sink nor the gesture detector was
    // changed then. Whatever OnWillEnter comes to switch needs its counterpart below.
    if (!std::exchange(Instance, nullptr)) return;
    EditorLogger::Sink = nullptr;
    desk.reset();
    FennixManager::ActivateGestureDetector(true);
    TutorialManager::ClearCache();
}

void EditPage::OnUpdate()
{
    // The desk is made right after Instance is set and dropped after it is cleared, so a set
    // Instance means that there is a desk to update.
    if (Instance) desk->Update();
}

// ---- ways out

/// Of the game's data sets, that from whose folder the level comes.
void EditPage::SetDatasetByPath()
{
    // A path that names no data set leaves the current one as it is.
    if (const std::string set = LevelFile::DataSetOf(EditInspector::SavePath()); !set.empty()) DataSetManager::SetManualPostfix(set);
}

void EditPage::Play(EditView& view)
{
    if (changeDatasetOnPlayTest) SetDatasetByPath();
    const std::string folder = EditInspector::SavePath();
    CachedSavePath = folder;
    static const std::regex normalLevels("Assets/data/text/([A-Z]*)/000_NORMAL/000_NORMAL");
    // For Assets/data/text/ABC/000_NORMAL/000_NORMAL this passes on ABC. Names with digits or
    // underscores do not match, and the postfix then stays. The match points into folder, which
    // must stay unchanged while found is in use.
    if (std::smatch found; std::regex_search(folder, found, normalLevels)) LevelDownloadHelper::SetCurrentLevelPostfixOnEditor(found[1]);
    if (UseRecommendCharacter)
    {
        const CharacterIndex best =
            CharacterBoosterHelper::CalculateRecommendBoosterIndex(view.Controller(), EditInspector::LevelIndex(), false);
        if (best.Value >= 0) CharacterBoosterHelper::SelectBooster(best); // or nobody comes: all are locked in the first levels
    }

    const auto level = New<PlayPageParam>();
    level->oneBasedLevelIndex = EditInspector::LevelIndex();
    level->levelString = view.Inspector().LoadCurrentLevelData();
    level->fromEdit = true;
    // Asks for the file of this very number, so it is false for a default level that has not been
    // written.
    level->hasOwnBoard = std::filesystem::exists(LevelFile::Of(folder, level->oneBasedLevelIndex));
    level->LevelPlayMode = LevelFile::KindOf(folder);
    LevelRoad::Start(level);
}

void EditPage::Leave() { SwitchSceneManager::SwitchPage(PageType::Level); }

void EditPage::ChangeBooster(BoosterIndex index)
{
    // The same call adds and removes, so a second press takes the booster back; the answer tells
    // which of the two happened.
    const bool isAdded = BoosterHelper::AddOrRemoveReadyBooster(index);
    Q7NModule::Utility::ColoredDebug::Log(fmt::format("Booster {}: {}", isAdded ? "Added" : "Removed", NameOf(index)),
                                          Q7NModule::Utility::DebugColor::Lime);
}

}

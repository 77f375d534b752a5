/*
 * Opens, checks, saves, resizes and numbers the levels that the editor works on, all on the one
 * controller given to Initialize. Folder and number name the current level, origin is the file
 * that it came from or was saved to, and modified tells whether there is something to lose. Moves
 * to another level ask MayLeave first, then set the number, then load, since LoadLevel finds its
 * file by that number. Loading and resetting both end in Begin, which starts a fresh history;
 * saving verifies and recounts the board before it writes.
 */
#include "tools/editor/EditInspector.h"

#include "engine/store/Folders.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/DrawnLevels.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/MessageBoxPopup.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/GlobalSettings.h"
#include "match3/play/Mission.h"
#include "tools/editor/Kestrune.h"
#include "tools/editor/LevelFile.h"
#include "ui_framework/makers/HotKeys.h"

#include <fmt/ranges.h>

namespace Custom
{

using JsonSerializer::JsonSerializationManager;
using Q7NModule::HotKeyView::HotKeyHelper;
using Q7NModule::Kestrune::KestruneHelper;

REGISTER(EditInspector, {"HotKey", "CheckAndCreateNewLevel", "LeftControl+N: 새 레벨 생성 / new level"},
         {"HotKey", "AskToInitializeLevel", "LeftControl+R: 작업중인 레벨 초기화 / start this level anew"},
         {"HotKey", "SaveLevel", "LeftControl+S: 레벨 저장 / save"},
         {"HotKey", "MovePrevLevel", "LeftBracket: 이전 레벨로 이동 / the level before"},
         {"HotKey", "MoveNextLevel", "RightBracket: 다음 레벨로 이동 / the next level"})

void EditInspector::OnEnabled()
{
    HotKeyHelper::AddKeyBindings(*this);
    BeginWork();
}

void EditInspector::OnDisabled()
{
    HotKeyHelper::RemoveKeyBindings(*this);
    EndWork();
}

void EditInspector::Initialize(EditGameController& edited, Ref<ILevelInitializer> levels)
{
    // A strong reference, so the controller lives at least as long as this inspector holds it.
    controller = Ref(&edited);
    levelInitializer = std::move(levels);
}

Task<std::optional<bool>> EditInspector::DisplayDialog(std::string title, std::string message, std::string ok, std::string cancel)
{
    return PopupUtility::ShowAsync<MessageBoxPopup>({std::move(title), std::move(message), std::move(ok), std::move(cancel)});
}

// ---- reading

bool EditInspector::LoadLevel(bool showDialog)
{
    // The box is started and not waited for, as LoadLevel itself is no coroutine; the caller gets
    // false at once.
    const auto refuse = [&](const char* why, const char* inEnglish, const std::filesystem::path& file)
    {
        if (showDialog) DisplayDialog("error", fmt::format("{} {}\n{}", why, file.string(), inEnglish), "ok").Start();
        return false;
    };
    // Find looks for a file that exists and is empty without one. Of names the place where the
    // level would be written, which is what the message shows.
    const std::filesystem::path file = LevelFile::Find(SavePath(), LevelIndex());
    if (file.empty()) return refuse("파일이 존재하지 않습니다.", "There is no such file.", LevelFile::Of(SavePath(), LevelIndex()));
    const std::string text = Guard([&] { return DrawnLevels::Read(file); });
    // Before the board is touched: half a level could be saved over another one.
    if (!LevelFile::IsLevel(controller->Initializer(), text))
        return refuse("파일 포맷이 올바르지 않습니다.", "The file holds no level, or a damaged one.", file);

    JsonSerializationManager::Load(*controller, text, file);
    // Set only now that the level is on the board. SaveLevel compares it with the file in place to
    // know whether it would replace another level.
    origin = file;
    Begin();
    // Remembered for Reset, so a level started anew has the size of the one last loaded.
    width = controller->Width();
    height = controller->Height();
    return true;
}

// The history is dropped because its steps belong to the board before. The flag is cleared last,
// so whatever OnLoadLevel sets off does not leave a fresh level marked as changed.
void EditInspector::Begin()
{
    KestruneHelper::Reset();
    OnLoadLevel();
    modified = false;
}

void EditInspector::OpenLevel()
{
    if (LoadLevel(false)) return;
    // A file that could not be loaded may still be there. Without an origin, SaveLevel asks before
    // the default level replaces it.
    origin.clear();
    Reset();
}

/// What is counted on the board, and the points that follow from it.
void EditInspector::Recount() const
{
    // Slots without a mission are skipped. The missions come before the score, which is
    // recalculated only if its setting is automatic.
    for (const Ref<Mission>& mission : controller->Missions())
        if (mission) mission->AfterInitialize(*controller, controller->Tiles());
    auto* score = controller->GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE);
    if (score && score->parameter.isAuto) score->CalculateScore(*controller);
}

std::string EditInspector::CurrentLevelData() const
{
    Recount();
    return JsonSerializationManager::Save(*controller);
}

// Gives the text of the file, without changes that are not saved yet. Only when there is no file,
// or none that holds a level, does it describe the board instead.
std::string EditInspector::LoadCurrentLevelData() const
{
    const std::filesystem::path file = LevelFile::Find(SavePath(), LevelIndex());
    if (file.empty()) return CurrentLevelData();
    const std::string text = Guard([&] { return DrawnLevels::Read(file); });
    return LevelFile::IsLevel(controller->Initializer(), text) ? text : CurrentLevelData();
}

// Uses the remembered width and height and leaves origin alone: a level started anew is still
// saved over its own file without a question, while callers that want the question clear origin
// first.
void EditInspector::Reset()
{
    levelInitializer->LoadDefaultLevel(*controller, width, height);
    controller->SetDescription(std::nullopt);
    OnDefaultLevel();
    Begin();
}

Task<bool> EditInspector::InitializeLevel(bool checkInitializeDialog)
{
    // The answer is optional, so the comparison with true treats a box closed without a choice
    // like CANCEL.
    if (checkInitializeDialog &&
        co_await DisplayDialog("CONFIRM", "정말로 리셋하시겠습니까?\nDo you want to start this level anew?", "OK", "CANCEL") != true)
        co_return false;
    Reset();
    co_return true;
}

// ---- writing

LevelVerifyResult EditInspector::CheckLevelClearVerification() const
{
    Recount();
    const auto checked = New<PlayPageParam>();
    // Verifiers run as if the level were played in the mode that belongs to its folder. The object
    // below stays in scope until the method returns, and so covers all of them.
    checked->LevelPlayMode = LevelFile::KindOf(SavePath());
    const CurrentGameData::OtherLevel isCurrent(checked);
    LevelVerifyResult all;
    for (const Ref<ILevelVerify>& verifier : controller->Initializer().Verifiers())
    {
        const std::optional<LevelVerifyResult> found = verifier->CheckLevel(*controller);
        // No result means that the verifier itself failed. It is put down as an error, which keeps
        // SaveLevel from writing a level that was not fully checked; the others still run.
        if (!found)
        {
            // typeid needs the object and not the pointer to name the actual class of the
            // verifier.
            const ILevelVerify& failed = *verifier;
            all.AddError(fmt::format("{} failed", ShortName(typeid(failed))));
            continue;
        }
        std::ranges::copy(found->errorMessages, std::back_inserter(all.errorMessages));
        std::ranges::copy(found->warningMessages, std::back_inserter(all.warningMessages));
        if (!found->warningMessages.empty()) Q7NLogger::Log("레벨 경고: {}", fmt::join(found->warningMessages, "\n"));
    }
    return all;
}

/// All in one box: of several, each would hide the one before.
Task<bool> EditInspector::TellOfErrors(LevelVerifyResult found)
{
    if (found.errorMessages.empty()) co_return false;
    co_await DisplayDialog("레벨 오류 / This level has faults", fmt::format("{}", fmt::join(found.errorMessages, "\n")), "ok");
    co_return true;
}

Task<bool> EditInspector::SaveLevel()
{
    const LevelVerifyResult found = CheckLevelClearVerification();
    if (co_await TellOfErrors(found)) co_return false;
    const std::filesystem::path file = LevelFile::Of(SavePath(), LevelIndex()), former = LevelFile::Find(SavePath(), LevelIndex());
    // Asks only if a file is in place and it is not the one this level came from. Level 5 opened
    // from its own file is saved quietly; a default level put at a number in use is not.
    if (!former.empty() && former != origin &&
        co_await DisplayDialog("CONFIRM", fmt::format("Another level is there already. Do you want to replace it?\n{}", file.string()),
                               "YES", "NO") != true)
        co_return false;
    // Counted again, since the board may have changed while a box was open.
    Recount();
    // If writing fails, origin and modified keep their values, so the work still counts as
    // unsaved.
    if (!LevelFile::SaveLevelToJsonFile(*controller, file))
    {
        co_await MessageBoxPopup::TellOfLostFile(file);
        co_return false;
    }
    Q7NLogger::Log("<color=lime>File Saved: {}</color>", file.string());
    std::string news = fmt::format("Level {} is saved", LevelIndex());
    for (const std::string& warning : found.warningMessages | std::views::take(2)) news += "\n" + warning; // the log has them all
    MessageBoxAnim::ShowText(std::move(news), found.warningMessages.empty() ? 1000 : 5000, 1);
    origin = file;
    modified = false;
    co_return true;
}

// ---- another level

int EditInspector::FindEmptyIndex()
{
    // The first free number after the current one: at 5, with 6 and 7 taken, it is 8. Gaps below
    // are not filled, and a number of 0 or less starts the search at 1.
    int number = std::max(LevelIndex(), 0) + 1;
    while (!LevelFile::Find(SavePath(), number).empty()) ++number;
    return number;
}

void EditInspector::CreateNewLevelWithoutSave()
{
    SetLevelIndex(FindEmptyIndex());
    // No file stands behind this level yet, so origin must not point at the one before.
    origin.clear();
    Reset();
}

Task<> EditInspector::CreateNewLevel()
{
    CreateNewLevelWithoutSave();
    // Saved at once, so the number is taken in the folder and the next search passes over it.
    co_await SaveLevel();
}

Task<> EditInspector::CheckAndCreateNewLevel()
{
    if (co_await MayLeave()) co_await CreateNewLevel();
}

Task<> EditInspector::CreateNewIfSaved()
{
    // Stricter than CheckAndCreateNewLevel: only the answer Saved goes on to a new level.
    if (co_await CheckModified() == Changes::Saved) co_await CreateNewLevel();
}

Task<> EditInspector::ChangeLevelIndex(int number)
{
    if (!co_await MayLeave()) co_return;
    SetLevelIndex(number);
    // Opens a default level if the number has no readable file, whereas Step goes back to the
    // number before.
    OpenLevel();
}

/// At the number at hand, or at the last one before it: another folder may have far fewer.
void EditInspector::EnterFolder(const std::string& folder)
{
    if (folder == SavePath()) return;
    SetSavePath(folder);
    constexpr int most = 10'000; // who has mistyped a number would wait for hours
    // Counts down to a file that exists: coming from 120 into a folder whose last level is 35, it
    // ends at 35. In an empty folder it stops at 1, and OpenLevel then makes a default level
    // there.
    int number = std::min(LevelIndex(), most);
    while (number > 1 && LevelFile::Find(folder, number).empty()) --number;
    SetLevelIndex(number);
}

Task<> EditInspector::ChangeFolder(std::string folder)
{
    if (!co_await MayLeave()) co_return;
    EnterFolder(folder);
    OpenLevel();
}

Task<> EditInspector::Step(int way)
{
    if (!co_await MayLeave()) co_return;
    const int former = LevelIndex();
    if (former + way < 1) co_return;
    // LoadLevel reads the number, so it is set first and put back on failure. The board is still
    // the former level then, because a refused file does not touch it.
    SetLevelIndex(former + way);
    if (!LoadLevel(true)) SetLevelIndex(former);
}

// ---- another size

void EditInspector::Resize(LevelUtility::ResizeOption option)
{
    using enum LevelUtility::ResizeOption;
    const int change = option == AddLeft || option == AddRight || option == AddTop || option == AddBottom ? 1 : -1;
    const auto fits = [=, this] // asked again when it is done again, maybe on another board
    {
        // Relies on the order of the enum: the options up to RemoveRight change columns, those
        // after it rows. On a board of the largest width, AddLeft would give one column too many
        // and is refused.
        const int size = (option <= RemoveRight ? controller->Width() : controller->Height()) + change;
        if (size >= SmallestSize && size <= LargestSize) return true;
        MessageBoxAnim::ShowText(fmt::format("A board has {} to {} columns and rows", SmallestSize, LargestSize), 1000, 1);
        return false;
    };
    // Checked before the step is made, or a refused change would leave an empty step in the
    // history.
    if (!fits()) return;
    // An empty reference tells the step that no new board was made.
    Resize([=, this](LevelUtility::Origins& origins)
    { return fits() ? LevelUtility::Resize(option, *controller, *levelInitializer, &origins) : Ref<EditGameController>(); });
}

// Sizes given as numbers are brought into the range, where a single added or removed line is
// refused with a message.
static int Bounded(int size) { return std::clamp(size, EditInspector::SmallestSize, EditInspector::LargestSize); }

void EditInspector::Resize(int newWidth, int newHeight)
{
    Resize([=, this](LevelUtility::Origins& origins)
    { return LevelUtility::Resize(Bounded(newWidth), Bounded(newHeight), *controller, *levelInitializer, &origins); });
}

void EditInspector::Resize(SizeStep::Resize resize)
{
    // Not done by Begin, which would throw away the history that this step joins and mark the
    // level as unchanged.
    KestruneHelper::Do(New<SizeStep>(*controller, std::move(resize), [this]
    {
        OnLoadLevel(); // the panel edits the settings that were replaced
        modified = true;
    }));
}

// Changes no board; the sizes are used by the next Reset, and a level loaded before that
// overwrites them.
void EditInspector::SetDefaultSize(int newWidth, int newHeight)
{
    width = Bounded(newWidth);
    height = Bounded(newHeight);
}

// ---- many files

std::string EditInspector::ChangeAuthors(int first, int last, const std::string& author)
{
    int changed = 0;
    std::string end;
    for (int number = first; number <= last; ++number)
    {
        const std::filesystem::path file = LevelFile::Of(SavePath(), number);
        if (!std::filesystem::exists(file))
        {
            if (EditorLogger::EnableLogError()) EditorLogger::LogError(fmt::format("Level Not Found: {}", number));
            continue;
        }
        // A controller of its own for each file, so the level that is open in the editor is not
        // touched.
        const auto level = New<EditGameController>(controller->Initializer(), nullptr);
        if (!LevelFile::LoadLevelFromJsonFile(*level, file))
        {
            end = fmt::format("\nLevel {} cannot be read, and ended it.", number);
            break;
        }
        const std::string former = level->Author().value_or("");
        level->SetAuthor(author);
        if (!LevelFile::SaveLevelToJsonFile(*level, file))
        {
            end = fmt::format("\nLevel {} cannot be saved, and ended it.", number);
            break;
        }
        ++changed;
        Q7NLogger::Log("<color=lime>Author Changed: {0}, {1} to {2}</color>", number, former, author);
    }
    return fmt::format("{} of your level files are by \"{}\" now.{}", changed, author, end);
}

/// Or the next save would take them back.
void EditInspector::OnMovesChanged(std::filesystem::path file, int moves)
{
    // The board at hand gets the same number of moves as the file, both as its start value and as
    // what is left. Taking the file as origin lets the next save replace it without a question.
    controller->SetInitialAllowedMove(moves);
    controller->SetAllowedMove(moves);
    origin = std::move(file);
}

}

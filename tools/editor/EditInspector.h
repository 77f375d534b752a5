#pragma once

#include "game/data/SavedValue.h"
#include "game/ui/UnsavedWork.h"
#include "match3/verification/ILevelVerify.h"
#include "tools/editor/SizeStep.h"

#include <filesystem>

namespace Custom
{

/// Keeps the level that is edited: its number, its file, and whether it has changed since. Who edits says so with SetModified.
class EditInspector final : public Component, public UnsavedWork
{
    DESCRIBE(EditInspector, Component, CreateNewIfSaved, CheckAndCreateNewLevel, AskToInitializeLevel, SaveLevel, MovePrevLevel,
             MoveNextLevel)

public:
    static constexpr int SmallestSize = 1, LargestSize = 40; // of a board, in cells

    void Initialize(EditGameController& edited, Ref<ILevelInitializer> levels);
    EditGameController& Controller() const { return *controller; }

    Event<> OnDefaultLevel; // it was just made, and listeners may change it
    /// The board is another one: loaded, reset or of another size.
    Event<> OnLoadLevel;

    // They outlast the program.
    static std::string SavePath() { return savePath(); } // empty for that of the player's data
    static void SetSavePath(const std::string& folder) { savePath = folder; }
    static void EnterFolder(const std::string& folder);
    static int LevelIndex() { return lastIndex(); }
    static void SetLevelIndex(int number) { lastIndex = number; }

    bool Modified() const override { return modified; }
    void SetModified(bool value) { modified = value; }

    // ---- the level at hand
    bool LoadLevel(bool showDialog);
    void OpenLevel(); // that of the number at hand, or the default level, which is not written yet
    std::string CurrentLevelData() const; // as its file would have it
    /// As its file has it: a reset that was not saved changes nothing. The board's where there is no file yet.
    std::string LoadCurrentLevelData() const;
    Task<bool> SaveLevel(); // true when it is on the disk
    LevelVerifyResult CheckLevelClearVerification() const; // an error keeps it from being saved
    static Task<bool> TellOfErrors(LevelVerifyResult found); // false when there are none
    Task<bool> InitializeLevel(bool checkInitializeDialog); // the default level in its place

    // ---- another one
    Task<> CreateNewLevel(); // of the next number that is free
    void CreateNewLevelWithoutSave();
    Task<> CreateNewIfSaved(); // unless he wants to keep what is not saved
    Task<> ChangeLevelIndex(int number);
    Task<> ChangeFolder(std::string folder);
    void Resize(LevelUtility::ResizeOption option); // can be taken back, like any change of the board
    void Resize(int width, int height);
    void SetDefaultSize(int newWidth, int newHeight); // of new levels and resets, until a file is loaded

    /// Of files in the folder. Those that are missing are passed over; a damaged one ends it. It says what it has done.
    std::string ChangeAuthors(int first, int last, const std::string& author);
    /// The file that the board came from has been given other moves, and lies there now.
    void OnMovesChanged(std::filesystem::path file, int moves);
    const std::filesystem::path& Origin() const { return origin; } // the file that the board came from, or went to

    // ---- hot keys
    Task<> CheckAndCreateNewLevel();
    Task<bool> AskToInitializeLevel() { return InitializeLevel(true); }
    Task<> MovePrevLevel() { return Step(-1); }
    Task<> MoveNextLevel() { return Step(1); }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    Task<bool> SaveChanges() override { return SaveLevel(); }

private:
    static Task<std::optional<bool>> DisplayDialog(std::string title, std::string message, std::string ok, std::string cancel = {});
    static int FindEmptyIndex();
    void Recount() const;
    void Resize(SizeStep::Resize resize);
    void Reset();
    void Begin(); // with another level, of which nothing can be taken back yet
    Task<> Step(int way);

    // The names are the settings'.
    static inline SavedValue<std::string> savePath{"GILDRAKE_STANDALONE_LAST_EDIT_PATH_KEY", OnPhone};
    static inline SavedValue<int> lastIndex{"LAST_INDEX", OnPhone, 1};

    Ref<EditGameController> controller;
    Ref<ILevelInitializer> levelInitializer;
    bool modified = false;
    int width = 9, height = 10; // of the default level: as the last one that was loaded, or as he wants it
    std::filesystem::path origin; // the file that it came from, or went to
};

}

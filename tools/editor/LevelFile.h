#pragma once

#include "game/Prelude.h"
#include "match3/play/EditGameController.h"

#include <filesystem>

namespace Custom
{

/// The makers' level files: "12.txt" in a folder, in the JSON form. A folder that is no whole path lies with the player's data. One that
/// is named after a data set, "Assets/data/text/MASTER/000_NORMAL/000_NORMAL", also shows the levels that the game ships with, until
/// there are files of these numbers: what ships is never written to.
struct LevelFile
{
    static constexpr std::string_view SetsFolder = "Assets/data/text/";

    static std::filesystem::path Of(const std::string& folder, int number);
    /// What is to be read: that file, or else the shipped one; empty when there is neither.
    static std::filesystem::path Find(const std::string& folder, int number);

    static std::string FolderOf(std::string_view dataSet, std::string_view event); // of its ordinary levels, or of a mini game's
    static std::string DataSetOf(std::string_view folder); // empty when it is no data set's
    static LevelPlayMode KindOf(std::string_view path); // a mini game's, or an ordinary one

    /// Whether the text is a level at all.
    static bool IsLevel(IGameInitializer& game, std::string_view text);

    // False, and said why, when the file cannot be read or holds no level, or when it cannot be written.
    static bool LoadLevelFromJsonFile(EditGameController& controller, const std::filesystem::path& file);
    static bool SaveLevelToJsonFile(const EditGameController& controller, const std::filesystem::path& file); // makes its folder too
};

}

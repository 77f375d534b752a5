#pragma once

#include "foundation/utility/CsvFile.h"
#include "game/Prelude.h"
#include "match3/model/Tile.h"
#include "match3/play/EditGameController.h"

namespace Custom
{

/// The spreadsheet in which designers keep an overview of a folder of levels. The setting "LevelSheet_Id" says which one; `levels`, which
/// reaches no server, has its sheets as CSV files in the folder of that name. A folder of levels is named as LevelFile has it.
struct LevelSheet
{
    static std::filesystem::path File(std::string_view sheetName);

    /// The level's file by the editor's name for it, or else by the book's; empty when it is missing.
    static std::filesystem::path FindLevel(const std::string& path, int levelIndex);
    /// The same; empty also when it holds no level.
    static std::filesystem::path LoadLevel(EditGameController& controller, const std::string& path, int levelIndex);
};

/// Adds a cell for each durability from 1 on: the tiles with such an entity, of any look unless a display type above 0 is given.
template <class T> struct CustomDurabilityReader
{
    static void Read(Q7NModule::Core::CsvRow& row, const IGameController& controller, int maxDurability, int displayType = -1)
    {
        for (int durability = 1; durability <= maxDurability; ++durability)
            row.push_back(std::to_string(std::ranges::count_if(controller.Tiles(), [&](const Tile* tile)
            {
                const T* entity = tile->GetEntity<T>();
                return entity && entity->Durability() == durability && (displayType < 1 || entity->DisplayType() == displayType);
            })));
    }
};

/// Adds a cell: the tiles that hold any of these.
template <class... T> struct CustomCountReader
{
    static void Read(Q7NModule::Core::CsvRow& row, const IGameController& controller)
    {
        const auto holdsOne = [](const Tile* tile) { return (tile->GetEntity<T>() || ...); };
        row.push_back(std::to_string(std::ranges::count_if(controller.Tiles(), holdsOne)));
    }
};

/// A sheet that is missing or wrong, or a folder without levels: the maker's to mend, and no failure of the program.
struct SheetTrouble : std::runtime_error
{
    using std::runtime_error::runtime_error;
};

/// What he has to know of an export or import: "15 levels read, 3 changed. Level 16 cannot be read: …"
struct SheetReport
{
    std::string text;
    bool isWhole = true; // false when some levels were to have a part in it, and could not
};

/// Writes a row of figures for each level of a folder, up to the first that is missing or damaged, into a new sheet.
struct CustomLevelExporter
{
    using Row = Q7NModule::Core::CsvRow;

    static Task<SheetReport> Export(std::string path); // fails when the spreadsheet does not take it all
    static SheetReport ExportToFile(const std::string& path, std::filesystem::path& sheet); // which it names

    static Row ReadRow(const EditGameController& controller, int levelIndex);
    static std::string ReadGravity(const EditGameController& controller); // "DOWN|LEFT"
};

/// Gives the levels of a folder the moves that stand in the sheet "Import", which is laid out like an exported one. A level that ships with
/// the game becomes one of the maker's own. It fails when the moves don't stand under their title, at a cell that holds no number above 0,
/// and at a row whose "Index" names another level than its place does; then no level is changed. It ends at the first level that is
/// missing, damaged or cannot be saved.
struct CustomLevelImporter
{
    /// Told as soon as a level has its new moves, and from which file they were read.
    using Changed = std::function<void(int level, int moves, const std::filesystem::path& file)>;

    static Task<SheetReport> Import(std::string path, Changed changed = {});
    static SheetReport ImportFromFile(const std::string& path);
};

/// Which spreadsheet gets the records of testers' plays.
struct PlayRecordHander
{
    static constexpr std::string_view sheetIdKey = "playrecordergooglesheetid";

    static std::string SheetId(); // at first the setting "PlayRecord_SheetId"
    static void SetSheetId(std::string_view value);
    static std::optional<std::string> GetGoogleSheetId();
};

}
